#pragma once

#include <vector>

namespace engine {

/// A value over time, given at some points of it. Before the first key and after the last one it
/// stays as it is there.
class Curve {
public:
    struct Key {
        float time;
        float value;
        bool operator==(const Key&) const = default;
    };
    enum class Shape {
        Linear,  // straight from key to key
        Smooth,  // at rest where it turns round, and never beyond what the keys say
    };
    Shape shape = Shape::Linear;

    /// False, and nothing changed, where there is a key of that time already.
    bool add(float time, float value);
    /// In the order of their time.
    const std::vector<Key>& keys() const { return keys_; }
    void setKeys(const std::vector<Key>& keys);

    /// 0 for a curve without keys.
    float at(float time) const;

private:
    float slopeAt(std::size_t key) const;

    std::vector<Key> keys_;
};

}  // namespace engine
