/*
 * Takes a music game from the start of its scene to its end. onCreate brings in the background;
 * onStart finds the level, the score board and the instrument pictures, then has one manager
 * chosen by the level's type, set up and started. endGame silences the musicians, shows the end
 * screen and parts into victory or defeat. Rounds, musicians and the end all go through
 * skillGameManager, so it must be chosen first.
 */
#include "skillgames/round/SkillGameManagerScript.h"

#include "app/road/SceneManager.h"
#include "courses/content/LevelKinds.h"
#include "courses/map/LevelLocationScript.h"
#include "courses/musicians/SkillGameHelper.h"
#include "engine/core/Log.h"
#include "engine/scene/World.h"
#include "skillgames/round/SkillGameManagerBase.h"
#include "skillgames/round/SkillGameNotationHelper.h"
#include "skillgames/score/EndSkillGameScript.h"

using namespace engine;

namespace Kelvaro {

using enum SharedUtil::LevelTypeEnum;

REGISTER(SkillGameManagerScript);

// The percussion list needs a game manager, a level and that level's percAlternative; if one of
// them is lacking, the ordinary list is the answer.
SceneObject* SkillGameManagerScript::instrumentSlider() const {
    if (!gameManagerScript || !gameManagerScript->kelvaroLevel ||
        !gameManagerScript->kelvaroLevel->percAlternative)
        return instrumentSlider2.get();
    logInfo("Using percussive instrument slider");
    return percussionInstrumentSlider2.get();
}

// The musicians belong to the chosen manager, so call this only once skillGameManager is set.
CharacterScripts& SkillGameManagerScript::characterScripts() const {
    return *Ref(skillGameManager->GetCharacterScripts());
}

// The start

bool SkillGameManagerScript::findGameManager() {
    instance = this;
    gameManagerScript = GameManagerScript::FindGameManagerScript();
    if (!gameManagerScript) logInfo("SkillGameManagerScript: GameManager missing");
    return bool(gameManagerScript);
}

void SkillGameManagerScript::onCreate() {
    if (findGameManager()) loadBackground();
}

void SkillGameManagerScript::loadBackground() {
    const auto& level = gameManagerScript->kelvaroLevel;
    const auto& course = gameManagerScript->kelvaroCourse;
    // A level decides alone: if its sceneBackground is empty, nothing is loaded and the course's
    // scene is not tried. The course counts only where there is no level.
    const std::string scene = level ? level->sceneBackground : course ? course->skillGameBackgroundScene : "";
    if (!scene.empty())
        gameManagerScript->loadAdditiveScene(
            scene, !level || LevelLocationScript::IsScrollLevelType(level->levelType));
}

void SkillGameManagerScript::onStart() {
    SetupDefaultSkillGames();
    if (!findGameManager()) return;
    if (!gameManagerScript->kelvaroLevel &&
        gameManagerScript->sceneOfSelectedLevel() != SceneManagement::SceneManager::GetActiveScene())
        return logWarning("SkillGameManagerScript: no level is chosen, so there is nothing to play");
    // Type, score board and pictures come before setupSkillGame, which picks the manager by the
    // type and writes to the score board.
    levelType = gameManagerScript->selectedSkillGametype;
    if (SceneObject* score = world().findByTag("Score")) scoreGOScript = score->get<scoreScript>();
    if (const SceneObject* list = instrumentSlider()) {
        instrumentsArraySprites.resize(list->childCount());
        SkillGameHelper::PopulateInstrumentsArraySprites(instrumentsArraySprites, *list);
    }
    setupSkillGame();
    if (!skillGameManager) return;
    skillGameManager->fixPlayerOptionButtons();
    startSkillGame();
    setupSoundDetection();
}

void SkillGameManagerScript::setupSkillGame() {
    currentState = SkillGameState::Setup;
    SetupSkillGameManagerFromLevelType();
    if (!skillGameManager) return logInfo("SkillGameManagerScript: No SkillGameManager set");
    // The manager may change the tries and star goals while it is set up, so the score board takes
    // them only afterwards; earlier it would get the values from before.
    skillGameManager->setupSkillGame();
    if (turnCounter) scoreGOScript->turnCounter = turnCounter;
    scoreGOScript->setupScoreAndTurnCounter(skillGameTries, oneStarGoal, twoStarGoal, threeStarGoal);
    SkillGameNotationHelper::levelType = levelType;
}

void SkillGameManagerScript::SetupSkillGameManagerFromLevelType() {
    // An unknown class name gives null, and so do both casts; setupSkillGame and onStart then
    // stop. A manager that is no IPianoSkillGame leaves only the second reference empty.
    Component* chosen = LoadSkillGameType(kindOf(levelType).game);
    skillGameManager = dynamic_cast<ISkillGameManager*>(chosen);
    skillGameManagerPiano = dynamic_cast<IPianoSkillGame*>(chosen);
}

Component* SkillGameManagerScript::LoadSkillGameType(std::string_view className) {
    const ClassInfo* wanted = ClassInfo::find(className);
    if (!wanted) return nullptr;
    const auto managers = object().getAll<SkillGame::SkillGameManagerBase>();
    // Compares class descriptions by address, so a manager of a derived class doesn't pass for the
    // wanted one. Without a match, a new one is added to this object.
    const auto chosen =
        std::ranges::find(managers, wanted, [](auto* manager) { return &manager->classInfo(); });
    if (chosen == managers.end()) return &object().add(*wanted);
    for (auto* other : managers)
        if (other != *chosen) world().destroy(*other);
    return *chosen;
}

void SkillGameManagerScript::startSkillGame() {
    currentState = SkillGameState::Starting;
    skillGameManager->startSkillGame();
}

/// A message, for whatever in the scene listens through the microphone.
void SkillGameManagerScript::setupSoundDetection() {
    for (const auto& scene : world().scenes())
        for (int i = 0; i < scene->childCount(); ++i) scene->child(i)->broadcast("SetupDetection");
}

void SkillGameManagerScript::nextRound() {
    replayingCorrect = false;
    skillGameManager->nextRound();
}

// The end

void SkillGameManagerScript::endGame(bool victory) {
    // exchange sets the flag and returns its old value, so a second call leaves here, before stars
    // are kept or logged again.
    if (std::exchange(gameEnded, true)) return;
    SkillGameHelper::RemoveSkillGameRemoveObjects();
    for (MidiSeqKaraokeScript* player : characterScripts().players()) {
        player->Stop();
        player->midiFileTextAsset = nullptr;
        player->playOnStart = player->repeatBarSelection = false;
        player->cleanUpMidi();
    }
    if (endSkillGameGO) {
        // Set before show(), so that the end screen has the result when it appears.
        endSkillGameGO->get<EndSkillGameScript>()->victory = victory;
        endSkillGameGO->show();
    }
    if (victory) {
        celebrate();
        // Both outcomes log the star count, but only this one passes it to keepStars.
        return updateSkillGameProgress();
    }
    for (auto* rig : characterScripts().rigs()) rig->PlayLose();
    gameManagerScript->logSkillLevel("Finished Skill Level", scoreGOScript->starCount);
}

void SkillGameManagerScript::celebrate() {
    const bool isOnStage = isType(typeInstrument, typeInstrumentFind);
    for (auto* rig : characterScripts().rigs()) {
        rig->PlayVictory();
        if (isOnStage) rig->playExtraAnimationCelebration();
    }
    for (SceneObject* button : Util::GameHelper::findAllPlayerOptionButtons()) {
        button->hide();
        if (isOnStage) button->parent()->hide();
    }
}

void SkillGameManagerScript::updateSkillGameProgress() {
    if (!gameManagerScript) return;
    scoreGOScript->keepStars(scoreGOScript->starCount);
    gameManagerScript->logSkillLevel("Finished Skill Level", scoreGOScript->starCount);
}

void SkillGameManagerScript::EndGameWithFullStars() {
    if (gameEnded || !skillGameManager) return;
    // Six calls, one more than the default threeStarGoal of 5.
    for (int i = 0; i < 6; ++i) skillGameManager->addScore();
    skillGameManager->endGame(true);
}

}  // namespace Kelvaro
