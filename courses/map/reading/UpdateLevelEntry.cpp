/*
 * Takes the node that the avatar stands on and sets the number, stars, backgrounds, choices and
 * icon from it and its level. This happens anew each time the panel is enabled, and the node must
 * have a level.
 */
#include "courses/map/reading/UpdateLevelEntry.h"

namespace Kelvaro {

using namespace engine;

REGISTER(UpdateLevelEntry);

void UpdateLevelEntry::onEnable() {
    const LevelLocationScript& node = playerIconMovementScript->currentLocation();
    number->text = std::to_string(node.displayLevelNr);

    const LevelStars earned = playerIconMovementScript->starsOf(node.levelNr);
    const std::array stars{star1, star2, star3};
    for (std::size_t i = 0; i < stars.size(); ++i) {
        stars[i]->setActive(earned[i]);
        // On a level that gives no stars, hiding the parent takes the empty place away as well.
        stars[i]->parent()->setActive(node.kelvaroLevel->givesStars());
    }

    showIcon(node);
    using enum SharedUtil::LevelTypeEnum;
    const auto type = node.levelType();
    if (playButton) playButton->color = node.outerImage->color;
    if (jamBackground) jamBackground->setActive(type == typeJam);
    if (skillGameBackground) skillGameBackground->setActive(type != typeJam);
    if (difficultyChoice) difficultyChoice->setActive(node.kelvaroLevel->usesDifficulty());
    if (inputChoice) inputChoice->setActive(node.kelvaroLevel->usesInputMethod());
}

void UpdateLevelEntry::showIcon(const LevelLocationScript& node) {
    const SceneObject* own = levelIcon->child(node.kelvaroLevel->game());
    // A node's own icon wins over the one for its kind of game.
    if (nodeIcon && node.icon) {
        nodeIcon->picture = node.icon->picture;
        own = &nodeIcon->object();
    }
    // One child is shown and its siblings are hidden; a game without a child of its name leaves
    // own null and gets the first.
    for (const auto& icon : levelIcon->children())
        icon->setActive(icon.get() == (own ? own : levelIcon->child(0)));
}

}  // namespace Kelvaro
