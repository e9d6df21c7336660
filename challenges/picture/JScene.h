#pragma once

#include "challenges/picture/JInstructions.h"
#include "challenges/profiles/JUserManager.h"
#include "challenges/questions/JQuestions.h"
#include "challenges/recordings/MicrophoneButton.h"
#include "challenges/steps/JSteps.h"
#include "challenges/wordbook/JWordBookButton.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/shapes/ParticleEffect.h"
#include "wordgames/host/HelpingHand.h"
#include "wordgames/status/GameStatusUI.h"

namespace Kelvaro {

/// A picture as a level. It chooses the kind that is played, and has what all kinds share: right answers,
/// faults, help, telling, and the end. Scenes take it from templates/challenges/PictureLevel.json.
class JScene : public engine::Component {
public:
    int number = 1;  // of the picture, from 1: names its recordings and results

    engine::Ref<JInstructions> instructions;
    engine::Ref<JSteps> steps;
    engine::Ref<JQuestions> questions;
    engine::Ref<WordBook> wordbook;
    engine::Ref<JWordBookButton> jWordBookButton;
    engine::Ref<MicrophoneButton> microphone;
    engine::Ref<GameStatusUI> gameStatusUI;
    engine::Ref<JShelf> shelfScript;
    engine::Ref<Narrator> narrator;
    engine::Ref<HelpingHand> hand;
    engine::Ref<engine::Animator> mascot;
    engine::Ref<engine::ParticleEffect> sparkles;
    engine::Ref<engine::AudioSource> applauseSound;
    Narrator::Clip tryAgain;                     // said after a mistake that can be put right
    engine::Ref<engine::Box> stage;              // the part of the picture that every screen shows
    engine::Ref<engine::SceneObject> furniture;  // all that lies over the picture, but for the scorer
    engine::Ref<engine::SceneObject> stars;      // holds the marks and words in the picture
    engine::Ref<engine::SceneObject> helpImage, recycle, recyclePlacement;
    JChallenge::Objects objectsToHideDuringWordbook, objectsToHideWhenUnscored;

    int levelType = LevelKind::instructions;
    int faults = 0, reReads = 0;  // the second counts the help that was given
    bool objectIsBeingDragged = false;
    bool allChallengesFinished = false;  // nothing counts any more

    bool isOver() const { return isOver_; }
    bool acceptsInput() const { return instructions->acceptsInput() && !jWordBookButton->wordBookOpen; }
    JLevel& level() const;

    void userStartedDragging(JDragObject& dragged);
    void userStoppedDragging();

    void playCorrectSound();
    void addFault(bool startingNextChallenge);
    /// None for what is put into the bin.
    void addFault(engine::Vec2 placement);
    void helpButtonPressed();

    /// Lets it pop into the picture.
    void reveal(engine::SceneObject& result);
    void celebrate();
    void showHelpAt(const engine::SceneObject& target);
    /// Puts a copy of the template on that thing of the picture.
    engine::SceneObject& mark(const engine::Template& marker, const engine::SceneObject& thing);
    void clearMarks();

    void showRecordingMenu();
    void recordingFinished();
    void stopScoring();
    void showScoreBoard();
    /// To the map, or to the word books.
    void leave();

    void onStart() override;
    void onAppQuit() override { keepColoring(); }

    FIELDS(number, instructions, steps, questions, wordbook, jWordBookButton, microphone, gameStatusUI,
           shelfScript, narrator, hand, mascot, sparkles, applauseSound, tryAgain, stage, furniture, stars,
           helpImage, recycle, recyclePlacement, objectsToHideDuringWordbook, objectsToHideWhenUnscored)
    OPERATIONS(helpButtonPressed, showScoreBoard, leave)

private:
    void chooseLevelType();
    void browse();
    bool checkIfRecycle(engine::Vec2 placement) const;
    void closeRound();
    void keepResult();
    void keepColoring();
    void savePicture();

    engine::Routine goOnAfterTelling();

    bool isOver_ = false, isBrowsed_ = false;
};

}  // namespace Kelvaro
