/*
 * Keeps the current instruction as a clip and a text, and gives it by voice, on the board or both.
 * take stores it, read presents it as the settings and the Voice say, and readAgain presents what
 * was stored. read also sets the phase, which lights an indicator and decides whether the help
 * button works, and starts the routine that ends the listening and later hides the board.
 */
#include "challenges/picture/JInstructions.h"

#include "app/road/Ask.h"
#include "challenges/picture/JScene.h"
#include "engine/animation/Tweens.h"
#include "engine/core/Log.h"
#include "engine/input/Touches.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;

REGISTER(JInstructions);

// The resting place of this one indicator serves for all three in RevealInstruction.
void JInstructions::onCreate() { indicatorsRestX_ = instructionListen->get<Box>()->position.x; }

// Reading

void JInstructions::readInstructions(Narrator::Clip audioClip, const std::string& instructionText,
                                     bool isSpoken) {
    const JScene& picture = *get<JScene>();
    for (const SceneObject* part : {&picture.stage->object(), picture.furniture.get()})
        touches().letGo(*part);
    take(std::move(audioClip), instructionText);
    read(isSpoken ? Voice::AsSet : Voice::Silent);
}

void JInstructions::say(Narrator::Clip clip) {
    take(std::move(clip), "");
    narrator->hush();
    narrator->say(clip_);
}

void JInstructions::take(Narrator::Clip clip, const std::string& text) {
    clip_ = std::move(clip);
    text_ = text;
    instructionsInitialized = chalkBoardScript->listenButton->canReread = clip_ || !text_.empty();
}

void JInstructions::readAgain(Voice voice) {
    if (!instructionsInitialized || isSuspended) return;
    // While the child tells, only the clip is repeated: read would change the phase to Listen or
    // Do.
    phase_ == Phase::Tell ? narrator->say(clip_) : read(voice);
}

// A clip that is playing goes on, and the phase stays as it is.
void JInstructions::endInstruction() {
    instructionsInitialized = chalkBoardScript->listenButton->canReread = false;
    stop(hideChalkboardRoutine);
    hideChalkBoard();
}

void JInstructions::read(Voice voice) {
    constexpr float staysWithoutVoice = 5;  // seconds
    const JUserManager& settings = *JUserManager::Instance;
    const bool isSpoken = voice != Voice::Silent;
    const bool isRead = settings.readInstructions && !text_.empty();
    // With nothing on the board the voice speaks even if listening is switched off, or the child
    // would get no task.
    const bool isListening = settings.listenToInstructions || !isRead || voice == Voice::AskedFor;
    // A countdown left from the last instruction would hide the new board too early.
    stop(hideChalkboardRoutine);
    if (isSpoken) narrator->hush();
    if (isSpoken && isListening) narrator->say(clip_);
    chalkBoardScript->updateInstructionText(text_);
    chalkBoardScript->switchOn(isRead);
    if (isRead) showChalkBoard();

    // With listening on, a spoken clip of 4 seconds and a delay of 2, the phase turns to Do after
    // 4 seconds and the board goes after 6. With only reading on it goes after 9. A text without a
    // clip starts no countdown, so its board stays.
    const bool isFollowed = isRead && clip_;
    changeInstructionHighlight(isFollowed && isSpoken ? Phase::Listen : Phase::Do);
    if (!isFollowed) return;
    hideChalkboardRoutine =
        run(followReading(float(clip_->length()), isListening ? hideChalkAfterReadDelay : staysWithoutVoice));
}

Routine JInstructions::followReading(float clipLength, float boardStays) {
    co_await seconds(clipLength);
    // The phase may have become Tell or None meanwhile, which must stand.
    if (phase_ == Phase::Listen) changeInstructionHighlight(Phase::Do);
    co_await seconds(boardStays);
    if (!isSuspended) hideChalkBoard();
}

void JInstructions::showChalkBoard() {
    chalkBoardScript->animateChalkBoardOnScreen();
    shelfScript->animateStarsOnScreen();
}

void JInstructions::hideChalkBoard() {
    chalkBoardScript->animateChalkBoardOffScreen();
    shelfScript->animateStarsOffScreen();
}

// Phases

void JInstructions::changeInstructionHighlight(Phase phase) {
    constexpr float dimmed = 110 / 255.f;
    phase_ = phase;
    const std::array indicators{instructionListen, instructionDo, instructionNarritive};
    // None is 99 and matches no index, so all three are dimmed. The check below keeps it from
    // being used as an index.
    for (int i = 0; i < std::ssize(indicators); ++i) indicators[i]->alpha = i == int(phase) ? 1 : dimmed;
    helpButton->interactable = phase == Phase::Do;
    if (phase != Phase::None) RevealInstruction(*indicators[int(phase)]->get<Box>());
}

void JInstructions::RevealInstruction(const Box& indicator) {
    const float y = indicator.position.y;
    tweens().stop(indicator.object());
    tween(indicator)
        .moveToAnchored({helpButton->get<Box>()->position.x, y}, 0.3f)
        .wait(3)
        .moveToAnchored({indicatorsRestX_, y}, 1.4f);
}

// Settings

void JInstructions::checkSettings() {
    const auto& user = UserManagerScript::instance;
    const int difficulty = user ? user->pdata().pictureInstructions : 0;
    logInfo("Difficulty: {0}", difficulty);
    const std::array indicators{readAndListenIndicator, listenOnlyIndicator, readOnlyIndicator};
    for (int i = 0; i < std::ssize(indicators); ++i) indicators[i]->setActive(i == difficulty);
    // A value outside 0 to 2 shows no indicator and leaves both flags as they were.
    if (difficulty < 0 || difficulty >= std::ssize(indicators)) return;
    JUserManager::Instance->listenToInstructions = difficulty != 2;
    JUserManager::Instance->readInstructions = difficulty != 1;
}

void JInstructions::setDifficulty(int newDifficulty) {
    if (const auto& user = UserManagerScript::instance)
        user->SavePlayerData([=](PData& player) { player.SetPictureInstructions(newDifficulty); },
                             {"pictureInstructions"}, /*refresh=*/false);
    // Reads the value back from the player. Without a player nothing was saved, and 0 applies.
    checkSettings();
}

void JInstructions::askToOnlyRead() {
    // The answer may come after this object is gone, hence the Ref and its check.
    askParent([self = Ref(this)] {
        if (self) self->setDifficulty(2);
    });
}

}  // namespace Kelvaro
