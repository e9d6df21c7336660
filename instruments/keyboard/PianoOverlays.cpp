/*
 * Switches the objects of a game's overlays on and off; all of it goes through setShown, which
 * ignores empty references.
 */
#include "instruments/keyboard/PianoOverlays.h"

#include "engine/ui/Button.h"

namespace Kelvaro {

void PianoOverlays::setShown(const Part& part, bool isShown) {
    if (part) part->setActive(isShown);
}

void PianoOverlays::replaceKeys(const Part& instrument) {
    for (const Part& part : pianoObjectsToHide) setShown(part, false);
    rhythmDrumActive = true;
    setShown(instrument, true);
}

void PianoOverlays::setListening(const Part& instrument, bool isListening) {
    setShown(buttonImageEars, isListening);
    if (instrument) instrument->get<engine::Button>()->interactable = !isListening;
}

// Shows the picture at the counter's index and hides the others. A counter past the end changes
// nothing; a negative one hides them all.
void PianoOverlays::updateCountdown(int, int pickUpBarCounter) {
    if (pickUpBarCounter >= std::ssize(countDownGOs)) return;
    for (int count = 0; const Part& picture : countDownGOs) setShown(picture, count++ == pickUpBarCounter);
}

}  // namespace Kelvaro
