#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/outside/AppLinks.h"
#include "app/outside/OutsideServices.h"
#include "courses/content/KelvaroCourseSO.h"
#include "courses/content/LevelVisit.h"
#include "engine/device/Device.h"
#include "engine/scene/Component.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "shared/IGameManagerScript.h"
#include "shared/ILocaleSettingsGetSet.h"
#include "shared/KelvaroCharacterInstruments.h"

namespace Kelvaro {

class UserManagerScript;

/// Lives as long as the app runs: starts what reaches outside the app, hands the chosen course and level
/// from one scene to the next, and is the one road between scenes.
///
/// Whoever wants another screen calls `loadSpecificLevelThroughLoadingScene`, or `visit` with a level and
/// then `goToSelectedLevel`. That shows the loading scene, which tidies up, waits for the
/// player's data and calls `goToSelectedLevel(true)`; only then does the target load.
class GameManagerScript : public engine::Component,
                          public SharedInterfaces::IGameManagerScript,
                          public SharedInterfaces::ILocaleSettingsGetSet {
public:
    using LevelTypeEnum = SharedUtil::LevelTypeEnum;
    using ScreenOrientation = engine::ScreenOrientation;

    enum class SafeAreaEvents {
        None = 0,
        CourseFinishSafeMessage = 1,
        CourseAbandonSafeMessage = 2,
        ScreenOpenSafeMessage = 5,
    };

    /// Shown first, and between any two scenes.
    static const char* const loadingScene;

    static inline engine::Ref<GameManagerScript> instance;
    engine::Ref<UserManagerScript> userManagerScript;
    std::shared_ptr<engine::Template> confirmationDialog;  // with a `KelvaroNotificationManagerScript`

    // What one scene hands to the next: the visit, which `visit` alone changes, and where to go.

    const engine::Ref<KelvaroCourseSO>& kelvaroCourse = visit_.kelvaroCourse;
    const engine::Ref<KelvaroLevelSO>& kelvaroLevel = visit_.kelvaroLevel;
    const std::string& selectedMapName = visit_.selectedMapName;
    const int& selectedLevelNr = visit_.selectedLevelNr;
    const LevelTypeEnum& selectedSkillGametype = visit_.selectedSkillGametype;
    const std::string &currentFolderPath = visit_.currentFolderPath,
                      &currentFilePath = visit_.currentFilePath;
    const int& currentDifficulty = visit_.currentDifficulty;
    const bool& useUserSettingsDifficulty = visit_.useUserSettingsDifficulty;
    const int& mainInstrumentNrInList = visit_.mainInstrumentNrInList;
    const std::vector<int>& instrumentNrInList = visit_.instrumentNrInList;
    const KelvaroCharacterInstruments& mainInstrument = visit_.mainInstrument;
    const std::vector<KelvaroCharacterInstruments>& usedInstruments = visit_.usedInstruments;
    const int &mainMidiTrackNr = visit_.mainMidiTrackNr,
              &instrumentsFromTrackNr = visit_.instrumentsFromTrackNr;
    const bool& fixedContrabassMidi = visit_.fixedContrabassMidi;
    const std::string& jamSceneName = visit_.jamSceneName;
    std::string startSceneName;
    std::string goToSpecificLevel;  // the next scene by name; empty: the chosen level
    ScreenOrientation screenOrientation = ScreenOrientation::LandscapeLeft;  // for the next scene
    std::shared_ptr<engine::Picture> loadingKey;  // just won; the loading scene shows it
    std::shared_ptr<engine::SceneLoad> op;        // what will be let in next

    // The run.

    OutsideServices services{*this};
    AppLinks links{*this};
    bool kelvaroReviewShown = false;
    bool hasGreeted = false;  // the start screen has told the child what to do
    SafeAreaEvents lastSafeAreaEvent = SafeAreaEvents::None;
    bool useAutoRote = true;  // `DeviceOrientationManager` turns the screen
    engine::Ref<engine::SceneObject> topGO;
    bool mainScenePaused = false;
    bool _debugMode = false;
    static inline bool _openMode = false;  // every level is open
    bool _debugSkillGameSkipAdditiveScene = false;

    static const std::vector<LevelTypeEnum> listOfInstrumentSkillGameTypes;
    static const std::vector<LevelTypeEnum> listOfRhythmSkillGameTypes;
    static const std::vector<LevelTypeEnum> listOfMelodySkillGameTypes;
    static const std::vector<LevelTypeEnum> listOfPianoSkillGameTypes;

    static bool TryGetInstance(engine::Ref<GameManagerScript>& gameManager);
    /// On the object tagged "GameManager".
    static GameManagerScript* FindGameManagerScript();

    // The road between scenes.

    /// What `goToSelectedLevel` opens from now on, and all that its game gets to know.
    void visit(LevelVisit next);
    const LevelVisit& currentVisit() const { return visit_; }
    void goToSelectedLevel(bool previousSceneIsLoadingScene = false);
    void loadSpecificLevelThroughLoadingScene(const std::string& newSpecificLevel,
                                              ScreenOrientation setScreenOrientation, bool force = false);
    void selectLevel(int level) { visit_.selectedLevelNr = level; }
    void loadAdditiveScene(const std::string& sceneName, bool allowSkipForPiano = false);
    /// Loads a scene and lets it in a second later. If it can't be opened, the person is taken back.
    void loadHeldBack(const std::string& sceneName);
    /// Of the chosen level; empty where it has none.
    std::string sceneOfSelectedLevel() const;

    /// Hide and show the main scene while another one lies over it.
    void pauseMainScene();
    void resumeMainScrene();

    /// Notes that the first-run screens were seen.
    void MarkOpeningScreenShown(bool force = false);
    void enableKelvaroDebugMode() { _debugMode = true; }
    void disableKelvaroDebugMode() { _debugMode = false; }
    void logSkillLevel(const std::string& eventName, int starsCollected);

    // Stars and progress.

    /// For a course list that is open: its stars and locks may be out of date.
    engine::Event<> onProgressChanged;
    void refreshUserProgress() { onProgressChanged(); }

    int getTotalStarsForCourse(const KelvaroCourseSO& course) const;
    int getUserStarsForCourse(const KelvaroCourseSO& course) const;
    void reportUserProgressInMap(const KelvaroCourseSO& course) const;
    /// The course has just been set up in the record of the player in use.
    void reportCourseStart(const KelvaroCourseSO& course) const;

    int GetCurrentDifficulty() override { return currentDifficulty; }
    int GetPlayerDifficulty() override;
    bool IsSelectedSkillGametype(int type) override { return type == int(selectedSkillGametype); }
    std::string getLocaleSetting() override;
    void setLocaleSetting(const std::string& newLocaleSetting) override;

    void onCreate() override;
    void onStart() override;
    void onDestroy() override;
    void onAppQuit() override;

    FIELDS(confirmationDialog, useAutoRote)
    OPERATIONS(pauseMainScene, resumeMainScrene)

private:
    void followSceneChanges();
    engine::Routine startServices();
    engine::Routine WaitForMidiInit();

    void checkScreenRotation();
    engine::Routine ProceedToSelectedLevelAfterDelay(float delay);
    engine::Routine goBackIfItFails(std::shared_ptr<engine::SceneLoad> load);
    void goBack(const std::string& failedScene, const std::string& why);
    engine::Routine tellOnceBack(std::shared_ptr<engine::SceneLoad> load, std::string why);

    LevelVisit visit_;
    std::string sceneBefore_;  // where the person comes from
    ScreenOrientation orientationBefore_ = ScreenOrientation::LandscapeLeft;
    ScreenOrientation openedOrientation_ = ScreenOrientation::LandscapeLeft;
};

}  // namespace Kelvaro
