/*
 * Runs a picture from its start to its saved result. onStart chooses the kind of level and begins
 * it, or opens the word book for browsing. Right answers and faults go to gameStatusUI, and the
 * result is kept once the scored rounds are done. allChallengesFinished ends the scoring while
 * play may go on, and isOver_ marks that the score board has had its turn.
 */
#include "challenges/picture/JScene.h"

#include "app/GameManagerScript.h"
#include "app/outside/KelvaroAnalytics.h"
#include "app/road/SceneHelper.h"
#include "engine/animation/Tween.h"
#include "engine/files/Files.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Graphics.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/PlaceUnder.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;

REGISTER(JScene);

JScene& JLevel::scene() const { return *object().getAbove<JScene>(); }

// Any value but questions and wordBook is played as steps.
JLevel& JScene::level() const {
    if (levelType == LevelKind::questions) return *questions;
    if (levelType == LevelKind::wordBook) return *wordbook;
    return *steps;
}

// The start

void JScene::onStart() {
    JUserManager& manager = *JUserManager::Instance;
    const auto& user = UserManagerScript::instance;
    manager.setMusic(!user || !user->pdata().muteBackgroundSound);
    instructions->checkSettings();
    instructions->changeInstructionHighlight(JInstructions::Phase::None);
    // Taken and cleared in one go, so that the next picture isn't browsed as well.
    isBrowsed_ = std::exchange(manager.wordBook, false);
    chooseLevelType();
    wordbook->activateScenePicture(levelType != LevelKind::instructions);
    if (isBrowsed_) {
        browse();
    } else {
        level().begin();
        gameStatusUI->expectRounds(level().scoredRounds());
    }
    KelvaroAnalytics::KFirebase::logEvent("StartedChallenge",
                                          {{"LevelType", levelType}, {"LevelNr", number}});
}

void JScene::chooseLevelType() {
    using enum SharedUtil::LevelTypeEnum;
    // A reference, so the type of a course level remains the manager's choice afterwards. Any
    // other type leaves the choice as it was, and browsing doesn't write to it.
    int& active = JUserManager::Instance->levelTypeActive;
    if (const auto& game = GameManagerScript::instance; game && game->kelvaroLevel && !isBrowsed_) {
        const auto type = game->kelvaroLevel->levelType;
        if (type == wendrel_Instructions) active = LevelKind::instructions;
        if (type == wendrel_Questions) active = LevelKind::questions;
        if (type == wendrel_Wordbook) active = LevelKind::wordBook;
    }
    levelType = isBrowsed_ ? int(LevelKind::wordBook) : active;
}

// Scoring is stopped first, so that nothing done while browsing counts as a round or a fault.
void JScene::browse() {
    stopScoring();
    for (const auto& hidden : objectsToHideDuringWordbook) hidden->hide();
    jWordBookButton->object().show();
    jWordBookButton->openCloseWordBook();
}

// Dragging

void JScene::userStartedDragging(JDragObject& dragged) {
    objectIsBeingDragged = true;
    shelfScript->animateShelfOffScreen();
    instructions->chalkBoardScript->animateChalkBoardOffScreen();
    steps->colorControls->stepAside(true);
    recycle->show();
    if (levelType == LevelKind::wordBook) dragged.playAudioClip();
}

void JScene::userStoppedDragging() {
    objectIsBeingDragged = false;
    recycle->hide();
    // Brings back what was moved aside for the drag, as far as the level needs it now.
    level().setupShelf();
}

// Answers

void JScene::playCorrectSound() {
    gameStatusUI->playSound(gameStatusUI->correctSound);
    // After the scored rounds a right answer still sounds, but closes no round.
    if (!allChallengesFinished) closeRound();
    helpImage->hide();
}

/// The level counts from its last right answer on: what follows may take a child minutes, or not be waited
/// for.
void JScene::closeRound() {
    gameStatusUI->StartingNewChallenge();
    // With 5 scored rounds the result is kept once totalChallenges reaches 5, even if more
    // challenges follow.
    if (gameStatusUI->totalChallenges >= level().scoredRounds()) keepResult();
}

void JScene::addFault(bool startingNextChallenge) {
    if (allChallengesFinished || jWordBookButton->wordBookOpen) return;
    ++faults;
    gameStatusUI->FaultMade(/*startNewChallenge=*/false);
    if (startingNextChallenge) closeRound();
    const bool isHeard = JUserManager::Instance->listenToInstructions;
    // Nothing is said when the next challenge starts, or over a clip that is still playing.
    if (isHeard && !startingNextChallenge && narrator->isSilent()) narrator->say(tryAgain);
}

// Has to come before userStoppedDragging, which hides recycle: a thing dropped there would then
// count as a fault.
void JScene::addFault(Vec2 placement) {
    if (!checkIfRecycle(placement)) addFault(/*startingNextChallenge=*/false);
}

bool JScene::checkIfRecycle(Vec2 placement) const {
    return recycle->isActive() && nearnessOf(*recyclePlacement, Vec3(placement, 0)).beside == 0;
}

void JScene::helpButtonPressed() {
    // A press that showed nothing isn't counted as a hint.
    if (!acceptsInput() || !level().help()) return;
    ++reReads;
    gameStatusUI->HintGiven();
}

// Showing

void JScene::reveal(SceneObject& result) {
    result.show();
    tween(result).punchScale({0.12f, 0.12f, 0}, 0.45f);
    sparkles->transform().setPosition(result.transform.position());
    sparkles->play();
}

void JScene::celebrate() { mascot->play("cheer"); }

void JScene::showHelpAt(const SceneObject& target) {
    helpImage->transform.setPosition(target.transform.position());
    helpImage->show();
}

SceneObject& JScene::mark(const Template& marker, const SceneObject& thing) {
    SceneObject& made = marker.make(stars.get());
    // Added to the position the marker was made with, so that it keeps its own offset from the
    // thing.
    made.get<Box>()->position += Vec2(stars->transform.toLocal(thing.transform.position()));
    return made;
}

void JScene::clearMarks() { stars->clear(); }

// Telling

void JScene::showRecordingMenu() {
    if (!JUserManager::Instance->narrative) return recordingFinished();  // switched off meanwhile
    instructions->changeInstructionHighlight(JInstructions::Phase::Tell);
    microphone->showRecordingButton();
}

void JScene::recordingFinished() {
    instructions->endInstruction();
    run(goOnAfterTelling());
}

/// The next task cuts nothing off, such as why there was no telling.
Routine JScene::goOnAfterTelling() {
    // The pause is 2.5 seconds at least, and longer if the narrator is still speaking.
    co_await seconds(2.5);
    co_await until([this] { return narrator->isSilent(); });
    steps->startNewChallenge();
}

// The end

void JScene::stopScoring() {
    // From here on addFault does nothing and playCorrectSound closes no round.
    allChallengesFinished = true;
    gameStatusUI->stopTimer();
    gameStatusUI->HideHintButton();
    for (const auto& hidden : objectsToHideWhenUnscored) hidden->hide();
}

void JScene::showScoreBoard() {
    // A second call would save the progress and the picture again.
    if (std::exchange(isOver_, true)) return;
    stopScoring();
    instructions->endInstruction();
    instructions->changeInstructionHighlight(JInstructions::Phase::None);
    narrator->hush();
    // Has no effect if closeRound has kept the result before.
    keepResult();
    savePicture();
    clearMarks();
    applauseSound->play();
    gameStatusUI->saveProgress();
}

void JScene::keepResult() {
    if (gameStatusUI->result()) return;
    gameStatusUI->keepResult();
    const JLevelProgress& result = gameStatusUI->result().value();
    // Picture 1 is noted under index 0, and 61.2 seconds as 62. Faults and hints that come later
    // aren't in it, as the result is noted once.
    JUserManager::Instance->noteResult(levelType, number - 1, {result.star1, result.star2, result.star3},
                                       {std::ceil(gameStatusUI->totalTime), faults, reReads});
}

/// Of a child who doesn't end the last challenge, which is only for fun.
void JScene::keepColoring() {
    // After showScoreBoard the picture has been dealt with already.
    if (levelType == LevelKind::instructions && allChallengesFinished && !isOver_) savePicture();
}

/// From a frame without buttons that nobody gets to see. What was coloured another time stays until the child
/// colours anew.
void JScene::savePicture() {
    const auto folder = JUserManager::Instance->folderToKeep();
    // Stands before the check, so the furniture goes even when nothing is saved.
    furniture->hide();
    if (!folder) return;
    const std::string file = folder->screenshot(number, levelType);
    if (!steps->isColored && files().exists(file)) return;
    // Out of sight for just the one frame drawn here, whose pixels are read below.
    gameStatusUI->object().hide();
    canvases().layOut();  // words were placed in this very frame
    graphics().draw();
    gameStatusUI->object().show();
    const Camera& camera = *graphics().mainCamera();
    const Bounds bounds = stage->worldBounds();
    // Two opposite corners of the stage on screen give the origin and the size of the part to
    // read.
    const Vec2 corner = camera.toScreen(bounds.min());
    const Bitmap picture = graphics().read({corner, camera.toScreen(bounds.max()) - corner});
    // The bitmap is captured by value, as the write may come after this function has returned.
    files().writeLater(file, [picture] {
        const auto png = encodePng(resized(picture, 960, 540));
        return std::string(png.begin(), png.end());
    });
}

void JScene::leave() {
    // Comes before the change of scene, while the picture can still be drawn.
    keepColoring();
    microphone->keepUnlessThere();
    SceneHelper& roads = *gameStatusUI->get<SceneHelper>();
    if (isBrowsed_)
        roads.ChangeSceneTo("WordBooks");
    else
        roads.goBackToCorrectMap();
}

}  // namespace Kelvaro
