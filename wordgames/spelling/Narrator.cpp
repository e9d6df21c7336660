/*
 * Plays clips one at a time: say empties the queue and cuts in, sayNext queues behind, and goOn
 * starts the next in silence.
 */
#include "wordgames/spelling/Narrator.h"

namespace Kelvaro {

REGISTER(Narrator);

void Narrator::say(const Clip& clip) {
    if (!clip) return;
    waiting_.clear();
    voice().stop();
    sayNext(clip);
}

void Narrator::sayNext(const Clip& clip) {
    if (clip) waiting_.push_back(clip);
    goOn();
}

void Narrator::goOn() {
    if (waiting_.empty() || voice().isPlaying()) return;
    voice().clip = waiting_.front();
    waiting_.pop_front();
    voice().play();
}

}  // namespace Kelvaro
