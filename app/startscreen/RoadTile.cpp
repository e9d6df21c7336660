#include "app/startscreen/RoadTile.h"

#include <algorithm>

#include "app/GameManagerScript.h"
#include "app/startscreen/ScreenManager.h"
#include "engine/input/HitTest.h"
#include "engine/input/Input.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/World.h"
#include "engine/ui/forms/ScrollView.h"

namespace Kelvaro {

REGISTER(RoadTile);

void RoadTile::onCreate() {
    image->picture = picture;
    label->text = title;
    ground->color = engine::Color{(color.r + 1) / 2, (color.g + 1) / 2, (color.b + 1) / 2, 1};
    ground->lowerColor = color;
}

void RoadTile::choose() {
    if (isChosen_) return;  // the second half of a double tap
    // Of several tiles that are tapped, the last one counts.
    for (RoadTile* tile : engine::world().findAll<RoadTile>()) tile->forget();
    isChosen_ = true;
    run(speakAndGo());
}

void RoadTile::forget() {
    stopRoutines();
    isChosen_ = false;
}

engine::Routine RoadTile::speakAndGo() {
    constexpr double longestName = 4;  // seconds
    if (const engine::Ref voice = engine::world().find<Narrator>()) {
        voice->say(speech);
        // A new touch hushes it, and may be about to lead elsewhere. A thumb that rests there is none.
        const auto isNewTouch = [tappedAt = engine::input().latestPressAt()](const engine::Pointer& pointer) {
            return pointer.isDown && pointer.pressedAt > tappedAt;
        };
        co_await engine::until(
            [this, voice, isNewTouch] {
                return std::ranges::none_of(engine::input().pointers(), isNewTouch) &&
                       (!voice || !voice->isSaying(speech));
            },
            longestName);
    }
    isChosen_ = false;
    // Whoever has opened something else by then, or is on the way elsewhere, stays there.
    const auto* list = object().getAbove<engine::ScrollView>();
    if (!engine::scenes().isLeaving() && (!list || engine::isInReach(list->object()))) go();
}

void RoadTile::go() {
    onChosen();
    if (auto* screen = engine::world().find<ScreenManager>(); screen && !call.empty())
        screen->object().send(call);
    if (const auto game = GameManagerScript::instance; game && !scene.empty())
        game->loadSpecificLevelThroughLoadingScene(scene, engine::ScreenOrientation::LandscapeLeft);
}

}  // namespace Kelvaro
