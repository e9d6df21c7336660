#pragma once

#include <string>
#include <vector>

namespace Kelvaro::Notation {

/// The engraver's list of the moments of a score.
struct TimemapData {
    struct TimemapDataLine {
        int tstamp = 0;                    // milliseconds
        double qstamp = 0;                 // quarter notes
        std::vector<std::string> on, off;  // the ids of the notes and rests that begin and end here
        int tempo = -1;                    // -1: as before
    };

    std::vector<TimemapDataLine> lines;

    /// Throws a `NotationError` for anything but such a list.
    static TimemapData CreateFromJSON(const std::string& json);
};

}  // namespace Kelvaro::Notation
