/*
 * Works out how long a song lasts from the tempo changes of all its tracks together.
 */
#include "engine/midi/MidiFile.h"

#include <algorithm>
#include <map>

namespace engine {

double MidiFile::seconds() const {
    std::int64_t end = 0;
    std::map<std::int64_t, int> tempos{{0, 500'000}};  // microseconds a quarter, from that tick on
    for (const MidiTrack& track : tracks)
        for (const MidiEvent& event : track) {
            end = std::max(end, event.absoluteTime);
            if (event.is(MidiMeta::Tempo)) tempos[event.absoluteTime] = event.microsecondsPerQuarter();
        }
    double sum = 0;
    // Backwards, each tempo lasts from its tick to `end`, which then moves back to that tick. With
    // 480 ticks a quarter, 500000 from tick 0, 250000 from 480 and the end at 960, that makes 0.25
    // + 0.5 = 0.75 s.
    for (auto tempo = tempos.rbegin(); tempo != tempos.rend(); end = tempo++->first)
        sum += double(end - tempo->first) * tempo->second;
    return sum / ticksPerQuarter / 1e6;
}

}  // namespace engine
