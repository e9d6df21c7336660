#pragma once

#include <algorithm>

#include "engine/audio/Audio.h"
#include "engine/midi/Midi.h"
#include "engine/midi/MidiFile.h"

/// The least that plays a song of one tempo: once a frame it sends what has become due.
class SongFeeder {
public:
    /// The song begins now.
    explicit SongFeeder(const engine::MidiFile& song, double speed = 1) {
        std::int64_t end = 0;
        for (const engine::MidiTrack& track : song.tracks)
            for (const engine::MidiEvent& event : track) {
                end = std::max(end, event.absoluteTime);
                if (isChannelCommand(event.command)) events_.push_back(event);
            }
        std::ranges::stable_sort(events_, {}, &engine::MidiEvent::absoluteTime);
        secondsATick_ = song.seconds() / double(end) / speed;
        engine::midi().out.prepare(song);
    }

    /// From the song's start.
    double secondsOf(const engine::MidiEvent& event) const {
        return double(event.absoluteTime) * secondsATick_;
    }

    void feed() {
        for (; next_ < events_.size(); ++next_) {
            const double ago = engine::audio().now() - start_ - secondsOf(events_[next_]);
            if (ago < 0) break;
            engine::midi().out.send(events_[next_].message(), ago);
        }
    }

private:
    const double start_ = engine::audio().now();
    engine::MidiTrack events_;
    double secondsATick_ = 0;
    std::size_t next_ = 0;
};
