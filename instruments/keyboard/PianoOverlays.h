#pragma once

#include <vector>

#include "engine/core/Describe.h"
#include "engine/scene/SceneObject.h"

namespace Kelvaro {

/// What a game shows over the keys or in their place: a drum or a clapper, an ear while the child is
/// to listen, and the count-in. Whatever a keyboard lacks of it is passed over.
struct PianoOverlays {
    using Part = engine::Ref<engine::SceneObject>;

    std::vector<Part> pianoObjectsToHide;  // for a rhythm instrument
    Part rhythmDrum, rhythmClapper;        // buttons
    Part buttonImageEars, pianoEarListen;  // over those, and over the keys
    Part countDown;
    std::vector<Part> countDownGOs;  // one picture a count
    Part closePianoButton;
    bool rhythmDrumActive = false;  // a drum or a clapper stands for the keys

    void showRhythmDrum() { replaceKeys(rhythmDrum); }
    void showRhythmClapper() { replaceKeys(rhythmClapper); }
    void disableRhythmDrumWhileListening() { setListening(rhythmDrum, true); }
    void enableRhythmDrumForPlaying() { setListening(rhythmDrum, false); }
    void disableRhythmClapperWhileListening() { setListening(rhythmClapper, true); }
    void enableRhythmClapperForPlaying() { setListening(rhythmClapper, false); }
    void disablePianoWhileListening() { setShown(pianoEarListen, true); }
    void enablePianoForPlaying() { setShown(pianoEarListen, false); }
    void EnablePianoCloseButton() { setShown(closePianoButton, true); }
    void disablePianoCloseButton() { setShown(closePianoButton, false); }

    // Made to listen to a song player's count-in.
    void beginCountdown(int /*bar*/) { showCountdown(); }
    void updateCountdown(int bar, int pickUpBarCounter);
    void endCountdown() { hideCountdown(); }
    void showCountdown() { setShown(countDown, true); }
    void hideCountdown() { setShown(countDown, false); }

    FIELDS(pianoObjectsToHide, rhythmDrum, rhythmClapper, buttonImageEars, pianoEarListen, countDown,
           countDownGOs, closePianoButton)

protected:
    static void setShown(const Part& part, bool isShown);

private:
    void replaceKeys(const Part& instrument);
    void setListening(const Part& instrument, bool isListening);
};

}  // namespace Kelvaro
