// The ways out of a scene, and what `SceneHelper` reports of them.

#include "app/road/SceneHelper.h"

#include "app/GameManagerScript.h"
#include "app/outside/KelvaroAnalytics.h"
#include "app/road/SceneManager.h"
#include "engine/core/Contains.h"
#include "engine/scene/World.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using KAmplitude = KelvaroAnalytics::KAmplitude;

REGISTER(SceneHelper);

namespace {

bool isInMusicGame() {
    static const std::vector<std::string> scenes{"SkillGameFlexLS", "SkillGamePianoLSPlayAlong",
                                                 "SkillGamePianoLS", "MemorySkillGame"};
    return engine::contains(scenes, SceneManagement::SceneManager::GetActiveScene());
}

void savePlayer() {
    if (auto* user = SceneHelper::userManagerScript()) user->SaveAllPlayerData(false);
}

/// The game manager, while a course is chosen.
GameManagerScript* gameWithCourse() {
    auto* game = SceneHelper::gameManagerScript();
    return game && game->kelvaroCourse ? game : nullptr;
}

}  // namespace

// Gives null while there is no game manager, so callers test what they get.
GameManagerScript* SceneHelper::gameManagerScript() { return GameManagerScript::instance.get(); }

UserManagerScript* SceneHelper::userManagerScript() { return UserManagerScript::instance.get(); }

void SceneHelper::onStart() {
    const auto* user = userManagerScript();
    // Without a user the account can't be told to be a school's, and the object stays.
    if (hideGOForSchools && user && user->IsSchoolAccount()) object().hide();
}

// Leaving the scene

void SceneHelper::ChangeSceneTo(const std::string& nameOfScene) {
    // Tests and sets the flag in one step: the first call finds false and goes on, the next finds
    // true and ends here.
    if (std::exchange(sceneChanged, true)) return;
    savePlayer();
    if (auto* game = gameManagerScript()) {
        // The scene's name has to be set before the call below, which isn't given one.
        game->goToSpecificLevel = nameOfScene;
        game->goToSelectedLevel();
    }
}

void SceneHelper::goBackToCorrectMap() {
    const auto* game = gameManagerScript();
    // `ChangeSceneTo` would turn a second tap down anyway, but only after the game had been
    // reported as abandoned once more.
    if (!game || sceneChanged) return;
    const auto* user = userManagerScript();
    // A game counts as abandoned only if it is one of the music games and the player hasn't just
    // finished it.
    if (user && !user->pdata().justFinishedASkillGame && isInMusicGame()) logSkillLevelAbandon();
    // A game that no map has opened has none to go back to.
    const std::string& map = game->currentVisit().mapScene;
    ChangeSceneTo(engine::scenes().exists(map) ? map : game->startSceneName);
}

void SceneHelper::replayLevel() {
    // Names no scene, unlike `ChangeSceneTo`, and so asks for the level that is already selected.
    savePlayer();
    if (auto* game = gameManagerScript()) game->goToSelectedLevel();
}

void SceneHelper::goToNextCourse() {
    auto* game = gameWithCourse();
    // No game manager, no chosen course and no next course all end here. The call tests for the
    // manager itself, so it may be made without one.
    if (!game || !game->kelvaroCourse->nextCourse) return quitGameAndGoToGameSelection();
    game->goToSpecificLevel = game->kelvaroCourse->nextCourse->scene;
    game->goToSelectedLevel();
}

void SceneHelper::quitGameAndGoToGameSelection() {
    // Goes straight to the game manager: neither the save nor the `sceneChanged` test of
    // `ChangeSceneTo` is part of this way out.
    if (auto* game = gameManagerScript())
        game->loadSpecificLevelThroughLoadingScene(game->startSceneName,
                                                   engine::ScreenOrientation::LandscapeLeft);
}

void SceneHelper::finishedOnboardingWithNoThanks() {
    // Marked before leaving, because the loading scene asks whether the opening screens have been
    // shown.
    if (auto* game = gameManagerScript()) game->MarkOpeningScreenShown();
    quitGameAndGoToGameSelection();
}

void SceneHelper::removeMPManagerIfFound() {
    if (auto* manager = engine::world().findByTag("MPGameManager")) engine::world().destroy(*manager);
}

// Reports

void SceneHelper::logGameAbandon(const std::string& gameName) {
    // The course isn't part of the report; it only has to be chosen.
    if (gameWithCourse()) KAmplitude::logEvent("Game Abandon", {{"Name", gameName}});
}

void SceneHelper::logWorldAbandon() {
    const auto* game = gameWithCourse();
    if (!game) return;
    KAmplitude::logEvent("World Abandon", {{"Name", game->selectedMapName},
                                           {"Last Step", game->selectedLevelNr},
                                           {"Stars Won", game->getUserStarsForCourse(*game->kelvaroCourse)}});
}

void SceneHelper::logCourseAbandon() {
    auto* game = gameWithCourse();
    if (!game) return;
    KAmplitude::logEvent("Course Abandon",
                         {{"Name", game->kelvaroCourse->title},
                          {"Level", game->userManagerScript->pdata().currentCourse},
                          {"Last Step", game->selectedLevelNr},
                          {"Stars Won", game->getUserStarsForCourse(*game->kelvaroCourse)}});
    // Reached only with a chosen course, so without one the last event stays as it was.
    game->lastSafeAreaEvent = GameManagerScript::SafeAreaEvents::CourseAbandonSafeMessage;
}

void SceneHelper::logSkillLevelAbandon() {
    if (auto* game = gameManagerScript()) game->logSkillLevel("Abandoned Skill Level", 0);
}

void SceneHelper::LogCourseStart(const std::string& nameOfCourse) {
    KAmplitude::logEvent("Course Start", {{"Screen Type", "Course"}, {"Screen Name", nameOfCourse}});
}

}  // namespace Kelvaro
