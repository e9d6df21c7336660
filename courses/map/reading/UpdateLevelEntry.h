#pragma once

#include "courses/map/PlayerIconMovementScript.h"

namespace Kelvaro {

/// Fills the entry panel, whenever it is shown, for the node that the avatar stands on.
class UpdateLevelEntry : public engine::Component {
public:
    engine::Ref<PlayerIconMovementScript> playerIconMovementScript;
    engine::Ref<engine::SceneObject> star1, star2, star3;  // each above its dark twin
    engine::Ref<engine::Label> number;
    /// Its children show the kinds of game, and are named after them: "WordListen", "typeJam". The first
    /// one serves for all that have none.
    engine::Ref<engine::SceneObject> levelIcon;

    void onEnable() override;

    FIELDS(playerIconMovementScript, star1, star2, star3, number, levelIcon)
};

}  // namespace Kelvaro
