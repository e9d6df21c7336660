#pragma once

#include "courses/map/PlayerIconMovementScript.h"

namespace Kelvaro {

/// Fills the entry panel, whenever it is shown, for the node that the avatar stands on.
class UpdateLevelEntry : public engine::Component {
public:
    engine::Ref<PlayerIconMovementScript> playerIconMovementScript;
    engine::Ref<engine::SceneObject> star1, star2, star3;  // each above its dark twin
    engine::Ref<engine::Label> number;
    /// Its children show the kinds of game, and are named after them: "WordListen", "typeJam"; that of a
    /// word game with a scene of its own, after the scene. The first one serves for all that have none.
    engine::Ref<engine::SceneObject> levelIcon;

    // Of music maps; each may be none.

    engine::Ref<engine::Image> nodeIcon;    // among those children, for a node that has an icon of its own
    engine::Ref<engine::Image> playButton;  // its ring, which takes the colour of the node's
    engine::Ref<engine::SceneObject> skillGameBackground, jamBackground;
    engine::Ref<engine::SceneObject> difficultyChoice, inputChoice;  // seen where they have an effect

    void onEnable() override;

    FIELDS(playerIconMovementScript, star1, star2, star3, number, levelIcon, nodeIcon, playButton,
           skillGameBackground, jamBackground, difficultyChoice, inputChoice)

private:
    void showIcon(const LevelLocationScript& node);
};

}  // namespace Kelvaro
