/*
 * Plays a melody over and over until the child picks one of two notations. The first choice
 * colours its frame, turns on the ball in the right panel and plays the melody once more; when
 * that ends the musician cheers, whichever was picked, and the page turns two seconds later. One
 * player serves both playings, so its repeat setting and its end signal are reset in between.
 */
#include "accounts/onboarding/OnboardingQuorvanManager.h"
#include "accounts/onboarding/OnboardingScreen.h"
#include "courses/musicians/CharacterScript.h"
#include "engine/ui/Graphic.h"
#include "playalong/NotationController.h"

namespace Kelvaro {

/// A melody plays, and the child picks the notes that show it. Right or wrong, it is played once more with
/// the ball on the right ones.
class NotationGuessScreen : public OnboardingScreen {
public:
    engine::Ref<CharacterScript> characterScript;
    MidiSeqKaraokeScript::Asset melody;
    engine::Ref<Notation::NotationController> notationController;  // of the right panel
    engine::Ref<engine::Graphic> correctPanel, incorrectPanel;     // their frames
    engine::Color correctColor, incorrectColor;

    void NoationGuessedCorrectly() { answer(*correctPanel, correctColor); }
    void NoationGuessedInCorrectly() { answer(*incorrectPanel, incorrectColor); }

    /// The notation is built in its first frame, and finds the melody loaded.
    void onStart() override {
        player().Initialize(melody);
        notationController->midiSeqKaraokeScript = &player();
    }
    void slideIn() override {
        if (!notationGuessed) run(startNotationGuess());
    }
    bool leave() override {
        // Leaving without a choice gets the wrong-answer reaction and sets the flag, so a later
        // tap or slide-in starts nothing.
        if (!std::exchange(notationGuessed, true)) characterScript->childRigController->WrongAnswer();
        // Drops a start or a celebration that is still waiting, which would otherwise play the
        // melody or turn a page after the child has left.
        stopRoutines();
        stopMelody();
        return true;
    }
    void onDisable() override { stopMelody(); }

    FIELDS(characterScript, melody, notationController, correctPanel, incorrectPanel, correctColor,
           incorrectColor)
    OPERATIONS(slideIn, NoationGuessedCorrectly, NoationGuessedInCorrectly)

private:
    MidiSeqKaraokeScript& player() const { return *characterScript->midiSeqKaraokeScript(); }

    engine::Routine startNotationGuess() {
        co_await engine::seconds(2);
        player().repeatTrackOnFinish = true;
        player().Play(false);
    }

    void answer(engine::Graphic& frame, engine::Color color) {
        if (std::exchange(notationGuessed, true)) return;
        frame.color = color;
        notationController->useNotationBall = notationController->useNotationBallRealPosX = true;
        notationController->state = Notation::NotationController::State::PLAYING;
        stopRoutines();
        // Has to come before the connection below, because it also disconnects this screen from
        // OnFinished; the other way round, the celebration would never run. It turns off repeating
        // too, so that this playing can come to an end.
        stopMelody();
        player().OnFinished.connect(*this, [this] { run(celebration()); });
        player().Play(false);
    }

    void stopMelody() {
        player().repeatTrackOnFinish = false;
        // Disconnected before Stop, so that a stop can't be taken for the end of the melody and
        // start the celebration.
        player().OnFinished.disconnect(*this);
        player().Stop();
    }

    engine::Routine celebration() {
        characterScript->childRigController->PlayVictory();
        co_await engine::seconds(2);
        manager().showNextScreen();
    }

    bool notationGuessed = false;
};
REGISTER(NotationGuessScreen);

}  // namespace Kelvaro
