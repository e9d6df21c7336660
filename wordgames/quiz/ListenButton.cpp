/*
 * Takes the clip to offer and shows how much of it the narrator has said.
 */
#include "wordgames/quiz/ListenButton.h"

namespace Kelvaro {

REGISTER(ListenButton);

void ListenButton::offer(Narrator::Clip clip, Narrator& narrator) {
    clip_ = std::move(clip);
    narrator_ = &narrator;
    object().setActive(clip_ != nullptr);
}

void ListenButton::onFixedStep() {
    // Emptied first, so the fill is gone once the clip is over; 3 s of 12 s give 0.25.
    fillBackground->fillAmount = 0;
    if (!narrator_ || !narrator_->isSaying(clip_)) return;
    const auto& audioSource = *narrator_->get<engine::AudioSource>();
    fillBackground->fillAmount = float(audioSource.time() / audioSource.length());
}

}  // namespace Kelvaro
