#pragma once

#include "engine/scene/Component.h"

namespace Kelvaro {

/// Keeps something in the middle of the map's scroll view, beside which it stands, until the child
/// moves the map.
class ScrollViewKelvaroScript : public engine::Component {
public:
    engine::Ref<engine::SceneObject> playerIcon;
    float scrollSpeed = 7;  // how eagerly it catches up, per second

    void scrollToProfileImage(bool instant);
    void followPlayerIcon() { scrollToProfileImage(false); }
    /// To something on the map, and along with it.
    void moveToGO(engine::SceneObject& target);
    void stopFollowing() { followed_ = nullptr; }

    void onLateFrame() override;
    void onBeginDrag(engine::PointerEvent&) override { stopFollowing(); }
    void onScroll(engine::PointerEvent&) override { stopFollowing(); }

    FIELDS(playerIcon, scrollSpeed)

private:
    /// The scroll position that has it in the middle, as far as the ends allow.
    float positionOf(const engine::SceneObject& target) const;

    engine::Ref<engine::SceneObject> followed_;
};

}  // namespace Kelvaro
