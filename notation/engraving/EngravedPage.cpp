/*
 * Turns the engraver's SVG into the page that the builder reads. `finishPage` parses the picture,
 * gathers what MEI and timemap know in one `ScoreFacts`, and walks the groups that have a class,
 * writing times, pitches, ties and numbers onto them as attributes. The id joins the three
 * sources: a group's `id` is looked up among the `xml:id`s of the MEI and the ids of the timemap.
 * Three more passes then rework glyphs, frames and signs amid words, and the changed tree is
 * written out as text.
 */
#include "notation/engraving/EngravedPage.h"

#include <cstdio>
#include <unordered_map>

#include "engine/core/Log.h"
#include "engine/core/Pattern.h"
#include "notation/Xml.h"

namespace Kelvaro::Notation {

namespace {

using pugi::xml_node;

// Appending alone would leave two attributes of one name, so the old one goes first. The value is
// formatted after that, so it must not be a view into the attribute being replaced.
void setAttribute(xml_node element, const char* name, const auto& value) {
    element.remove_attribute(name);
    element.append_attribute(name) = fmt::format("{}", value).c_str();
}

// The view points into the document's own memory, so it must not outlive the document or a change
// of that attribute. A missing attribute gives an empty view.
std::string_view textOf(xml_node element, const char* attribute) {
    return element.attribute(attribute).value();
}

/// The first of these attributes that the element has.
pugi::xml_attribute anyOf(xml_node element, std::initializer_list<const char*> names) {
    // Presence decides, not content: an attribute that is there but empty still ends the search.
    for (const char* name : names)
        if (element.attribute(name)) return element.attribute(name);
    return {};
}

// The search begins with the element itself and gives a null node when nothing up to the root has
// the name.
xml_node enclosing(xml_node element, std::string_view name) {
    while (element && element.name() != name) element = element.parent();
    return element;
}

/// What the MEI and the timemap know of the things on the page.
class ScoreFacts {
public:
    // Keeps pointers to the lines of `timemap`, so that must outlive this object and its lines
    // must not move.
    ScoreFacts(const std::string& mei, const TimemapData& timemap) : mei_(GetXmlDocumentFromString(mei)) {
        for (const auto& found : mei_.select_nodes("//music//*")) learn(found.node());
        for (const auto& line : timemap.lines) {
            // `emplace` leaves an existing entry alone, so an id listed twice keeps the first
            // moment listed.
            for (const std::string& id : line.on) starts_.emplace(id, &line);
            for (const std::string& id : line.off) ends_.emplace(id, &line);
        }
    }

    void describeTime(xml_node group) const {
        const std::string id(textOf(group, "id"));
        // Times are written only as a full set: an id with a beginning but no end gets none of the
        // four.
        if (!starts_.contains(id) || !ends_.contains(id)) return;
        setAttribute(group, "time_on", starts_.at(id)->tstamp);
        setAttribute(group, "time_off", ends_.at(id)->tstamp);
        setAttribute(group, "qstamp_on", starts_.at(id)->qstamp);
        setAttribute(group, "qstamp_off", ends_.at(id)->qstamp);
    }

    void describeNote(xml_node group) const {
        const xml_node note = elementOf(group);
        describeTime(group);
        describePitch(group, note);
        describePlaceIn("chord", group, note);
        describePlaceIn("beam", group, note);
        // A tie can begin at a note, end at it, or both. Of three notes tied in a row, the first
        // gets "i", the second "m" and the last "t".
        const bool begins = isTied(note, tieStarts_, "im"), goesOn = isTied(note, tieEnds_, "mt");
        if (!begins && !goesOn) return;
        setAttribute(group, "in_tie", 1);
        setAttribute(group, "tie", !goesOn ? "i" : begins ? "m" : "t");
        // It sounds on from the note before.
        if (goesOn)
            for (const char* event : {"event_on", "event_off"}) setAttribute(group, event, -1);
    }

    void describeStaff(xml_node group) const {
        // -1 stands for a staff without a number, or one whose id the MEI doesn't have.
        setAttribute(group, "staffNr", elementOf(group).attribute("n").as_int(-1));
    }

private:
    void learn(xml_node element) {
        elements_.emplace(textOf(element, "xml:id"), element);
        const std::string_view name = element.name();
        // The ids are stored as written, with the "#" in front, which is why `isTied` adds one
        // before it looks. A `tie` without both ends is passed over.
        if (name == "tie" && element.attribute("startid") && element.attribute("endid")) {
            tieStarts_.emplace(textOf(element, "startid"));
            tieEnds_.emplace(textOf(element, "endid"));
        }
        if (name == "staffDef")
            transpositions_.emplace(textOf(element, "n"), element.attribute("trans.semi").as_int());
    }

    xml_node elementOf(xml_node group) const {
        const auto found = elements_.find(textOf(group, "id"));
        return found == elements_.end() ? xml_node() : found->second;
    }

    static bool isTied(xml_node note, const std::set<std::string, std::less<>>& ids, const char* roles) {
        // The tie may be marked on the note or on the chord around it, by a `tie` element or by
        // the attribute. Of `roles`, one matching letter is enough: "im" accepts "i" as well as
        // "m".
        return std::ranges::any_of(std::array{note, enclosing(note, "chord")}, [&](xml_node element) {
            return element && (ids.contains(fmt::format("#{}", textOf(element, "xml:id"))) ||
                               textOf(element, "tie").find_first_of(roles) != std::string_view::npos);
        });
    }

    void describePitch(xml_node group, xml_node note) const {
        // A letter's place in this string is its distance from c in semitones: d is at 2, e at 4,
        // f at 5 and b at 11.
        constexpr std::string_view steps = "c d ef g a b";
        static const std::map<std::string_view, int> alterations{{"s", 1},   {"ns", 1}, {"ss", 2}, {"x", 2},
                                                                 {"xs", 3},  {"ts", 3}, {"f", -1}, {"nf", -1},
                                                                 {"ff", -2}, {"tf", -3}};
        if (!note.attribute("pname")) setAttribute(group, "unpitched", 1);
        const std::string_view step = anyOf(note, {"pname.ges", "pname", "ploc"}).value();
        // Without a step there is no pitch to work out, and neither `pitch` nor `oct` is written.
        if (step.size() != 1 || steps.find(step) == steps.npos) return;

        const auto own = anyOf(note, {"accid.ges", "accid"});
        // An accidental on the note itself goes before one in an `accid` child. One that the table
        // lacks, such as a plain natural, leaves the pitch as it is.
        const auto alteration =
            alterations.find((own ? own : anyOf(note.child("accid"), {"accid.ges", "accid"})).value());
        const auto transposition = transpositions_.find(textOf(enclosing(note, "staff"), "n"));
        // An f sharp in octave 4 gives 12 * (4 + 1) + 5 = 65, then 66 with the sharp; on a staff
        // with `trans.semi` -2 it ends as 64.
        long pitch = 12 * (anyOf(note, {"oct.ges", "oct", "oloc"}).as_int() + 1L) + long(steps.find(step));
        if (alteration != alterations.end()) pitch += alteration->second;
        if (transposition != transpositions_.end()) pitch += transposition->second;
        setAttribute(group, "pitch", pitch);
        // This is the written octave, whereas the pitch above prefers the sounding one, `oct.ges`.
        setAttribute(group, "oct", anyOf(note, {"oct", "oloc"}).as_int());
    }

    // Walks the innermost chord or beam in document order and counts the notes met before this
    // one, so the first has place 0 and the third 2. In a beam, the notes of a chord count one by
    // one. The walk stops at the note itself, because the predicate is then true.
    static void describePlaceIn(const std::string& kind, xml_node group, xml_node note) {
        const xml_node whole = enclosing(note, kind);
        if (!whole) return;
        int before = 0;
        whole.find_node([&](xml_node other) {
            before += other != note && other.name() == std::string_view("note");
            return other == note;
        });
        setAttribute(group, ("in_" + kind).c_str(), 1);
        setAttribute(group, (kind + "_pos").c_str(), before);
    }

    // Must stay the first member: it is parsed before the maps are filled, and two of them have
    // keys that are views into it.
    const pugi::xml_document mei_;
    std::unordered_map<std::string_view, xml_node> elements_;
    std::unordered_map<std::string, const TimemapData::TimemapDataLine*> starts_, ends_;
    std::set<std::string, std::less<>> tieStarts_, tieEnds_;  // "#id"
    std::map<std::string_view, int> transpositions_;          // semitones, by the staff's number
};

constexpr int unitsOfEm = 1000;

// "translate(100, 200) scale(0.72, 0.72)" gets " translate(-100, -200)" added, with x 100, y 200
// and a width and height of "720px". A transform that doesn't fit the pattern, for instance with a
// fraction in the move, makes the page fail.
void placeGlyph(xml_node use) {
    static const engine::Pattern placing(R"(translate\((-?\d+), (-?\d+)\) scale\(([\d.]+), ([\d.]+)\))");
    const auto match = placing.find(textOf(use, "transform"));
    if (!match) throw NotationError("a glyph has no place");
    // A viewer would move it by both; so the second move is taken back.
    setAttribute(
        use, "transform",
        fmt::format("{} translate({}, {})", (*match)[0], -std::stol((*match)[1]), -std::stol((*match)[2])));
    setAttribute(use, "x", (*match)[1]);
    setAttribute(use, "y", (*match)[2]);
    setAttribute(use, "width", fmt::format("{:.0f}px", unitsOfEm * std::stod((*match)[3])));
    setAttribute(use, "height", fmt::format("{:.0f}px", unitsOfEm * std::stod((*match)[4])));
}

/// A frame around words, which the builder would fill.
void drawAsFrame(xml_node rect) {
    const long left = rect.attribute("x").as_int(), top = rect.attribute("y").as_int();
    // Five points, the first repeated to close the line: 10, 20 with width 30 and height 40 gives
    // "10,20 40,20 40,60 10,60 10,20".
    setAttribute(
        rect, "points",
        fmt::format("{0},{1} {2},{1} {2},{3} {0},{3} {0},{1}", left, top,
                    left + rect.attribute("width").as_int(), top + rect.attribute("height").as_int()));
    rect.set_name("polyline");
}

/// Signs amid words are in fonts that the app lacks, and the page brings no shapes of them: they become
/// letters.
void spellOut(xml_node run) {
    static const std::map<std::string, const char*> letters{
        {"\U0001D15F", "♩"}, {"\U0001D160", "♪"}, {"\U0001D158", "♩"}, {"\U0001D165", ""}, {"\uE260", "♭"},
        {"\uE261", "♮"},     {"\uE262", "♯"},     {"\uEA64", "♭"},     {"\uEA65", "♮"},    {"\uEA66", "♯"},
        {"\uE263", "♯♯"},    {"\uE264", "♭♭"},    {"\uEA67", "♯♯"},    {"\uEA63", "♭♭"},   {"\uE520", "p"},
        {"\uE521", "m"},     {"\uE522", "f"},     {"\uE523", "r"},     {"\uE524", "s"},    {"\uE525", "z"},
        {"\uE52B", "pp"},    {"\uE52C", "mp"},    {"\uE52D", "mf"},    {"\uE52F", "ff"},   {"\uE52A", "ppp"},
        {"\uE530", "fff"}};
    static const engine::Pattern sign(R"([\x{E000}-\x{F8FF}\x{1D100}-\x{1D1FF}])");
    // A run without such signs keeps its text, font and size untouched.
    if (!sign.isFoundIn(run.text().get())) return;
    run.text() = sign.replaceAll(run.text().get(),
                                 [](const engine::Pattern::Match& match) -> std::string {
                                     if (letters.contains(match[0])) return letters.at(match[0]);
                                     engine::logWarning("A sign amid the words of a score is shown as \"?\"");
                                     return "?";
                                 })
                     .c_str();
    // Only a run that named its own font is halved, from "640px" to "320px" for example; `as_int`
    // stops reading at the "px".
    if (!run.remove_attribute("font-family")) return;
    setAttribute(run, "font-size", fmt::format("{}px", run.attribute("font-size").as_int() / 2));
}

/// The builder's words for the engraver's.
std::string renameClass(xml_node group) {
    static const std::map<std::string, const char*> names{{"barLine", "barLineAttr"},
                                                          {"systemMilestoneEnd", "boundaryEnd"},
                                                          {"mRest", "rest"},
                                                          {"multiRest", "rest"}};
    // The first class is the kind. A renamed group keeps its old classes behind the new one:
    // "mRest" becomes "rest mRest", and "rest" is returned.
    const std::string classes(textOf(group, "class")), first = classes.substr(0, classes.find(' '));
    if (!names.contains(first)) return first;
    setAttribute(group, "class", fmt::format("{} {}", names.at(first), classes));
    return names.at(first);
}

}  // namespace

std::string finishPage(const std::string& svg, const std::string& mei, const TimemapData& timemap) {
    pugi::xml_document page;
    // The blanks between the runs of a text are part of it.
    page.load_buffer(svg.data(), svg.size(), pugi::parse_default | pugi::parse_ws_pcdata_single);
    const ScoreFacts facts(mei, timemap);
    int measures = 0, events = 0;
    for (const auto& found : page.select_nodes("//g[@class]")) {
        const xml_node group = found.node();
        // Comes before the checks below, which know only the builder's words: a "mRest" gets its
        // times because it is a "rest" by then.
        const std::string kind = renameClass(group);
        if (kind == "measure") setAttribute(group, "measureNr", ++measures);
        if (kind == "staff") facts.describeStaff(group);
        if (kind == "note") facts.describeNote(group);
        if (kind == "rest") facts.describeTime(group);
        events += kind == "note" || kind == "rest";
    }
    if (events == 0) throw NotationError("it has no notes");

    const auto each = [&](const char* path, void (*change)(xml_node)) {
        for (const auto& found : page.select_nodes(path)) change(found.node());
    };
    each("//use", placeGlyph);
    each("//rect[@fill-opacity='0']", drawAsFrame);
    // The test compares the whole `class` attribute, so only groups with exactly "tempo" or
    // "verse" keep the signs in their words.
    each("//tspan[not(ancestor::g[@class='tempo' or @class='verse'])]", spellOut);
    return XmlDocumentToString(page);
}

}  // namespace Kelvaro::Notation
