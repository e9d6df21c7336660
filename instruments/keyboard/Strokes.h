#pragma once

#include <algorithm>
#include <cmath>
#include <vector>

namespace Kelvaro {

/// What is one stroke, however often it is noticed: small hands bounce, beginners play with both hands an
/// octave apart, and a microphone hears the keys and the clapper that are struck beside it.
class Strokes {
public:
    static constexpr double longest = 0.18;  // seconds; the quickest written notes are 0.234 apart

    /// False where it belongs to one that has begun. What is heard comes late, and so it may be older than
    /// the latest one.
    bool begin(int note, double madeAt, bool inAnyOctave) {
        constexpr double slowestHearing = 2;
        std::erase_if(begun_, [&](const Stroke& old) { return madeAt - old.madeAt > slowestHearing; });
        const bool belongs = std::ranges::any_of(begun_, [&](const Stroke& other) {
            const int apart = note - other.note;
            return std::abs(madeAt - other.madeAt) < longest && (inAnyOctave ? apart % 12 : apart) == 0;
        });
        if (!belongs) begun_.push_back({note, madeAt});
        return !belongs;
    }

private:
    struct Stroke {
        int note;
        double madeAt;
    };
    std::vector<Stroke> begun_;
};

}  // namespace Kelvaro
