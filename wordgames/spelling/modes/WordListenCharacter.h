#pragma once

#include "engine/animation/Animator.h"
#include "wordgames/spelling/SpellingGameItem.h"

namespace Kelvaro {

class WordListenMode;

/// One of those who say a word in the listening game. The animator of its object moves the mouth.
class WordListenCharacter : public engine::Component {
public:
    engine::Ref<SpellingGameItem> spellingGameItem;  // its word, hidden until the child has answered
    engine::Ref<engine::SceneObject> spotlight, hintSpotlight;
    engine::Ref<engine::SceneObject> listen;          // shown while it speaks
    engine::Ref<engine::SceneObject> correct, wrong;  // marks for the one that was chosen
    engine::Ref<engine::Animator> figure;

    GameplayObject gameplayObject;
    bool hasCorrect = false;  // its word is the one to find

    void setSpellingGameItem(const GameplayObject& newGameplayObject);
    /// Says its word as soon as nobody else speaks, and tells the mode when that is over.
    void playAudio();
    void stopAllInvokes();
    void selectAnswer();
    void showAnswer();
    void showCorrectAnswer(bool correctAnswer);
    void changeSpotLight(bool onOff) { spotlight->setActive(onOff); }

    FIELDS(spellingGameItem, spotlight, hintSpotlight, listen, correct, wrong, figure)
    OPERATIONS(selectAnswer)

private:
    WordListenMode& mode() const;
    engine::Routine speak();
    void audioFinishedPlaying();
    void showSpeaking(bool isSpeaking);
};

}  // namespace Kelvaro
