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

double Narrator::secondsLeft() const {
    double left = voice().isPlaying() ? voice().length() - voice().time() : 0;
    for (const Clip& clip : waiting_) left += clip->length();
    return left;
}

void Narrator::goOn() {
    if (waiting_.empty() || voice().isPlaying()) return;
    voice().clip = waiting_.front();
    waiting_.pop_front();
    voice().play();
}

}  // namespace Kelvaro
