#pragma once

#include <limits>

namespace Kelvaro::Notation {

/// An octave of notes, counted from the one around a song's centre.
enum class PitchHeightType {
    Lowest = -3,
    Lower,
    Low,
    Normal,
    High,
    Higher,
    Highest,
    None = std::numeric_limits<int>::min(),
};

/// The lanes of a song. Whatever octave is sung, it is shown within one of them.
struct PitchLanes {
    static constexpr int PitchFromOffset = -6, PitchToOffset = 5, PitchHeightOffset = 12;

    int pitchCenter = 68;  // a MIDI note

    static constexpr int Mod(int a, int b) { return (a % b + b) % b; }
    static constexpr int FindAdjustedPitchOffset(PitchHeightType lane) {
        return lane == PitchHeightType::None ? 0 : int(lane) * PitchHeightOffset;
    }

    /// `None` beyond `Lowest` and `Higher`.
    constexpr PitchHeightType FindMidiNotePitchHeight(int midiNote) const {
        for (int lane = int(PitchHeightType::Lowest); lane <= int(PitchHeightType::Higher); ++lane) {
            const int distance = midiNote - pitchCenter - lane * PitchHeightOffset;
            if (distance >= PitchFromOffset && distance <= PitchToOffset) return PitchHeightType(lane);
        }
        return PitchHeightType::None;
    }
    /// Semitones above the centre.
    constexpr int GetKaraokeBaseLineFromMidiNote(int midiNote) const { return midiNote - pitchCenter; }
    /// The same for the note's octave within that lane; 0 for what is no note.
    constexpr int GetAdjustedKaraokeBaseLineFromMidiNoteMod12(int midiNote, PitchHeightType lane) const {
        if (midiNote + 12 < 1 || midiNote + 12 > 126) return 0;
        return FindAdjustedPitchOffset(lane) + PitchFromOffset +
               Mod(midiNote - pitchCenter - PitchFromOffset, PitchHeightOffset);
    }
};

}  // namespace Kelvaro::Notation
