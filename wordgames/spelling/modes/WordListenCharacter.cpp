/*
 * Plays one speaker of the listening game, from saying its word to showing whether it was the
 * right choice. playAudio starts a routine that waits its turn at the shared narrator, lights up
 * the speaker while the word sounds and then reports to the mode found above it. The word's item
 * stays hidden from setSpellingGameItem until showAnswer.
 */
#include "wordgames/spelling/modes/WordListenCharacter.h"

#include "engine/animation/Tween.h"
#include "wordgames/spelling/SpellingGameManager.h"
#include "wordgames/spelling/modes/WordListenMode.h"

namespace Kelvaro {

using namespace engine;

REGISTER(WordListenCharacter);

WordListenMode& WordListenCharacter::mode() const { return *object().getAbove<WordListenMode>(); }

void WordListenCharacter::setSpellingGameItem(const GameplayObject& newGameplayObject) {
    gameplayObject = newGameplayObject;
    spellingGameItem->show(gameplayObject);
    spellingGameItem->object().hide();
    for (auto& sign : {spotlight, hintSpotlight, correct, wrong}) sign->hide();
}

// Speaking

void WordListenCharacter::playAudio() { run(speak()); }

Routine WordListenCharacter::speak() {
    const Ref<Narrator> narrator = mode().manager->host->narrator;
    while (!narrator->isSilent()) co_await nextFrame();
    // Spoken only once the narrator is silent, so the word doesn't cut off what is being said.
    narrator->say(gameplayObject.readName);
    figure->playFromStart("wave");
    showSpeaking(true);
    while (narrator->isSaying(gameplayObject.readName)) co_await nextFrame();
    audioFinishedPlaying();
}

void WordListenCharacter::audioFinishedPlaying() {
    showSpeaking(false);
    mode().wordFinishedReadingForCharacter();
}

void WordListenCharacter::stopAllInvokes() {
    // A routine that is stopped never reaches audioFinishedPlaying, so the mode isn't told and the
    // signs of speaking must be put out here.
    stopRoutines();
    showSpeaking(false);
}

void WordListenCharacter::showSpeaking(bool isSpeaking) {
    changeSpotLight(isSpeaking);
    listen->setActive(isSpeaking);
    get<Animator>()->play(isSpeaking ? "speaking" : "quiet");
}

// The answer

void WordListenCharacter::selectAnswer() {
    if (mode().manager->isRoundOpen() && mode().isAnswered())
        showCorrectAnswer(mode().checkWordListenAnswer(*this));
}

void WordListenCharacter::showAnswer() {
    spellingGameItem->object().show();
    spellingGameItem->popIn(0);
    hintSpotlight->hide();
    // The light falls on the speaker with the word to find, whichever was chosen; the mark for the
    // choice comes from showCorrectAnswer.
    changeSpotLight(hasCorrect);
}

void WordListenCharacter::showCorrectAnswer(bool correctAnswer) {
    SceneObject& mark = correctAnswer ? *correct : *wrong;
    mark.show();
    tween(mark).punchScale({0.4f, 0.4f, 0}, 0.4f);
    figure->playFromStart(correctAnswer ? "cheer" : "sad");
}

}  // namespace Kelvaro
