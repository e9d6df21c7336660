#pragma once

namespace Kelvaro {

/// A bar of a song, with what holds as it begins. Times are seconds at the song's own tempos.
struct Bar {
    double time = 0, timeDuration = 0;
    double ticks = 0, ticksDuration = 0;
    float tempo = 120;
    int timeSignatureNumerator = 4, timeSignatureDenominator = 4;
    int sharpsFlats = 0, majorMinor = 0;

    double timeEnd() const { return time + timeDuration; }
    double ticksEnd() const { return ticks + ticksDuration; }
    bool ContainsTime(double seconds) const { return time <= seconds && seconds < timeEnd(); }
    bool ContainsTicks(double place) const { return ticks <= place && place < ticksEnd(); }
};

}  // namespace Kelvaro
