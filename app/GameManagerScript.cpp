/*
 * Keeps one manager alive across scenes, starts what the app needs from outside, and answers
 * questions about the current player. `onCreate` settles which instance stays and names the first
 * scene, then `onStart` listens to scene changes and runs the slower start-up as a routine. The
 * language, difficulty and opening-screen methods go through `userManagerScript`; while that is
 * unset, the getters give defaults and the setters save nothing.
 */
#include "app/GameManagerScript.h"

#include "app/localization/LanguageChoice.h"
#include "app/outside/KelvaroAnalytics.h"
#include "app/screen/DeviceOrientationManager.h"
#include "app/startup/KelvaroManager.h"
#include "courses/content/LevelKinds.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/graphics/Graphics.h"
#include "engine/midi/Midi.h"
#include "engine/scene/World.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using engine::logError;
using engine::logInfo;
using engine::logWarning;
using Util::DeviceOrientationManager;

REGISTER(GameManagerScript);

using Kinds = const std::vector<GameManagerScript::LevelTypeEnum>;
// These lists are filled during static initialisation, so static initialisers in other source
// files can't count on finding them ready.
Kinds GameManagerScript::listOfInstrumentSkillGameTypes = kindsAbout(KindOfLevel::Subject::Instruments);
Kinds GameManagerScript::listOfRhythmSkillGameTypes = kindsAbout(KindOfLevel::Subject::Rhythm);
Kinds GameManagerScript::listOfMelodySkillGameTypes = kindsAbout(KindOfLevel::Subject::Melody);
Kinds GameManagerScript::listOfPianoSkillGameTypes = kindsAbout(KindOfLevel::Subject::Piano);

bool GameManagerScript::TryGetInstance(engine::Ref<GameManagerScript>& gameManager) {
    gameManager = instance;
    return bool(gameManager);
}

GameManagerScript* GameManagerScript::FindGameManagerScript() {
    engine::SceneObject* object = engine::world().findByTag("GameManager");
    return object ? object->get<GameManagerScript>() : nullptr;
}

// The first instance wins. A later one has itself destroyed and returns before it can replace
// `instance` or start the services again.
void GameManagerScript::onCreate() {
    logInfo("GM.Awake - called");
    if (instance) {
        logInfo("GM.Awake - instance not null and this");
        engine::world().destroy(*this);
        return;
    }
    logInfo("GM.Awake - instance null settings as this");
    instance = this;
    KelvaroManager::DontDestroyOnLoad(object());
    services.check();
    if (useAutoRote) {
        engine::device().allowRotations(false, false, true, true);
        DeviceOrientationManager::ForceOrientation(ScreenOrientation::AutoRotation, true);
    }
    startSceneName = KelvaroManager::InAppTovikKaraoke ? "KVX_GameSelection" : "StartSelectionScreen_Current";
    // A name here takes precedence over a chosen level, so the first pass through the loading
    // scene ends at the start scene.
    goToSpecificLevel = startSceneName;
    engine::device().letScreenSleep(false);
    services.initAmplitude();
}

void GameManagerScript::onStart() {
    // Connected before the routine runs, so that scene changes during start-up are logged too.
    followSceneChanges();
    run(startServices());
}

void GameManagerScript::followSceneChanges() {
    engine::Scenes& scenes = engine::scenes();
    scenes.onLoaded.connect(*this, [](engine::LoadMode mode, std::string name, std::string path) {
        logInfo("GM.OnSceneLoaded: {0} - {1} {2}", mode, name, path);
    });
    scenes.onUnloaded.connect(*this, [](std::string name, std::string path) {
        logInfo("GM.OnSceneUnloaded: {0} {1}", name, path);
    });
    scenes.onActiveChanged.connect(*this, [](std::string from, std::string to) {
        // An empty `from` means there is no earlier scene to name; the log then shows
        // "[Replaced]".
        logInfo("GM.ChangedActiveScene: {0} -> {1}", from.empty() ? "[Replaced]" : from, to);
        constexpr float fade = 0.15f;  // seconds: screens don't cut hard from one landscape to another
        engine::graphics().fadeAway(fade);
    });
}

// The order matters: "App Open" is logged and links are listened to only once `start` has
// finished, and the late services wait for the synthesizer as well.
engine::Routine GameManagerScript::startServices() {
    co_await services.start();
    KelvaroAnalytics::KAmplitude::logEvent("App Open");
    links.listen();
    co_await WaitForMidiInit();
    co_await services.startLate();
}

/// The synthesizer is loaded by whoever first plays something; until then there is nothing to wait for.
engine::Routine GameManagerScript::WaitForMidiInit() {
    constexpr double longest = 10;  // seconds
    const double start = engine::Time::realNow;
    // Only a synthesizer that is loading and not yet initialized holds things up. One that nobody
    // has asked for passes at once, and so does one whose loading ended without success.
    const auto isReady = [] { return engine::midi().out.isInitialized() || !engine::midi().out.isLoading(); };
    co_await engine::until(isReady, longest);
    // The wait may also have ended because time ran out, so the condition is asked again. A
    // timeout is only logged; `startServices` still goes on to the late services.
    if (!isReady())
        logError("GM.WaitForMidiInit: Midi not initalized after {0} seconds (max {1})",
                 engine::Time::realNow - start, longest);
}

void GameManagerScript::onAppQuit() { KelvaroAnalytics::KAmplitude::logEvent("App Close"); }

void GameManagerScript::onDestroy() { logInfo("GM.OnDestroy"); }

// What is found stays in `topGO`, because `resumeMainScrene` doesn't search and can only show what
// was remembered here. The tag is tried only in the Fablink app, the name wherever that gave
// nothing. The flag is set even if no object was found.
void GameManagerScript::pauseMainScene() {
    if (!topGO && KelvaroManager::InAppFablink) topGO = engine::world().findByTag("TopGO");
    if (!topGO) topGO = engine::world().findByName("TopGO");
    if (topGO) topGO->hide();
    mainScenePaused = true;
}

void GameManagerScript::resumeMainScrene() {
    if (topGO) topGO->show();
    mainScenePaused = false;
}

// The fact is kept in two records, the `lpdata` and the user's account. Each is checked by itself
// and saved only while its own flag is false, so one that lags behind is still brought up to date.
void GameManagerScript::MarkOpeningScreenShown(bool) {
    if (!userManagerScript) {
        logWarning("GM.MarkOpeningScreenShown: userManagerScript not set");
        return;
    }
    UserManagerScript& user = *userManagerScript;
    if (!user.lpdata.isOpeningScreenShown) {
        user.lpdata.isOpeningScreenShown = true;
        user.SaveLPData();
    }
    if (!user.udata().openingScreenShown)
        user.SaveUserData([](UData& account) { account.SetOpeningScreenShown(true); }, {"openingScreenShown"},
                          false);
}

int GameManagerScript::GetPlayerDifficulty() {
    return userManagerScript ? userManagerScript->pdata().difficulty : 0;
}

std::string GameManagerScript::getLocaleSetting() {
    return userManagerScript ? userManagerScript->GetLocalization() : "Automatic";
}

void GameManagerScript::setLocaleSetting(const std::string& newLocaleSetting) {
    if (!userManagerScript) {
        logInfo("GM.setLocaleSetting: UserManagerScript not found");
        return;
    }
    // Generic, because the same change is applied to a player's record or to a user's, whichever
    // is chosen below.
    auto change = [&](auto& record) { record.SetLocaleSetting(newLocaleSetting); };
    // The player's record is used if there is a current player, or if the language choice was
    // opened for one; otherwise the setting goes to the user's account.
    if (userManagerScript->HasCurrentPlayerId() ||
        LanguageChoice::_setFor == LanguageChoice::SetForType::Player) {
        logInfo("GM.setLocalSettings - saving Player localeSetting");
        userManagerScript->SavePlayerData(change, {"localeSetting"}, false);
    } else {
        logInfo("GM.setLocalSettings - saving User localeSetting");
        userManagerScript->SaveUserData(change, {"localeSetting"}, false);
    }
    logInfo("GM.setLocaleSetting: New Locale Setting saved: {0}", newLocaleSetting);
}

}  // namespace Kelvaro
