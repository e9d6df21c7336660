#pragma once

#include <array>
#include <memory>

#include "engine/animation/AnimationSet.h"

namespace engine {

class Component;
class SceneObject;

/// One thing that an animator moves: knows where it rests, and what is shown of it. While nothing
/// moves it, others may, and where they leave it is where it rests from then on.
class AnimatedTarget {
public:
    /// Throws where there is no such object or component below the animator's. Positions are
    /// multiplied by `unit`.
    AnimatedTarget(SceneObject& animated, const AnimationTrack& track, float unit);

    bool isSame(const AnimationTrack& track) const { return kind_->isSameTarget(track); }

    // Each frame: `release`, then `move` for whatever has something to say about it, then `show`.

    void release() { wantedTrack_ = nullptr; }
    void move(const AnimationTrack& track, float time);
    /// Another track than before, or none, takes over within `fade` seconds.
    void show(float delta, float fade);

private:
    using Numbers = std::array<float, 4>;

    void noteRest();
    Numbers mixed(float share) const;
    void apply(const Numbers& numbers);
    void showHeld();
    void applyHeld(const std::shared_ptr<void>& value);

    const AnimationTrack* kind_;  // any of those that move it
    Ref<SceneObject> object_;
    Ref<Component> component_;
    float unit_;

    const AnimationTrack* wantedTrack_ = nullptr;
    const AnimationTrack* shownTrack_ = nullptr;
    bool isAtRest_ = true;

    // Offsets and factors from where it rests, or the numbers of a field.
    Numbers wanted_{}, shown_{}, from_{}, neutral_{};
    float fadeTime_ = 0, fadeLength_ = 0;
    Vec3 rest_{0};

    std::shared_ptr<void> heldWanted_, heldShown_, heldRest_;
};

}  // namespace engine
