/*
 * Works out the world matrix from the local values only when it is asked for. Setters store a
 * local value and mark this transform and its descendants outdated; matrix() then climbs through
 * the parents and refreshes what is outdated on the way. World setters convert into the parent's
 * space and go through the local ones.
 */
#include "engine/scene/Transform.h"

#include "engine/scene/SceneObject.h"

namespace engine {

const Transform* Transform::parent() const {
    const SceneObject* parent = object_.parent_;
    return parent ? &parent->transform : nullptr;
}

/// Everything below stands elsewhere now. What is outdated already has outdated children.
void Transform::changed() {
    // Stopping here is right because matrix() refreshes the parents before it marks a child as
    // current.
    if (!isCurrent_) return;
    isCurrent_ = false;
    for (auto& child : object_.children_) child->transform.changed();
}

void Transform::setLocalPosition(Vec3 position) {
    position_ = position;
    changed();
}

void Transform::setLocalRotation(Quat rotation) {
    rotation_ = rotation;
    changed();
}

void Transform::setLocalScale(Vec3 scale) {
    scale_ = scale;
    changed();
}

void Transform::setGive(Vec2 give) {
    if (give == give_) return;
    give_ = give;
    changed();
}

float Transform::localAngle() const {
    const Quat& q = rotation_;
    // A quarter turn about z has w = z = 0.707, which gives atan2(1, 0), so 90 degrees.
    return glm::degrees(std::atan2(2 * (q.w * q.z + q.x * q.y), 1 - 2 * (q.y * q.y + q.z * q.z)));
}

void Transform::setLocalAngle(float degrees) {
    setLocalRotation(glm::angleAxis(glm::radians(degrees), Vec3(0, 0, 1)));
}

void Transform::rotate(float degrees, Vec3 axis) {
    // Multiplying on the right turns about the object's own axis; normalizing keeps rounding
    // errors from adding up over many turns.
    setLocalRotation(glm::normalize(rotation_ * glm::angleAxis(glm::radians(degrees), axis)));
}

const Mat4& Transform::matrix() const {
    if (isCurrent_) return matrix_;
    Mat4 local = glm::mat4_cast(rotation_);
    // Scaling the columns makes the scale act before the rotation, along the object's own axes.
    for (int axis = 0; axis < 3; ++axis) local[axis] *= scale_[axis];
    local[0] *= give_.x;
    local[1] *= give_.y;
    local[3] = glm::vec4(position_, 1);
    matrix_ = parent() ? parent()->matrix() * local : local;
    isCurrent_ = true;
    return matrix_;
}

Quat Transform::rotation() const { return parent() ? parent()->rotation() * rotation_ : rotation_; }

Vec3 Transform::scale() const { return parent() ? parent()->scale() * scale_ : scale_; }

void Transform::setPosition(Vec3 worldPosition) {
    setLocalPosition(parent() ? parent()->toLocal(worldPosition) : worldPosition);
}

void Transform::setRotation(Quat worldRotation) {
    setLocalRotation(parent() ? glm::inverse(parent()->rotation()) * worldRotation : worldRotation);
}

Bounds Transform::toWorld(const Bounds& box) const {
    const Vec3 low = box.min(), high = box.max();
    Bounds world{toWorld(low), Vec3(0)};
    // Each bit of the corner picks high or low on one axis: 5 is high x, low y, high z. Corner 0
    // is in the box already.
    for (int corner = 1; corner < 8; ++corner)
        world.enclose(
            toWorld({corner & 1 ? high.x : low.x, corner & 2 ? high.y : low.y, corner & 4 ? high.z : low.z}));
    return world;
}

Vec3 Transform::toLocal(Vec3 worldPoint) const {
    return Vec3(glm::inverse(matrix()) * glm::vec4(worldPoint, 1));
}

Vec3 Transform::vectorToLocal(Vec3 worldVector) const {
    return Vec3(glm::inverse(matrix()) * glm::vec4(worldVector, 0));
}

}  // namespace engine
