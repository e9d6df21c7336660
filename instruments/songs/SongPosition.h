#pragma once

#include "instruments/songs/Conducting.h"

namespace Kelvaro {

/// Where a song player stands, and the arithmetic of ticks, seconds, beats and bars. That goes by
/// the present tempo and time signature, as if they held for the whole song.
///
/// `ticks` and `time` say what is being sent, which is `MidiOut::delay` ahead of the sound. What is
/// seen or judged follows the player's `heardTicks` and `heardTime`.
///
/// A `tempo` that is set holds until the next `Play`, jump or tempo of the song's own.
struct SongPosition : Conducting {
    int PPQN = 24;  // ticks a quarter note
    int totalTicks = 0;
    double ticks = 0;
    double time = 0;        // seconds at speed 1
    int bar = 0, beat = 0;  // from 1; 0 before the first
    int beatCount = 0;      // beats begun since the song's start

    double totalTime() const { return TicksToTime(totalTicks); }

    /// Microseconds a quarter note.
    static double GetTempoTicks(float atTempo) { return 60'000'000. / (atTempo > 0 ? atTempo : 0.001f); }
    double tempoTicks() const { return GetTempoTicks(tempo); }
    double TicksToTime(double count, float atTempo) const {
        return count / PPQN * GetTempoTicks(atTempo) / 1e6;
    }
    double TicksToTime(double count) const { return TicksToTime(count, tempo); }
    double TimeToTicks(double seconds, float atTempo) const {
        return seconds * PPQN * 1e6 / GetTempoTicks(atTempo);
    }
    double TimeToTicks(double seconds) const { return TimeToTicks(seconds, tempo); }

    int TicksPerBeat() const { return int(beatLength()); }
    int TicksPerBar() const { return TicksPerBeat() * timeSignatureNumerator; }
    /// From 1.
    int TicksToBeatCount(double place) const { return int(place / beatLength()) + 1; }
    int TimeToBeatCount(double seconds) const { return TicksToBeatCount(TimeToTicks(seconds)); }
    /// How many bars have reached their last beat.
    int TicksToBarNr(double place) const { return TicksToBeatCount(place) / timeSignatureNumerator; }
    /// The bar that it lies in, from 0.
    int TicksToBarNr0(double place) const { return (TicksToBeatCount(place) - 1) / timeSignatureNumerator; }
    int BarToTicksNr0(int barIndex) const { return barIndex * TicksPerBar(); }
    int BarToBeatCount(int barIndex) const { return barIndex * timeSignatureNumerator; }

protected:
    /// In ticks.
    double beatLength() const { return PPQN * 4. / timeSignatureDenominator; }
};

}  // namespace Kelvaro
