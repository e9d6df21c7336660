#pragma once

#include "engine/scene/Component.h"

namespace engine {

class Camera;

/// Holds the boxes below it against the screen. Its units are the pixels of a screen of the
/// reference size; on any other shape there is more room in one direction, never less.
class Canvas final : public Component {
public:
    Vec2 referenceSize{1920, 1080};
    /// On an upright screen width and height of the reference change places, as forms need it.
    bool turnsWithScreen = false;
    int sortingOrder = 0;
    /// Stands where its transform puts it instead of in front of the camera.
    bool isInWorld = false;

    /// Through which it is seen; none: the main one.
    Ref<Camera> camera;

    Camera* shownBy() const;
    /// On another canvas, whose place it shares; only its order is its own.
    bool isNested() const;
    /// Fills the camera's view and lays out the boxes below.
    void layOut();

    void onEnable() override;
    void onDisable() override;

    FIELDS(referenceSize, turnsWithScreen, sortingOrder, isInWorld, camera)
};

}  // namespace engine
