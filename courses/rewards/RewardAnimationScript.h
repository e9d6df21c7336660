#pragma once

#include <memory>
#include <vector>

#include "courses/rewards/KelvaroTokensUIButton.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

/// The popup on the map after a level: the stars just won and a little picture, while tokens fly from
/// the avatar to the counter. The map calls `playRewardAnimation` and then shows it; it closes by itself
/// or by a tap. Once it is hidden the map sends the avatar on.
///
/// The tokens are paid already. All this is only to be looked at, and may be cut short anywhere.
class RewardAnimationScript : public engine::Component {
public:
    std::vector<std::shared_ptr<engine::Picture>> rewardItems;  // ever finer along the course
    engine::Ref<engine::Image> currentReward;
    /// Each as in templates/StarPlace.json.
    engine::Ref<engine::SceneObject> star1, star2, star3;
    engine::Ref<engine::SceneObject> card;
    engine::Ref<engine::SceneObject> tapCatcher;  // covers the map while the card is open
    engine::Ref<engine::SceneObject> flights;     // holds the tokens in the air

    engine::Ref<engine::SceneObject> playerIcon;
    engine::Ref<KelvaroTokensUIButton> kelvaroTokensUIButton;  // none: no tokens are earned
    std::shared_ptr<engine::Template> kelvaroTokenTemplate;
    bool kelvaroTokensActive = true;

    int levelToMoveTo = 0;
    int collectedStars = 0;

    void playRewardAnimation(int topLevel, int starCount);
    /// Until they fly, the counter lacks the tokens of a level with so many stars.
    void holdTokensBack(int starCount);
    void runKelvaroTokensAnimation();
    /// Tokens that are under way fly on.
    void close();
    /// For a popup whose controls send the avatar on. A map does so by itself.
    void goToNextNode();

    void onEnable() override;
    void onDisable() override;

    FIELDS(rewardItems, currentReward, star1, star2, star3, card, tapCatcher, flights, playerIcon,
           kelvaroTokensUIButton, kelvaroTokenTemplate, kelvaroTokensActive)
    OPERATIONS(close, goToNextNode)

private:
    bool showsTokens() const;
    engine::Routine present();
    engine::Routine sendTokens();
    engine::Routine leave();

    bool isSending_ = false;  // tokens are yet to set out
};

}  // namespace Kelvaro
