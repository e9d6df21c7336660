#include "app/startscreen/RoadTile.h"

#include "app/GameManagerScript.h"
#include "app/startscreen/ScreenManager.h"
#include "engine/scene/World.h"

namespace Kelvaro {

REGISTER(RoadTile);

void RoadTile::onCreate() {
    image->picture = picture;
    label->text = title;
    ground->color = engine::Color{(color.r + 1) / 2, (color.g + 1) / 2, (color.b + 1) / 2, 1};
    ground->lowerColor = color;
}

void RoadTile::choose() {
    // Of several tiles that are tapped, the last one counts.
    for (RoadTile* tile : engine::world().findAll<RoadTile>()) tile->stopRoutines();
    run(speakAndGo());
}

engine::Routine RoadTile::speakAndGo() {
    constexpr float timeForName = 0.9f;  // seconds
    if (auto* voice = engine::world().find<Narrator>()) voice->say(speech);
    co_await engine::seconds(timeForName);
    go();
}

void RoadTile::go() {
    onChosen();
    if (auto* screen = engine::world().find<ScreenManager>(); screen && !call.empty())
        screen->object().send(call);
    if (const auto game = GameManagerScript::instance; game && !scene.empty())
        game->loadSpecificLevelThroughLoadingScene(scene, engine::ScreenOrientation::LandscapeLeft);
}

}  // namespace Kelvaro
