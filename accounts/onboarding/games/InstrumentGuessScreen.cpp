/*
 * Hides a musician behind curtains, plays a piece over and over, and judges one tap on an
 * instrument button. Sliding in starts a timed routine that closes the curtains and then plays; an
 * answer stops that routine, reveals the musician, shows their reaction and asks the pager for the
 * next screen. The first answer sets a flag that makes later answers and another slide-in do
 * nothing.
 */
#include "accounts/onboarding/OnboardingQuorvanManager.h"
#include "accounts/onboarding/OnboardingScreen.h"
#include "courses/musicians/CharacterScript.h"
#include "engine/ui/Graphic.h"
#include "skillgames/score/CurtainsScript.h"

namespace Kelvaro {

/// A musician plays the piano behind the curtains, and the child taps what was heard.
class InstrumentGuessScreen : public OnboardingScreen {
public:
    engine::Ref<CurtainsScript> curtainsScript;
    engine::Ref<CharacterScript> instrumentCharacterScript;
    MidiSeqKaraokeScript::Asset piece;
    engine::Ref<engine::SceneObject> helperArrowInstrumentButton;
    engine::Color correctColor, incorrectColor;

    // Each with the name of the button, a child of this screen.
    void instrumentGuessedCorrectly(const std::string& button) { answer(button, true); }
    void instrumentGuessedIncorrectly(const std::string& button) { answer(button, false); }

    void slideIn() override {
        if (!instrumentHasBeenGuessed) run(startPlayingInstrument());
    }
    bool leave() override {
        if (instrumentHasBeenGuessed) return true;
        // Leaving without a guess counts as a wrong one, with no button to colour. The reveal then
        // turns the page itself, 2.5 seconds later, so false is returned here.
        instrumentGuessedIncorrectly({});
        return false;
    }
    void onDisable() override { player().Stop(); }

    FIELDS(curtainsScript, instrumentCharacterScript, piece, helperArrowInstrumentButton, correctColor,
           incorrectColor)
    OPERATIONS(slideIn, instrumentGuessedCorrectly, instrumentGuessedIncorrectly)

private:
    MidiSeqKaraokeScript& player() const { return *instrumentCharacterScript->midiSeqKaraokeScript(); }

    engine::Routine startPlayingInstrument() {
        co_await engine::seconds(1);
        curtainsScript->closeCurtains();
        co_await engine::seconds(1);
        // Reached two seconds after sliding in, one second after the curtains were told to close,
        // so the instrument isn't given away.
        player().Initialize(piece);
        player().repeatTrackOnFinish = true;
        player().Play(true);
        instrumentCharacterScript->changeToInstrument(KelvaroCharacterInstruments::AcousticGrandPiano, true);
    }

    void answer(const std::string& button, bool correct) {
        // Reads the flag and sets it in one step, so only the first answer gets past this line.
        if (std::exchange(instrumentHasBeenGuessed, true)) return;
        if (!button.empty())
            object().child(button)->get<engine::Graphic>()->color = correct ? correctColor : incorrectColor;
        helperArrowInstrumentButton->hide();
        // An answer within the first two seconds would otherwise let the start routine go on, and
        // close the curtains or start the music during the reveal. It has to come before run, or
        // it would stop the reveal as well.
        stopRoutines();
        run(stopPlayingInstrument(correct));
    }

    engine::Routine stopPlayingInstrument(bool correct) {
        // For a child who was quicker than the curtains.
        instrumentCharacterScript->changeToInstrument(KelvaroCharacterInstruments::AcousticGrandPiano, false);
        curtainsScript->openCurtains();
        player().repeatTrackOnFinish = false;
        player().Stop();
        co_await engine::seconds(1);
        auto& rig = *instrumentCharacterScript->childRigController;
        correct ? rig.PlayVictory() : rig.WrongAnswer();
        co_await engine::seconds(1.5);
        manager().showNextScreen();
    }

    bool instrumentHasBeenGuessed = false;
};
REGISTER(InstrumentGuessScreen);

}  // namespace Kelvaro
