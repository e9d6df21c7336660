#pragma once

#include <array>
#include <string>

#include "notation/Types.h"

// A position counts lines and spaces upwards: from middle C, or from a staff's centre line.
namespace Kelvaro::Notation::NotationHelper {

inline constexpr std::array noteNames{"C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B"};
inline constexpr auto noteNamesEnglish = noteNames;
inline constexpr std::array noteNamesGerman{"C",   "Cis", "D",   "Dis", "E",   "F",
                                            "Fis", "G",   "Gis", "A",   "Ais", "B"};

inline std::string NoteNameFromNumber(int midiNote) {
    return midiNote % 12 < 0 ? "" : noteNames[midiNote % 12];
}

/// From 0 for C to 6 for B. A black key stands on the step below with sharps, else on the one above.
constexpr int GetBaseLineIndexFromBaseMidiIndex(int pitchClass, bool useSharps) {
    constexpr std::array withSharps{0, 0, 1, 1, 2, 3, 3, 4, 4, 5, 5, 6};
    constexpr std::array withFlats{0, 1, 1, 2, 2, 3, 4, 4, 5, 5, 6, 6};
    if (pitchClass < 0 || pitchClass > 11) return 0;
    return (useSharps ? withSharps : withFlats)[pitchClass];
}

constexpr int GetBaseLinePosFromMidiNote(int midiNote, bool useSharps) {
    const int octave = midiNote / 12 - (midiNote % 12 < 0) - 1;
    return GetBaseLineIndexFromBaseMidiIndex(midiNote % 12, useSharps) + 7 * (octave - 4);
}
constexpr int GetTrebleBaseLinePosFromMidiNote(int midiNote, bool useSharps) {
    return GetBaseLinePosFromMidiNote(midiNote, useSharps) - 6;
}
constexpr int GetBassBaseLinePosFromMidiNote(int midiNote, bool useSharps) {
    return GetBaseLinePosFromMidiNote(midiNote, useSharps) + 6;
}
constexpr int GetTrebleBaseLineCenterMidiNote() { return 71; }

/// Each of the twelve has its own, the same in every octave.
constexpr Color ToneColor(int midiNote) {
    constexpr float tones[12][3] = {{74, 176, 2},   {188, 217, 2}, {247, 233, 0}, {242, 185, 12},
                                    {251, 153, 2},  {253, 91, 19}, {238, 0, 0},   {202, 0, 69},
                                    {141, 29, 175}, {74, 1, 200},  {49, 49, 236}, {3, 146, 206}};
    if (midiNote % 12 < 0) return Color::black();
    const auto& [red, green, blue] = tones[midiNote % 12];
    return {red / 255, green / 255, blue / 255, 1};
}

}  // namespace Kelvaro::Notation::NotationHelper
