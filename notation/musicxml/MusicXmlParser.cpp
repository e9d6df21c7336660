/*
 * Reads a partwise MusicXML score into plain values. The `GetScore` that takes a path reads and
 * parses the file and hands the document to the other, which goes from the list of parts to their
 * measures and on to notes and moves in time, with a function for each kind of element. Missing
 * elements mostly give a fallback or an empty value, while malformed ones throw a `NotationError`,
 * to which the path is added on the way out.
 */
#include "notation/musicxml/MusicXmlParser.h"

#include <charconv>
#include <map>

#include "engine/core/ReadFile.h"

namespace Kelvaro::MusicXml {

namespace {

using Notation::NotationError;
using pugi::xml_node;

// Tells a missing child from an empty one: the first gives no value, the second an empty string.
std::optional<std::string> childText(xml_node element, const char* name) {
    if (!element.child(name)) return std::nullopt;
    return element.child_value(name);
}

// The fallback is for a missing child only; one that is there but isn't a number throws. A null
// element has no children, so callers may pass one and get the fallback.
int childNumber(xml_node element, const char* name, int fallback) {
    if (!element.child(name)) return fallback;
    const auto number = Notation::wholeNumber(element.child_value(name));
    if (!number) throw NotationError(std::string("a \"") + name + "\" is no whole number");
    return *number;
}

template <class Choice>
Choice choiceOf(std::string_view text, const std::map<std::string_view, Choice>& choices) {
    // Text outside the table, like that of a missing attribute, gives the enum's zero value
    // instead of an error.
    return choices.contains(text) ? choices.at(text) : Choice();
}

std::string GetInnerTextOfChildTag(xml_node element, const char* name) {
    std::string lines;
    // Each line ends with a line break, the last one too: "A" and "B" give "A\nB\n".
    for (const xml_node child : element.children(name)) lines += std::string(child.child_value()) + '\n';
    return lines;
}

std::chrono::year_month_day dateOf(const std::string& text) {
    using namespace std::chrono;
    const auto parts = Notation::splitAt(text, "-T");
    const auto part = [&](std::size_t i) {
        // A part that is missing or no number counts as 0. No month or day is 0, so `ok()` then
        // refuses the date.
        return i < parts.size() ? Notation::wholeNumber(parts[i]).value_or(0) : 0;
    };
    const year_month_day date = year(part(0)) / part(1) / part(2);
    if (!date.ok()) throw NotationError("its \"encoding-date\" is no date");
    return date;
}

Encoding GetEncoding(xml_node identification) {
    const xml_node element = identification.child("encoding");
    Encoding encoding{GetInnerTextOfChildTag(element, "software"),
                      GetInnerTextOfChildTag(element, "encoding-description")};
    if (const auto date = childText(element, "encoding-date")) encoding.EncodingDate = dateOf(*date);
    return encoding;
}

std::optional<Identification> GetIdentification(xml_node element) {
    if (!element) return std::nullopt;
    // A missing creator or rights element leaves its text empty; only a missing `identification`
    // gives no value at all.
    return Identification{
        .Composer = element.find_child_by_attribute("creator", "type", "composer").child_value(),
        .Rights = element.child_value("rights"),
        .Encoding = GetEncoding(element)};
}

Time GetTime(xml_node time) {
    using enum TimeSymbol;
    return {
        .Beats = childNumber(time, "beats", 0),
        .Mode = time.child_value("beat-type"),
        .Symbol = choiceOf<TimeSymbol>(time.attribute("symbol").value(),
                                       {{"common", Common}, {"cut", Cut}, {"single-number", SingleNumber}})};
}

std::optional<MeasureAttributes> GetAttributes(xml_node element) {
    if (!element) return std::nullopt;
    const xml_node key = element.child("key"), clef = element.child("clef");
    // A missing key stays without a value, whereas a missing time or clef comes out as zeros and
    // empty text.
    return MeasureAttributes{
        .Divisions = childNumber(element, "divisions", 0),
        .Key =
            key ? std::optional(Key{childNumber(key, "fifths", 0), key.child_value("mode")}) : std::nullopt,
        .Time = GetTime(element.child("time")),
        .Clef = {childNumber(clef, "line", 0), clef.child_value("sign")}};
}

Lyric GetLyric(xml_node lyric) {
    using enum Syllabic;
    // A note without a lyric comes here with a null element, and its text then has no value.
    return {choiceOf<Syllabic>(lyric.child_value("syllabic"),
                               {{"begin", Begin}, {"single", Single}, {"end", End}, {"middle", Middle}}),
            childText(lyric, "text")};
}

std::optional<Pitch> GetPitch(xml_node pitch) {
    if (!pitch) return std::nullopt;
    // Only the first character of the step is kept, and an empty one would yield a null character,
    // so it is refused here.
    if (childText(pitch, "step") == "") throw NotationError("a \"step\" is empty");
    return Pitch{*pitch.child_value("step"), childNumber(pitch, "alter", 0), childNumber(pitch, "octave", 0)};
}

Note GetNote(xml_node note) {
    // -1 marks a voice, duration or staff that isn't written; grace notes, for instance, have no
    // duration in MusicXML.
    return {.Type = note.child_value("type"),
            .Voice = childNumber(note, "voice", -1),
            .Duration = childNumber(note, "duration", -1),
            .Accidental = childText(note, "accidental"),
            .Lyric = GetLyric(note.child("lyric")),
            .Pitch = GetPitch(note.child("pitch")),
            .Staff = childNumber(note, "staff", -1),
            .IsChordTone = bool(note.child("chord")),
            .IsRest = bool(note.child("rest"))};
}

double widthOf(std::string_view text) {
    double width = -1;
    // Keeps out signs and exponents, which `from_chars` would partly accept. The comparison below
    // asks that all of the text was used: "12.5" passes, "1.2.3" stops at the second dot and gives
    // -1, and empty text leaves the -1 in place.
    if (text.find_first_not_of("0123456789.") != text.npos) return -1;
    return std::from_chars(text.data(), text.data() + text.size(), width).ptr == text.data() + text.size()
               ? width
               : -1;
}

Measure GetMeasure(xml_node element) {
    Measure measure{.Width = widthOf(element.attribute("width").value()),
                    .Attributes = GetAttributes(element.child("attributes"))};
    // The order of the document is kept, because a backup or forward shifts the time at which the
    // notes after it begin. Other children are skipped.
    for (const xml_node child : element) {
        const std::string_view name = child.name();
        if (name == "note") measure.MeasureElements.push_back({GetNote(child)});
        if (name == "backup") measure.MeasureElements.push_back({Backup{childNumber(child, "duration", 0)}});
        if (name == "forward")
            measure.MeasureElements.push_back({Forward{childNumber(child, "duration", 0)}});
    }
    return measure;
}

// The name comes from the list, the measures from the `part` elements with the same id. A listed
// part that has none is kept without measures.
Part GetPart(xml_node root, xml_node listed) {
    if (!listed.attribute("id")) throw NotationError("a part has no id");
    Part part{listed.attribute("id").value(), listed.child_value("part-name")};
    for (const xml_node written : root.children("part"))
        if (written.attribute("id").value() == part.Id)
            for (const xml_node measure : written.children("measure"))
                part.Measures.push_back(GetMeasure(measure));
    return part;
}

pugi::xml_document GetXmlDocument(const std::filesystem::path& file) {
    const auto text = engine::readFile(file);
    if (!text) throw NotationError("it can't be read");
    return Notation::GetXmlDocumentFromString(*text);
}

}  // namespace

Score MusicXmlParser::GetScore(const pugi::xml_document& document) {
    const xml_node root = document.child("score-partwise");
    Score score{root.child_value("movement-title"), GetIdentification(root.child("identification"))};
    // The parts follow the order of the list, not that in which their music is written.
    for (const xml_node listed : root.child("part-list").children("score-part"))
        score.Parts.push_back(GetPart(root, listed));
    return score;
}

std::optional<Score> MusicXmlParser::GetScore(const std::filesystem::path& file) try {
    // An empty path means that there is no score, which is not an error.
    if (file.empty()) return std::nullopt;
    return GetScore(GetXmlDocument(file));
} catch (const NotationError& error) {
    throw NotationError(file.string() + ": " + error.what());
}

}  // namespace Kelvaro::MusicXml
