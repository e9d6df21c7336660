#pragma once

#include <array>
#include <optional>
#include <vector>

#include "instruments/listening/PitchRecord.h"

namespace Kelvaro {

/// A note that pitch records may be hitting. Times are seconds of the microphone's sound.
struct MidiKey {
    int noteNr = 0;
    bool isPressed = false;
    bool pressSent = false;                   // the piano knows
    bool forceStopAndPlay = false;            // it was struck anew while it sounded
    double pressTime = 0, lastPressTime = 0;  // the first hit and the latest
    double attackTime = 0;                    // the first hit since it was last struck
    int pressCount = 0;
    std::optional<float> lastVolume;  // of the latest hit, in dB

    int midiOct() const { return noteNr / 12; }
    int midiChromaKey() const { return noteNr % 12; }
    double realPressDuration() const { return lastPressTime - pressTime; }

    void Press(float volume, double now);
    void Reset() { *this = {.noteNr = noteNr}; }
};

/// Which notes are being sung or played, going by the pitch records.
class MidiKeys {
public:
    /// A note counts once it has been hit for longer than this, and ends when it hasn't been.
    static constexpr double holdSeconds = 0.064;

    MidiKeys();

    /// None outside 0 to 127.
    MidiKey* GetMidiKey(int midiNote);
    std::vector<MidiKey> GetPressedMidiKeys() const;
    void ResetMidiKeys();
    /// Presses the record's key, or the held one that it misses by octaves.
    void hit(const Pitch::PitchRecord& record, double now);
    /// From 0 to 100 for the same note; 50 and more are octaves of each other.
    static int MidiKeyClosenessCompare(const MidiKey& one, const MidiKey& other);

    auto begin() { return keys_.begin(); }
    auto end() { return keys_.end(); }

private:
    MidiKey* FindClosestPressedMidiKey(const MidiKey& own);

    std::array<MidiKey, 128> keys_;
};

}  // namespace Kelvaro
