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
    double steadySince = 0;                   // from then on its pitch has hardly moved
    int pressCount = 0;
    std::optional<float> lastVolume;  // of the latest hit, in dB
    // In semitones, as MIDI notes are: of late, since `steadySince`, and when the piano was told.
    double meanPitch = 0, steadyPitch = 0, sentPitch = 0;
    bool isTone = false;  // the game knows that it is no talk

    int midiOct() const { return noteNr / 12; }
    int midiChromaKey() const { return noteNr % 12; }
    double realPressDuration() const { return lastPressTime - pressTime; }
    double steadyDuration() const { return lastPressTime - steadySince; }
    /// Long enough to count, and no syllable that glides through it.
    bool isHeld() const;

    void Press(float volume, double pitch, double now);
    void Reset() { *this = {.noteNr = noteNr}; }
};

/// Which notes are being sung or played, going by the pitch records.
class MidiKeys {
public:
    /// A note counts once it has been hit for longer than this, and ends when it hasn't been.
    static constexpr double holdSeconds = 0.064;
    /// One that is steady for so long is played or sung. Talk moves on sooner.
    static constexpr double toneSeconds = 0.125;

    MidiKeys();

    /// None outside 0 to 127.
    MidiKey* GetMidiKey(int midiNote);
    std::vector<MidiKey> GetPressedMidiKeys() const;
    void ResetMidiKeys();
    /// Presses the record's key, or the held one that it misses by octaves or has slid from a little.
    void hit(const Pitch::PitchRecord& record, double now);
    /// From 0 to 100 for the same note; 50 and more are octaves of each other.
    static int MidiKeyClosenessCompare(const MidiKey& one, const MidiKey& other);

    auto begin() { return keys_.begin(); }
    auto end() { return keys_.end(); }

private:
    MidiKey* heldKeyFor(const MidiKey& own, double pitch);
    MidiKey* FindClosestPressedMidiKey(const MidiKey& own);

    std::array<MidiKey, 128> keys_;
};

}  // namespace Kelvaro
