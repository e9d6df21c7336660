#pragma once

#include <optional>

#include "engine/scene/Component.h"

namespace Kelvaro {

/// Keeps something in the middle of the map's scroll view, beside which it stands, until the child
/// moves the map. The map may lie or stand upright, as that view does.
class ScrollViewKelvaroScript : public engine::Component {
public:
    engine::Ref<engine::SceneObject> playerIcon;
    float scrollSpeed = 7;  // how eagerly it catches up, per second

    void scrollToProfileImage(bool instant);
    void followPlayerIcon() { scrollToProfileImage(false); }
    void scrollToLevelNr(int levelNr);
    /// From 0 at the left, or the bottom of an upright map, to 1.
    void scrollToXValue(float xPosition);
    /// To something on the map, and along with it.
    void moveToGO(engine::SceneObject& target);
    void stopFollowing();

    void onStart() override;
    void onLateFrame() override;
    void onBeginDrag(engine::PointerEvent&) override { stopFollowing(); }
    void onScroll(engine::PointerEvent&) override { stopFollowing(); }

    FIELDS(playerIcon, scrollSpeed)
    OPERATIONS(scrollToLevelNr, scrollToXValue)

private:
    int axis() const;
    /// The scroll position that has it in the middle, as far as the ends allow.
    float positionOf(const engine::SceneObject& target) const;
    void setPosition(float position);

    engine::Ref<engine::SceneObject> followed_;
    std::optional<float> goal_;
};

}  // namespace Kelvaro
