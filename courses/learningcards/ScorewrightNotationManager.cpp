/*
 * Writes the notes of a card as a MusicXML score and has it engraved in the background.
 * `MultipleNotes` fills bars with what `written` makes of each entry, and `spellAccidentals` then
 * goes through each finished bar, since a sign depends on the notes before it. `initVerivo` turns
 * that score into text and orders a page and MIDI from it.
 */
#include "courses/learningcards/ScorewrightNotationManager.h"

#include <array>
#include <bit>
#include <map>

#include "engine/tasks/Tasks.h"
#include "notation/musicxml/MusicXmlWriter.h"

namespace Kelvaro::ScorewrightNotationManager {

namespace {

constexpr int divisions = 16;  // of a quarter note: enough for a sixteenth with two dots

/// Sharps, or below zero flats.
int fifthsOf(const LearningCardNotesSO& card) {
    // In the order of `Scale`, where B comes before A. A minor key has three sharps fewer than the
    // major one on the same note: A gives 3 - 3 = 0, C gives -3.
    constexpr std::array majorScales{0, 2, 4, -1, 1, 5, 3};
    const bool isMinor = card.scaleType == LearningCardNotesSO::ScaleType::minor;
    return majorScales.at(std::size_t(card.scale)) - (isMinor ? 3 : 0);
}

MusicXml::Note written(const LearningCardNote& entry, int dots) {
    constexpr std::array types{"whole", "half", "quarter", "eighth", "16th"};
    constexpr std::array beams{"", "begin", "continue", "end"};
    // `None` is 0 and counts as a whole note. The sizes are powers of two, so the number of
    // trailing zero bits picks the name: 8 has three, which is "eighth".
    const unsigned size = entry.IsSign() ? 4 : std::max(unsigned(entry.noteSize), 1u);
    const int plain = 4 * divisions / int(size);
    MusicXml::Note note;
    note.Type = types.at(std::countr_zero(size));
    // Each dot adds half of what was added before. A quarter is 16: without dots 32 - 16 = 16,
    // with one 32 - 8 = 24, with two 32 - 4 = 28. Signs take no dots.
    note.Duration = 2 * plain - (plain >> (entry.IsSign() ? 0 : std::clamp(dots, 0, 2)));
    note.IsRest = entry.IsRest();
    if (note.IsRest) return note;
    note.IsUnpitched = entry.isClapped;
    if (!note.IsUnpitched) note.Pitch = entry.noteAsPitch();
    note.Beam = beams.at(std::size_t(entry.beamType));
    return note;
}

int alterationInKey(char step, int fifths) {
    const int place = int(std::string_view("FCGDAEB").find(step));
    // Sharps join a key from the left of this row, flats from the right. With 2 sharps F and C are
    // raised; with -1 only place 6, the B, is lowered.
    return place < fifths ? 1 : place >= 7 + fifths ? -1 : 0;
}

/// The engraver draws only what is spelled out. A natural is needed after a sharp or a flat in its bar or
/// key.
void spellAccidentals(MusicXml::Measure& bar, int fifths) {
    constexpr std::array signs{"flat-flat", "flat", "natural", "sharp", "double-sharp"};
    std::map<std::pair<char, int>, int> inForce;  // by step and octave
    for (MusicXml::MeasureElement& element : bar.MeasureElements) {
        auto& note = std::get<MusicXml::Note>(element.Element);
        if (!note.Pitch) continue;
        const auto [step, alter, octave] = *note.Pitch;
        // The key counts only at the first note of a step and octave in the bar; after that, the
        // last alteration does. In C major, F sharp, F, F are spelled sharp, natural and nothing.
        const int before = inForce.try_emplace({step, octave}, alterationInKey(step, fifths)).first->second;
        if (alter != 0 || before != 0) note.Accidental = signs.at(std::size_t(alter + 2));
        inForce[{step, octave}] = alter;
    }
}

}  // namespace

MusicXml::Score MultipleNotes(const LearningCardNotesSO& card) {
    const int beats = int(card.beat) + 1;
    MusicXml::Part part{.Id = "1"};
    part.Measures.emplace_back().Attributes = {.Divisions = divisions,
                                               .Key = MusicXml::Key{.Fifths = fifthsOf(card)},
                                               .Time = {.Beats = beats, .Mode = "4"},
                                               .Clef = {.Line = 2, .Sign = "G"}};
    int filled = 0;
    for (const LearningCardNote& entry : card.multipleNotesList) {
        if (entry.type == LearningCardNote::NoteType::Beam) continue;
        // Looked at before a note is added, so a full last bar has no empty one after it. Four
        // beats make 64 divisions.
        if (filled >= beats * divisions) {
            part.Measures.emplace_back();
            filled = 0;
        }
        const MusicXml::Note note = written(entry, card.numbDots);
        filled += note.Duration;
        part.Measures.back().MeasureElements.push_back({note});
    }
    for (MusicXml::Measure& bar : part.Measures) spellAccidentals(bar, fifthsOf(card));
    return {.Parts = {std::move(part)}};
}

engine::Task<Notation::Engraving> initVerivo(const LearningCardNotesSO& card) {
    Notation::EngravingOrder order{.score = MusicXml::writeMusicXml(MultipleNotes(card)), .wantsMidi = true};
    if (card.useNoteSigns) order.options["rightMarginLeftBarLine"] = "0";
    // The work holds its own copy of the order, so it doesn't read the card while off the frame.
    return engine::inBackground([order] { return Notation::engrave(order); });
}

}  // namespace Kelvaro::ScorewrightNotationManager
