#include "shared/Narrator.h"

namespace Kelvaro {

REGISTER(Narrator);

void Narrator::say(const Clip& clip) {
    if (!clip) return;
    hush();
    sayNext(clip);
}

void Narrator::sayNext(const Clip& clip) {
    if (clip) waiting_.push_back(clip);
    goOn();
}

void Narrator::hush() {
    waiting_.clear();
    voice().stop();
}

void Narrator::goOn() {
    if (waiting_.empty() || voice().isPlaying()) return;
    voice().clip = waiting_.front();
    waiting_.pop_front();
    voice().play();
}

}  // namespace Kelvaro
