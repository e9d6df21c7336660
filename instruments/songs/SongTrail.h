#pragma once

#include <deque>
#include <optional>

namespace Kelvaro {

/// The places that a song player has lately passed, each with the moment at which it is heard.
class SongTrail {
public:
    struct Place {
        double ticks, time;
    };

    /// None of those before is heard later than this one. Two at one moment are a leap.
    void add(double moment, Place place);
    void clear() { marks_.clear(); }
    /// It rests before the first and after the last; none while there is no trail.
    std::optional<Place> at(double moment) const;

private:
    struct Mark {
        double moment;
        Place place;
    };

    std::deque<Mark> marks_;
};

}  // namespace Kelvaro
