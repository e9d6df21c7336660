/*
 * Runs the scene that is seen between two others. It first releases what the scene before has
 * used, then shows a picture while a routine waits for the player's data, and at last has the game
 * manager load what comes next. Whether the opening screens are due is asked before the wait and
 * again after it, because the data may only arrive in between. Without a game manager no routine
 * is started.
 */
#include "app/road/LoadSceneManagerScript.h"

#include "app/helpers/AssetCatalogue.h"
#include "app/localization/LocalizationManager.h"
#include "app/startup/KelvaroManager.h"
#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/graphics/Graphics.h"
#include "engine/midi/Midi.h"
#include "engine/text/Fonts.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using engine::logInfo;

REGISTER(LoadSceneManagerScript);

void LoadSceneManagerScript::onCreate() {
    AssetCatalogue::ReleaseCatalogueTextAssets();
    engine::fonts().glyphs.rest();
    engine::graphics().rest();
    engine::assets().purge();
    engine::midi().router.reset();
}

/// What the scene before has played has faded by now.
void LoadSceneManagerScript::onDestroy() { engine::midi().out.rest(); }

void LoadSceneManagerScript::onStart() {
    showPicture();
    gameManagerScript = GameManagerScript::FindGameManagerScript();
    if (!gameManagerScript) logInfo("LoadSceneManagerScript: GameManager not found");
    // Reading the flag also clears it, so it holds back a single loading scene. This comes before
    // the test for the game manager, so that the flag doesn't linger where there is none.
    if (std::exchange(processingBranchLoginLink, false)) return;
    if (!gameManagerScript) {
        logInfo("LoadSceneManagerScript: Start - gameManagerScript is null");
        return;
    }
    // On the way to the opening screens no key is shown and no shortest time is kept.
    run(waitThenLoad(needsOpeningScreens() ? 0 : showKey()));
}

bool LoadSceneManagerScript::needsOpeningScreens() const {
    const auto& user = gameManagerScript->userManagerScript;
    return !KelvaroManager::InAppTovikKaraoke && user && user->RequireOpeningScreenShown() &&
           !user->OpeningScreenShown();
}

void LoadSceneManagerScript::showPicture() {
    const engine::Vec2 screen = engine::graphics().screenSize();
    // The key's screen displaces both pictures. A square screen isn't tall, so it gets the
    // landscape one.
    const bool isTall = screen.y > screen.x, hasKey = keyScreen && keyScreen->isActive();
    if (landscape) landscape->setActive(!hasKey && !isTall);
    if (portrait) portrait->setActive(!hasKey && isTall);
}

float LoadSceneManagerScript::showKey() {
    const bool hasKey = bool(gameManagerScript->loadingKey);
    if (keyScreen) keyScreen->setActive(hasKey);
    if (!hasKey) return 0;
    const auto& course = gameManagerScript->kelvaroCourse;
    if (key) key->picture = gameManagerScript->loadingKey;
    const auto lastLevel = course && !course->levels.empty() ? course->levels.back() : nullptr;
    // A colour with an alpha of 0 counts as none, and the picture keeps the one it has.
    if (key && lastLevel && lastLevel->keyColor.a > 0) key->color = lastLevel->keyColor;
    // The key's screen has just come up, so the usual pictures give way now and not a frame later.
    showPicture();
    return 2.5f;
}

engine::Routine LoadSceneManagerScript::waitThenLoad(float shortest) {
    constexpr float longest = 60;  // seconds
    const double start = engine::Time::realNow;
    if (gameManagerScript->userManagerScript)
        co_await gameManagerScript->userManagerScript->WaitforInit(longest);
    if (LocalizationManager::instance)
        LocalizationManager::instance->Init();
    else
        logInfo("LocalizationManager.instance not set");
    // The wait for the data counts towards the shortest time. With 2.5 seconds for a key and 1
    // spent waiting, 1.5 are left; after 4 seconds the rest is negative and the scene goes on at
    // once.
    const double left = shortest - (engine::Time::realNow - start);
    if (left > 0) co_await engine::seconds(left);
    loadNextLevel();
}

void LoadSceneManagerScript::loadNextLevel() {
    // This can also be called from the scene as an operation, so a second call must not load
    // again.
    if (startedLoadingNextLevel || !gameManagerScript) return;
    startedLoadingNextLevel = true;
    if (!needsOpeningScreens()) {
        gameManagerScript->goToSelectedLevel(true);
        return;
    }
    UserManagerScript::onboardingThroughSignIn = false;
    gameManagerScript->loadHeldBack("Onboarding_Quorvan_Current");
}

}  // namespace Kelvaro
