/*
 * Keeps keys sorted by time, no two at the same time, and reads values between them. add finds a
 * key's place by binary search; at relies on that order to find the neighbours of a time, and
 * joins them by a straight line or by a cubic with slopes from slopeAt.
 */
#include "engine/animation/Curve.h"

#include <algorithm>

namespace engine {

namespace {

bool isEarlier(const Curve::Key& a, const Curve::Key& b) { return a.time < b.time; }

}  // namespace

bool Curve::add(float time, float value) {
    const Key key{time, value};
    auto place = std::lower_bound(keys_.begin(), keys_.end(), key, isEarlier);
    if (place != keys_.end() && place->time == time) return false;
    keys_.insert(place, key);
    return true;
}

void Curve::setKeys(const std::vector<Key>& keys) {
    // Each key goes through add, so they may come in any order, and of two with the same time the
    // first stays.
    keys_.clear();
    for (const Key& key : keys) add(key.time, key.value);
}

/// The harmonic mean of the slopes on both sides, which keeps the curve between its keys.
float Curve::slopeAt(std::size_t key) const {
    if (key == 0 || key + 1 == keys_.size()) return 0;
    const Key &before = keys_[key - 1], &here = keys_[key], &after = keys_[key + 1];
    const float in = (here.value - before.value) / (here.time - before.time);
    const float out = (after.value - here.value) / (after.time - here.time);
    // Slopes of opposite sign, or a flat one, give 0, which also rules out dividing by a sum of 0.
    // Slopes 1 and 3 give 6 / 4 = 1.5.
    return in * out <= 0 ? 0 : 2 * in * out / (in + out);
}

float Curve::at(float time) const {
    if (keys_.empty()) return 0;
    auto next = std::upper_bound(keys_.begin(), keys_.end(), Key{time, 0}, isEarlier);
    if (next == keys_.begin()) return next->value;
    if (next == keys_.end()) return keys_.back().value;
    const Key &from = *(next - 1), &to = *next;
    const float length = to.time - from.time;
    const float t = (time - from.time) / length;
    if (shape == Shape::Linear) return from.value + (to.value - from.value) * t;

    const auto index = std::size_t(next - keys_.begin());
    // Slopes are per unit of time, while t runs from 0 to 1 between the keys, hence the factor.
    const float leaving = slopeAt(index - 1) * length, arriving = slopeAt(index) * length;
    const float t2 = t * t, t3 = t2 * t;
    return from.value * (2 * t3 - 3 * t2 + 1) + leaving * (t3 - 2 * t2 + t) + to.value * (3 * t2 - 2 * t3) +
           arriving * (t3 - t2);
}

}  // namespace engine
