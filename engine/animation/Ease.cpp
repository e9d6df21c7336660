/*
 * Turns a share of time into a share of the way. eased settles both ends itself and picks a
 * formula for what lies between. Formulas that begin gently are turned round by out or joined to
 * their mirror image by inOut; bounce and elastic are written directly as they end.
 */
#include "engine/animation/Ease.h"

#include <cmath>
#include <numbers>

namespace engine {

namespace {

constexpr float pi = std::numbers::pi_v<float>;

float sine(float t) { return 1 - std::cos(t * pi / 2); }
float quad(float t) { return t * t; }
float cubic(float t) { return t * t * t; }
float quart(float t) { return t * t * t * t; }
auto back(float overshoot) {
    // Below 0 until t reaches overshoot / (overshoot + 1), about 0.63 for the usual overshoot.
    return [overshoot](float t) { return t * t * ((overshoot + 1) * t - overshoot); };
}

// Each curve is written as it begins gently; the others are the same one turned round.

template <class Curve>
float out(Curve&& in, float t) {
    return 1 - in(1 - t);
}

template <class Curve>
float inOut(Curve&& in, float t) {
    // Both halves give in(1) / 2 from the middle, so they meet at 0.5. With quad, 0.75 gives 1 -
    // 0.25 / 2 = 0.875.
    return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}

float bounce(float t) {
    // The steepness is the width squared, so the first arc reaches 1 at t = 1 / width, and the
    // later ones start and end at 1.
    constexpr float steepness = 7.5625f, width = 2.75f;  // four arcs, each half as long as the one before
    if (t < 1 / width) return steepness * t * t;
    if (t < 2 / width) return steepness * quad(t - 1.5f / width) + 0.75f;
    if (t < 2.5f / width) return steepness * quad(t - 2.25f / width) + 0.9375f;
    return steepness * quad(t - 2.625f / width) + 0.984375f;
}

float elastic(float t) { return 1 + std::exp2(-10 * t) * std::sin((t * 10 - 0.75f) * 2 * pi / 3); }

}  // namespace

float eased(Ease ease, float share, float overshoot) {
    const float t = share;
    if (t <= 0) return 0;
    // Needed for an exact end: elastic alone would stop about 0.0005 beyond 1.
    if (t >= 1) return 1;
    constexpr float widerForBothEnds = 1.525f;
    switch (ease) {
        case Ease::Linear:
            return t;
        case Ease::InSine:
            return sine(t);
        case Ease::OutSine:
            return out(sine, t);
        case Ease::InOutSine:
            return inOut(sine, t);
        case Ease::InQuad:
            return quad(t);
        case Ease::OutQuad:
            return out(quad, t);
        case Ease::InOutQuad:
            return inOut(quad, t);
        case Ease::InCubic:
            return cubic(t);
        case Ease::OutCubic:
            return out(cubic, t);
        case Ease::InOutCubic:
            return inOut(cubic, t);
        case Ease::InQuart:
            return quart(t);
        case Ease::OutQuart:
            return out(quart, t);
        case Ease::InOutQuart:
            return inOut(quart, t);
        case Ease::InBack:
            return back(overshoot)(t);
        case Ease::OutBack:
            return out(back(overshoot), t);
        case Ease::InOutBack:
            // inOut halves the swing, so the larger overshoot brings it back to about a tenth at
            // each end.
            return inOut(back(overshoot * widerForBothEnds), t);
        case Ease::OutElastic:
            return elastic(t);
        case Ease::OutBounce:
            return bounce(t);
    }
    return t;
}

}  // namespace engine
