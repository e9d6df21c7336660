/*
 * Waits three seconds, turns on the piano and plays the sample, then moves on two seconds after
 * the game reports that all notes were played. It keeps no progress of its own but reads it from
 * the monitor.
 */
#include "accounts/onboarding/OnboardingQuorvanManager.h"
#include "accounts/onboarding/OnboardingScreen.h"
#include "instruments/monitors/KelvaroMidiMonitor.h"

namespace Kelvaro {

/// Starts the game of the `KelvaroMidiMonitor` beside it, and moves on when that is won.
class KeyboardGameScreen : public OnboardingScreen {
public:
    void onCreate() override {
        // Connected once at creation and not in slideIn, so coming back to the screen doesn't add
        // a second celebration.
        game().onAllNotesPlayed.connect(*this, [this] { run(celebrationConfettiThenMoveToNextScreenCR()); });
    }
    void slideIn() override {
        if (!game().userFinishedPlayingAllNotes) run(playSample());
    }
    void onDisable() override { game().midiSeqKaraokeScript->Stop(); }

private:
    KelvaroMidiMonitor& game() const { return *get<KelvaroMidiMonitor>(); }

    engine::Routine playSample() {
        constexpr float timeForTask = 3;  // seconds
        co_await engine::seconds(timeForTask);
        game().pianoScript->setPianoState(PianoScript::PianoState::Enabled);
        // If the sample was already heard to its end, only the piano is switched on.
        if (!game().finishedPlayingSample) game().midiSeqKaraokeScript->Play(false);
    }

    engine::Routine celebrationConfettiThenMoveToNextScreenCR() {
        co_await engine::seconds(2);
        manager().showNextScreen();
    }
};
REGISTER(KeyboardGameScreen);

}  // namespace Kelvaro
