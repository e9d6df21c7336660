/*
 * Blends a button's colour to a bright one and back without end, unless the start finds a reason
 * not to.
 */
#include "courses/map/worlds/WorldMapButtonBlink.h"

#include "app/road/SceneManager.h"
#include "engine/animation/Tween.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;

REGISTER(WorldMapButtonBlink);

void WorldMapButtonBlink::onStart() {
    constexpr Color bright{1, 0.9f, 0.5f, 1};
    const auto user = UserManagerScript::instance;
    const bool isHere = world == SceneManagement::SceneManager::GetActiveScene();
    // The record is read only here, so a button that has begun to blink doesn't look at it again.
    if (!user || world.empty() || isHere || user->pdata().HasPlayedKelvaroWorld(world)) return;
    tween(*this)
        .value(svgImage->color, bright, 0.7f, [this](Color color) { UpdateColor(color); })
        .ease(Ease::InOutSine)
        .back()
        .forever();
}

}  // namespace Kelvaro
