#pragma once

#include <limits>
#include <vector>

#include "engine/midi/MidiFile.h"
#include "instruments/songs/Bar.h"
#include "instruments/songs/Conducting.h"
#include "instruments/songs/Lyrics.h"

namespace Kelvaro {

/// The place in ticks of what doesn't come.
constexpr double never = std::numeric_limits<double>::infinity();

/// A MIDI file and what follows from it: length, bars, beats and lyrics. It knows nothing of playing.
class Song {
public:
    struct Beat {
        double ticks;
        int bar, number;  // both from 1
    };

    /// `opening` holds until the file says otherwise. Throws a `MidiError` for absurdly many beats.
    explicit Song(engine::MidiFile midiFile = {}, const Conducting& opening = {});

    engine::MidiFile file;
    Lyrics lyrics;
    std::vector<Bar> bars;
    std::vector<Beat> beats;
    int totalTicks = 0;

    /// From the texts of one track, if there is such a track. Those at the very start are titles.
    void readLyrics(int track, const LyricOptions& options);
    /// Moves the end of every track.
    void lengthen(std::int64_t ticks);

    const Conducting& conductingAt(double ticks) const { return stretchAt(ticks).conducting; }
    // With every change of tempo on the way.
    double secondsAt(double ticks) const;
    double ticksAt(double seconds) const;
    /// Where the bar ends, counted from 0; `never` where the song ends before that.
    double barLineAfter(int barIndex) const;

private:
    /// From one change of tempo, time signature or key to the next.
    struct Stretch {
        double ticks, seconds;
        Conducting conducting;
    };

    const Stretch& stretchAt(double ticks) const;
    double ticksPerSecond(const Stretch& stretch) const;
    void findStretches(const Conducting& opening);
    void findBars();
    double addBar(double start);
    double nextMeterChange(double after, double before) const;

    std::vector<Stretch> stretches_;
    double lastBarLine_ = 0;  // the last bar's, were it played in full
};

}  // namespace Kelvaro
