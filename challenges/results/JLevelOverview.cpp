#include "challenges/menus/JSceneHelper.h"
#include "challenges/results/StarPictures.h"
#include "engine/animation/Tweens.h"
#include "engine/text/Label.h"
#include "engine/ui/CanvasGroup.h"

namespace Kelvaro {

using namespace engine;

/// A picture's tile, with the stars of the kind that the menu has chosen.
class JLevelOverview : public Component, public StarPictures {
public:
    int levelNr = 0;
    JUserManager::Sprites levelType;  // the sign of each kind
    Ref<Image> levelTypeGO;
    std::vector<Ref<KelvaroLevelSO>> levels;  // by kind, for the `JSceneHelper` beside it
    float activateAnimatorAfterSec = 0;

    void updateLevelType() { comeIn(activateAnimatorAfterSec); }

    void onStart() override { comeIn(activateAnimatorAfterSec + 0.5f); }

    MORE_FIELDS(StarPictures, levelNr, levelType, levelTypeGO, levels, activateAnimatorAfterSec)
    OPERATIONS(updateLevelType)

private:
    void comeIn(float delay) {
        const int kind = JUserManager::Instance->levelTypeActive;
        levelTypeGO->picture = levelType.at(kind);
        get<JSceneHelper>()->kelvaroLevelSO = levels.at(kind);
        checkStarsForLevel(kind, levelNr);
        cancelCalls();
        tweens().stop(object());
        get<CanvasGroup>()->alpha = 0;
        callLater(&JLevelOverview::activateAnimator, delay);
    }

    void activateAnimator() {
        tween(*this).value(0.f, 1.f, 0.25f, [this](float alpha) { get<CanvasGroup>()->alpha = alpha; });
        transform().setLocalScale({0.85f, 0.85f, 1});
        tween(*this).scaleTo(1, 0.35f).ease(Ease::OutBack);
    }
};
REGISTER(JLevelOverview);

/// Writes the selected profile's stars of one kind on the label of its object.
class JGetStarsForCatagory : public Component {
public:
    int gameModeNr = LevelKind::instructions;

    void onStart() override {
        const auto& manager = JUserManager::Instance;
        if (manager && manager->selectedUser)
            get<Label>()->text =
                std::to_string(manager->selectedUser->getUserStarCountForGameMode(gameModeNr));
    }

    FIELDS(gameModeNr)
};
REGISTER(JGetStarsForCatagory);

}  // namespace Kelvaro
