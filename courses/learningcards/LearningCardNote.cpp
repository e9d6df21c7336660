/*
 * Turns a card note into a written pitch, a MIDI number and a colour. The pitch and colour tables
 * are read by the position of an enum value, so a change in the order of `NoteNames` or
 * `ColorValue` needs the same change here.
 */
#include "courses/learningcards/LearningCardNote.h"

#include <array>

namespace Kelvaro {

MusicXml::Pitch LearningCardNote::noteAsPitch() const {
    static constexpr std::array<MusicXml::Pitch, 21> NoteNamesPitchArray{
        {{'C', 0, 4}, {'C', 1, 4},  {'D', 0, 4}, {'D', 1, 4}, {'E', 0, 4}, {'F', 0, 4}, {'F', 1, 4},
         {'G', 0, 4}, {'G', 1, 4},  {'A', 0, 4}, {'A', 1, 4}, {'B', 0, 4}, {'C', 0, 5}, {'D', 0, 5},
         {'C', 1, 5}, {'B', -1, 4}, {'E', 0, 5}, {'F', 0, 5}, {'F', 1, 5}, {'G', 0, 5}, {'G', -1, 5}}};
    MusicXml::Pitch pitch = NoteNamesPitchArray.at(std::size_t(note));
    // Replaces the alteration of the name and isn't added to it: `CSharp` with -1 becomes C flat,
    // not C.
    if (accidental != 0) pitch.Alter = accidental;
    return pitch;
}

int LearningCardNote::midiNote() const {
    // The place of a letter is its distance from C in semitones, the blanks being the black keys.
    // `Bb` is B, -1, octave 4: 12 * 5 + 11 - 1 = 70.
    constexpr std::string_view octave = "C D EF G A B";
    const MusicXml::Pitch pitch = noteAsPitch();
    return 12 * (pitch.Octave + 1) + int(octave.find(pitch.Step)) + pitch.Alter;
}

std::optional<engine::Color> LearningCardNote::FindColorFromColorValue(ColorValue value) {
    constexpr engine::Color grey{0.5f, 0.5f, 0.5f, 1};
    static constexpr std::array<engine::Color, 11> dictColorValues{{{0, 0, 0, 1},
                                                                    {0, 0, 1, 1},
                                                                    {0, 0, 0, 0},
                                                                    {0, 1, 1, 1},
                                                                    grey,
                                                                    {0, 1, 0, 1},
                                                                    grey,
                                                                    {1, 0, 1, 1},
                                                                    {1, 0, 0, 1},
                                                                    {1, 1, 1, 1},
                                                                    {1, 0.92156863f, 0.015686275f, 1}}};
    // `Default` means no colour of its own and has no row in the table, hence the 1 taken off
    // below: `Black` is 1 and reads row 0.
    if (value == ColorValue::Default) return std::nullopt;
    return dictColorValues.at(std::size_t(value) - 1);
}

}  // namespace Kelvaro
