#pragma once

#include "engine/scene/Component.h"

namespace Kelvaro {

/// On a map's content: tells everything below it how far it has moved, by the message
/// "ScrollRectValueChange".
class parallaxParentScript : public engine::Component {
public:
    void onStart() override { lastContentPosition = transform().localPosition(); }
    void onFrame() override;

private:
    engine::Vec2 lastContentPosition{0};
};

/// A layer below that, which moves by a hundredth of the content's way up or down for each point of strength.
class ParallaxScript : public engine::Component {
public:
    float parallaxStrengthX = 1, parallaxStrengthY = 1;

    void ScrollRectValueChange(engine::Vec2 changeValue);

    FIELDS(parallaxStrengthX, parallaxStrengthY)
    OPERATIONS(ScrollRectValueChange)
};

/// A layer anywhere that moves by a share of the content's way.
class ParalaxScrollContainerMovement : public engine::Component {
public:
    engine::Ref<engine::SceneObject> contentContainer;
    float parallaxRatio = 0;

    void onStart() override { lastpos = contentContainer->transform.position(); }
    void onFrame() override;

    FIELDS(contentContainer, parallaxRatio)

private:
    engine::Vec3 lastpos{0};
};

}  // namespace Kelvaro
