#include "app/GameManagerScript.h"

#include "app/localization/LanguageChoice.h"
#include "app/outside/KelvaroAnalytics.h"
#include "app/screen/DeviceOrientationManager.h"
#include "app/startup/KelvaroManager.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/midi/Midi.h"
#include "engine/scene/World.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using engine::logError;
using engine::logInfo;
using engine::logWarning;
using Util::DeviceOrientationManager;
using enum SharedUtil::LevelTypeEnum;

REGISTER(GameManagerScript);

const std::vector<SharedUtil::LevelTypeEnum> GameManagerScript::listOfInstrumentSkillGameTypes{
    typeInstrument, typeInstrumentFind, typeInstrumentQuick, typeInstrumentQuickFind, typeMatchTwo};
const std::vector<SharedUtil::LevelTypeEnum> GameManagerScript::listOfRhythmSkillGameTypes{
    typeRhythm, typeRhythmFind, typeMatchTwoRhythm, typeRhythmTap};
const std::vector<SharedUtil::LevelTypeEnum> GameManagerScript::listOfMelodySkillGameTypes{
    typeMatchTwoMelody, typeMelody, typeMelodyFind};
const std::vector<SharedUtil::LevelTypeEnum> GameManagerScript::listOfPianoSkillGameTypes{
    typePiano, typePianoLS, typeKaraokeLS};

bool GameManagerScript::TryGetInstance(engine::Ref<GameManagerScript>& gameManager) {
    gameManager = instance;
    return bool(gameManager);
}

GameManagerScript* GameManagerScript::FindGameManagerScript() {
    engine::SceneObject* object = engine::world().findByTag("GameManager");
    return object ? object->get<GameManagerScript>() : nullptr;
}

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
    checkFirebase();
    if (useAutoRote) {
        engine::device().allowRotations(false, false, true, true);
        DeviceOrientationManager::ForceOrientation(ScreenOrientation::AutoRotation, true);
    }
    startSceneName = KelvaroManager::InAppTovikKaraoke ? "KVX_GameSelection" : "StartSelectionScreen_Current";
    goToSpecificLevel = startSceneName;
    engine::device().letScreenSleep(false);
    initAmplitude();
}

void GameManagerScript::checkFirebase() {
    engine::cloud().checkDependencies().then([self = engine::Ref(this)](auto check) {
        if (!self) return;
        self->dependencyStatus = check.result();
        const bool isAvailable = self->dependencyStatus == engine::Cloud::DependencyStatus::Available;
        KelvaroManager::EnableFirebaseMessagingModule = isAvailable;
        if (isAvailable) {
            logInfo("GM.AwakeFirebase - firebaseReady = True");
        } else {
            logError("GM.AwakeFirebase - Could not resolve all Firebase dependencies: {0}",
                     self->dependencyStatus);
            KelvaroManager::EnableFirebaseAnalyticsModule = false;
            logInfo("GM.AwakeFirebase - Analytics and Messaging disabled, firebaseReady = True");
        }
        self->firebaseReady = true;
    });
}

void GameManagerScript::onStart() {
    logSceneChanges();
    run(startServices());
}

void GameManagerScript::logSceneChanges() {
    engine::Scenes& scenes = engine::scenes();
    scenes.onLoaded.connect(*this, [](engine::LoadMode mode, std::string name, std::string path) {
        logInfo("GM.OnSceneLoaded: {0} - {1} {2}", mode, name, path);
    });
    scenes.onUnloaded.connect(*this, [](std::string name, std::string path) {
        logInfo("GM.OnSceneUnloaded: {0} {1}", name, path);
    });
    scenes.onActiveChanged.connect(*this, [](std::string from, std::string to) {
        logInfo("GM.ChangedActiveScene: {0} -> {1}", from.empty() ? "[Replaced]" : from, to);
    });
}

engine::Routine GameManagerScript::startServices() {
    co_await WaitForFirebaseReady();
    StartFirebase();
    StartAppsFlyer();
    KelvaroAnalytics::KAmplitude::logEvent("App Open");
    engine::links().listen(*this,
                           [this](const engine::DeepLink& link) { CallbackWithBranchUniversalObject(link); });
    co_await WaitForMidiInit();
    if (firebaseInitialized) co_return;
    // The app has gone on without the outside services; they are used once they answer.
    co_await engine::until([this] { return firebaseReady; });
    StartFirebase();
}

engine::Routine GameManagerScript::WaitForFirebaseReady() {
    constexpr double longest = 5;  // seconds
    const double start = engine::Time::realNow;
    co_await engine::until([this] { return firebaseReady; }, longest);
    if (!firebaseReady)
        logError("GM.WaitForFirebaseReady {0} seconds (max {1})", engine::Time::realNow - start, longest);
}

/// The synthesizer is loaded by whoever first plays something; until then there is nothing to wait for.
engine::Routine GameManagerScript::WaitForMidiInit() {
    constexpr double longest = 10;  // seconds
    const double start = engine::Time::realNow;
    const auto isReady = [] { return engine::midi().out.isInitialized() || !engine::midi().out.isLoading(); };
    co_await engine::until(isReady, longest);
    if (!isReady())
        logError("GM.WaitForMidiInit: Midi not initalized after {0} seconds (max {1})",
                 engine::Time::realNow - start, longest);
}

void GameManagerScript::StartFirebase() {
    if (firebaseReady) {
        KelvaroAnalytics::KFirebase::SetAnalyticsCollectionEnabled(true);
        startFirebaseMessagingNotificationTracking();
        firebaseInitialized = true;
        if (userManagerScript) userManagerScript->setupUserManagerFirebase();
    } else {
        logInfo("GM.StartFirebase - Firebase not ready");
    }
    if (userManagerScript) userManagerScript->setupUserManagerNonFirebase();
}

void GameManagerScript::onAppQuit() { KelvaroAnalytics::KAmplitude::logEvent("App Close"); }

void GameManagerScript::onDestroy() { logInfo("GM.OnDestroy"); }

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
    auto change = [&](auto& record) { record.SetLocaleSetting(newLocaleSetting); };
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
