/*
 * Builds a partwise MusicXML tree from a `Score` and returns it as text behind an XML declaration.
 * `writeMusicXml` goes through the parts once, adding for each an entry in the part list and the
 * part itself; `writePart` then walks the measures, and `writeAttributes` and `writeNote` fill the
 * elements it appends. MusicXML fixes the order of an element's children, so the order of the
 * `put` calls matters. Besides the running measure number, the divisions of a quarter note carry
 * over from measure to measure, since the dots are worked out from them.
 */
#include "notation/musicxml/MusicXmlWriter.h"

#include <array>

#include "notation/Xml.h"

namespace Kelvaro::MusicXml {

namespace {

void put(pugi::xml_node parent, const char* name, const std::string& text) {
    parent.append_child(name).text() = text.c_str();
}
void put(pugi::xml_node parent, const char* name, int number) { parent.append_child(name).text() = number; }

void writeAttributes(pugi::xml_node element, const MeasureAttributes& attributes) {
    // A value at its default writes no element, so what an earlier measure set stays in force. The
    // key is an optional instead, because 0 fifths is a real key: C major or A minor.
    if (attributes.Divisions > 0) put(element, "divisions", attributes.Divisions);
    if (attributes.Key) put(element.append_child("key"), "fifths", attributes.Key->Fifths);
    if (attributes.Time.Beats > 0) {
        const pugi::xml_node time = element.append_child("time");
        put(time, "beats", attributes.Time.Beats);
        put(time, "beat-type", attributes.Time.Mode);
    }
    if (!attributes.Clef.Sign.empty()) {
        const pugi::xml_node clef = element.append_child("clef");
        put(clef, "sign", attributes.Clef.Sign);
        put(clef, "line", attributes.Clef.Line);
    }
}

// Halves the length of a whole note until it reaches the note's type, then compares. With 2
// divisions a quarter lasts 2, so a duration of 3 gives one dot; with 4 divisions it lasts 4, and
// 7 gives two. Other lengths, and types not listed, give none.
int dotsOf(const Note& note, int divisions) {
    double plain = 4. * divisions;
    for (const char* type : {"whole", "half", "quarter", "eighth", "16th", "32nd"}) {
        if (note.Type == type)
            return note.Duration == 1.5 * plain ? 1 : note.Duration == 1.75 * plain ? 2 : 0;
        plain /= 2;
    }
    return 0;
}

void writeNote(pugi::xml_node element, const Note& note, int divisions) {
    if (note.IsChordTone) element.append_child("chord");
    if (note.IsUnpitched) {
        // B in octave 4 is the middle line under a treble clef. This branch comes first, so a
        // pitch that the note may also have is ignored.
        const pugi::xml_node place = element.append_child("unpitched");
        put(place, "display-step", "B");
        put(place, "display-octave", 4);
    } else if (note.Pitch && !note.IsRest) {
        const pugi::xml_node pitch = element.append_child("pitch");
        // The character must become a string first: passed as it is, it would go to the `int`
        // overload, and 'C' would be written as 67.
        put(pitch, "step", std::string(1, note.Pitch->Step));
        if (note.Pitch->Alter) put(pitch, "alter", note.Pitch->Alter);
        put(pitch, "octave", note.Pitch->Octave);
    } else {
        // A note without a pitch ends up here too, even if `IsRest` isn't set.
        element.append_child("rest");
    }
    put(element, "duration", note.Duration);
    if (note.Voice >= 0) put(element, "voice", note.Voice);
    if (!note.Type.empty()) put(element, "type", note.Type);
    for (int dots = dotsOf(note, divisions); dots > 0; --dots) element.append_child("dot");
    if (note.Accidental) put(element, "accidental", *note.Accidental);
    if (!note.Beam.empty()) put(element, "stem", "up");
    if (note.IsUnpitched) put(element, "notehead", "x");
    if (note.Staff >= 0) put(element, "staff", note.Staff);
    // The beam belongs after the staff, which is why `Beam` is tested again here and not written
    // together with the stem.
    if (note.Beam.empty()) return;
    put(element, "beam", note.Beam);
    element.last_child().append_attribute("number") = 1;  // without it the engraver draws flags
}

void writePart(pugi::xml_node element, const Part& part) {
    element.append_attribute("id") = part.Id.c_str();
    int number = 0, divisions = 1;
    for (const Measure& measure : part.Measures) {
        pugi::xml_node bar = element.append_child("measure");
        bar.append_attribute("number") = ++number;
        if (measure.Attributes) writeAttributes(bar.append_child("attributes"), *measure.Attributes);
        // This has to happen before the notes of the same measure are written. A measure that
        // states no divisions keeps those of the one before.
        if (measure.Attributes && measure.Attributes->Divisions > 0)
            divisions = measure.Attributes->Divisions;
        for (const auto& [entry] : measure.MeasureElements) {
            if (const auto* note = std::get_if<Note>(&entry))
                writeNote(bar.append_child("note"), *note, divisions);
            if (const auto* back = std::get_if<Backup>(&entry))
                put(bar.append_child("backup"), "duration", back->Duration);
            if (const auto* on = std::get_if<Forward>(&entry))
                put(bar.append_child("forward"), "duration", on->Duration);
        }
    }
}

}  // namespace

std::string writeMusicXml(const Score& score) {
    pugi::xml_document document;
    pugi::xml_node root = document.append_child("score-partwise");
    root.append_attribute("version") = "3.1";
    if (!score.MovementTitle.empty()) put(root, "movement-title", score.MovementTitle);
    // The list is appended before the loop, so it stays in front of all parts, as the format
    // demands, while both grow together.
    pugi::xml_node list = root.append_child("part-list");
    for (const Part& part : score.Parts) {
        pugi::xml_node listed = list.append_child("score-part");
        listed.append_attribute("id") = part.Id.c_str();
        put(listed, "part-name", part.Name);
        writePart(root.append_child("part"), part);
    }
    return "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n" + Notation::XmlDocumentToString(document, "  ");
}

}  // namespace Kelvaro::MusicXml
