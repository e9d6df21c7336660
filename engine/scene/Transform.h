#pragma once

#include "engine/core/Geometry.h"

namespace engine {

class SceneObject;

/// Where a scene object stands: position, rotation and scale within its parent, and what they
/// come to in the world. World units, y up, smaller z nearer to the viewer.
class Transform {
public:
    const Vec3& localPosition() const { return position_; }
    const Quat& localRotation() const { return rotation_; }
    const Vec3& localScale() const { return scale_; }
    void setLocalPosition(Vec3 position);
    void setLocalRotation(Quat rotation);
    void setLocalScale(Vec3 scale);

    /// The turn about z, in degrees, against the clock.
    float localAngle() const;
    void setLocalAngle(float degrees);
    /// Turns by degrees about one of its own axes.
    void rotate(float degrees, Vec3 axis = {0, 0, 1});

    /// Scales only what is seen and touched, on top of everything else: a button that gives way under
    /// a finger leaves the scale to whoever sets or tweens it.
    void setGive(Vec2 give);

    Vec3 position() const { return Vec3(matrix()[3]); }
    Quat rotation() const;
    Vec3 scale() const;
    void setPosition(Vec3 worldPosition);
    void setRotation(Quat worldRotation);

    /// From this object's space to the world's.
    const Mat4& matrix() const;
    Vec3 toWorld(Vec3 point) const { return Vec3(matrix() * glm::vec4(point, 1)); }
    /// The upright box around where that box stands.
    Bounds toWorld(const Bounds& box) const;
    Vec3 toLocal(Vec3 worldPoint) const;
    /// Directions and distances: turned and scaled, not moved.
    Vec3 vectorToWorld(Vec3 vector) const { return Vec3(matrix() * glm::vec4(vector, 0)); }
    Vec3 vectorToLocal(Vec3 worldVector) const;

    SceneObject& object() const { return object_; }

private:
    friend class SceneObject;
    explicit Transform(SceneObject& object) : object_(object) {}
    const Transform* parent() const;
    void changed();

    SceneObject& object_;
    Vec3 position_{0};
    Quat rotation_{1, 0, 0, 0};
    Vec3 scale_{1};
    Vec2 give_{1};
    mutable Mat4 matrix_{1};
    mutable bool isCurrent_ = false;
};

}  // namespace engine
