#pragma once

#include <cstdint>
#include <deque>
#include <span>

#include "tests/instruments/MadeSound.h"

/// A room with a microphone in it, for as long as this lives. It hears a little noise, whatever sound is
/// made in it, and the app's own loudspeaker by way of the walls.
class Room {
public:
    static constexpr const char* device = "Room Microphone";

    struct Echo {
        double delay = 0;  // seconds
        float gain = 0;    // of what comes straight; 0: the child wears headphones
    };

    explicit Room(Echo echo);
    Room() : Room(Echo{}) {}
    ~Room();

    /// From that many seconds after the present frame on.
    void make(const MadeSound& sound, double later = 0);

private:
    void passTo(std::int64_t sample);
    void fill(std::span<float> samples);

    const Echo echo_;
    std::deque<float> coming_;
    std::int64_t comingAt_ = 0;  // its first sample, by the loudspeaker's count
    std::minstd_rand chance_;
};
