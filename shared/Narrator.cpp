/*
 * Queues clips for one audio source. Adding a clip and each new frame both lead to `goOn()`, which
 * starts the front one once the voice is silent and the chime's time is over.
 */
#include "shared/Narrator.h"

#include <algorithm>

#include "engine/core/Time.h"

namespace Kelvaro {

REGISTER(Narrator);

void Narrator::say(const Clip& clip) {
    if (!clip) return;
    hush();
    // Drops the wait for an earlier chime, which would hold this clip back.
    chimeUntil_ = 0;
    sayNext(clip);
}

void Narrator::sayAfterChime(const Clip& clip) {
    if (!clip) return;
    hush();
    letChimeRing();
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

void Narrator::letChimeRing() { chimeUntil_ = engine::Time::now + 0.5; }

double Narrator::secondsLeft() const {
    double left = voice().isPlaying() ? voice().length() - voice().time() : 0;
    // Speech and chime run side by side, so the longer counts.
    if (!waiting_.empty()) left = std::max(left, chimeUntil_ - engine::Time::now);
    for (const Clip& clip : waiting_) left += clip->length();
    return left;
}

void Narrator::goOn() {
    if (waiting_.empty() || voice().isPlaying() || engine::Time::now < chimeUntil_) return;
    voice().clip = waiting_.front();
    waiting_.pop_front();
    voice().play();
}

}  // namespace Kelvaro
