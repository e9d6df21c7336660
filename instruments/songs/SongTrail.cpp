/*
 * Tells which place of a song is heard at a moment, from marks in order of time. `add` appends one
 * and drops those no longer needed, and `at` reads between two neighbours.
 */
#include "instruments/songs/SongTrail.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/Audio.h"

namespace Kelvaro {

void SongTrail::add(double moment, Place place) {
    // Marks that lie later are pulled back to the new moment, which keeps the order that the
    // search in `at` needs.
    for (auto mark = marks_.rbegin(); mark != marks_.rend() && mark->moment > moment; ++mark)
        mark->moment = moment;
    marks_.push_back({moment, place});
    while (marks_.size() > 1 && marks_[1].moment <= engine::audio().now()) marks_.pop_front();
}

std::optional<SongTrail::Place> SongTrail::at(double moment) const {
    if (marks_.empty()) return std::nullopt;
    const auto next = std::ranges::upper_bound(marks_, moment, {}, &Mark::moment);
    if (next == marks_.begin()) return next->place;
    const Mark& before = *std::prev(next);
    if (next == marks_.end()) return before.place;
    // `next` is strictly later than `before`, so this can't divide by 0. Halfway between ticks 0
    // and 960 the result is 480.
    const double share = (moment - before.moment) / (next->moment - before.moment);
    return Place{std::lerp(before.place.ticks, next->place.ticks, share),
                 std::lerp(before.place.time, next->place.time, share)};
}

}  // namespace Kelvaro
