/*
 * Moves one property of one object, blending from what it shows now to what a track wants, or back
 * to where it rested. In a frame, move stores the wanted numbers or held value; show then compares
 * the track with the last one shown, starts a fade when it differs, and writes the result. Numbers
 * go through mixed and apply; values that can't be mixed go through showHeld and switch at once.
 */
#include "engine/animation/AnimatedTarget.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/Box.h"

namespace engine {

using Target = AnimationTrack::Target;

AnimatedTarget::AnimatedTarget(SceneObject& animated, const AnimationTrack& track, float unit)
    : kind_(&track), object_(track.path.empty() ? &animated : animated.child(track.path)), unit_(unit) {
    if (!object_) throw std::logic_error(animated.path() + " has no " + track.path + " to move");
    if (!track.component) return;
    component_ = object_->get(track.component->name);
    if (!component_)
        throw std::logic_error(object_->path() + " has no " + track.component->name + " to move");
}

void AnimatedTarget::move(const AnimationTrack& track, float time) {
    wantedTrack_ = &track;
    for (std::size_t i = 0; i < track.curves.size(); ++i) wanted_[i] = track.curves[i].at(time);
    if (track.curves.empty()) heldWanted_ = track.heldAt(time);
}

void AnimatedTarget::show(float delta, float fade) {
    if (!object_ || (kind_->component && !component_)) return;
    fadeTime_ += delta;
    if (wantedTrack_ != shownTrack_) {
        // Only a target at rest takes the present value as its rest. In the middle of a fade that
        // would be a half-moved one, and the object could drift further with each change of track.
        if (isAtRest_) noteRest();
        from_ = shown_;
        fadeTime_ = 0;
        fadeLength_ = fade;
        shownTrack_ = wantedTrack_;
    }
    // Nothing is written from here on, so that others can move the object until a track wants it
    // again.
    if (isAtRest_ && !wantedTrack_) return;
    if (kind_->curves.empty()) return showHeld();

    // With a fade of 0 seconds a new track is shown in full at once.
    const float share = fadeTime_ < fadeLength_ ? fadeTime_ / fadeLength_ : 1;
    // Eases in and out: a quarter of the time gives 0.25 * 0.25 * 2.5, about 0.16 of the way.
    shown_ = mixed(share * share * (3 - 2 * share));
    apply(shown_);
    isAtRest_ = !wantedTrack_ && share == 1;
}

AnimatedTarget::Numbers AnimatedTarget::mixed(float share) const {
    const Numbers& to = wantedTrack_ ? wanted_ : neutral_;
    if (share == 1) return to;
    Numbers result;
    for (std::size_t i = 0; i < result.size(); ++i) result[i] = glm::mix(from_[i], to[i], share);
    return result;
}

// neutral_ is what leaves the object as it was: 0 for offsets, 1 for factors, and for a field its
// own numbers, since those are replaced and not added to.
void AnimatedTarget::noteRest() {
    const Transform& transform = object_->transform;
    const Box* box = object_->get<Box>();
    neutral_ = {};
    switch (kind_->target) {
        case Target::Position:
            rest_ = box ? Vec3(box->position, 0) : transform.localPosition();
            break;
        case Target::Rotation:
            rest_.z = transform.localAngle();
            break;
        case Target::Scale:
            rest_ = transform.localScale();
            neutral_ = {1, 1, 1};
            break;
        case Target::Active:
            heldRest_ = std::make_shared<bool>(object_->isActive());
            break;
        case Target::Field: {
            const FieldInfo& field = *kind_->field;
            if (kind_->curves.empty()) {
                Copier copier;
                heldRest_ = field.type->make();
                field.type->copy(field.in(*component_), heldRest_.get(), copier);
            } else {
                std::copy_n(static_cast<const float*>(field.in(*component_)), kind_->curves.size(),
                            neutral_.begin());
            }
        }
    }
    shown_ = neutral_;
}

// With a rest of 10 and a unit of 0.5, a position offset of 4 leads to 12.
void AnimatedTarget::apply(const Numbers& numbers) {
    Transform& transform = object_->transform;
    const Vec3 vector(numbers[0], numbers[1], numbers[2]);
    switch (kind_->target) {
        case Target::Position:
            // What stands on a canvas is placed by its box.
            if (Box* box = object_->get<Box>())
                box->position = Vec2(rest_ + vector * unit_);
            else
                transform.setLocalPosition(rest_ + vector * unit_);
            break;
        case Target::Rotation:
            transform.setLocalAngle(rest_.z + numbers[0]);
            break;
        case Target::Scale:
            transform.setLocalScale(rest_ * vector);
            break;
        case Target::Active:
            break;
        case Target::Field:
            std::copy_n(numbers.begin(), kind_->curves.size(),
                        static_cast<float*>(kind_->field->in(*component_)));
    }
}

void AnimatedTarget::showHeld() {
    // Before the first key heldWanted_ is null, and the rest is shown.
    const auto& value = wantedTrack_ && heldWanted_ ? heldWanted_ : heldRest_;
    if (value != heldShown_) applyHeld(heldShown_ = value);
    isAtRest_ = !wantedTrack_;
    // Forgotten, so that the next track's value is written even if it is the same one as before.
    if (isAtRest_) heldShown_ = nullptr;
}

void AnimatedTarget::applyHeld(const std::shared_ptr<void>& value) {
    if (kind_->target == Target::Active) return object_->setActive(*static_cast<const bool*>(value.get()));
    Copier copier;
    kind_->field->type->copy(value.get(), kind_->field->in(*component_), copier);
}

}  // namespace engine
