#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/core/Time.h"
#include "engine/scene/World.h"
#include "tests/play.h"
#include "wordgames/host/HelpingHand.h"

/// A child who stops in the middle of something, and has lost the thread.
namespace Dreamer {

inline bool isSpokenTo() {
    for (const auto* source : engine::world().findAll<engine::AudioSource>())
        if (source->group == engine::AudioGroup::Speech && source->isPlaying()) return true;
    return false;
}

/// Whether anybody begins to speak, or shows something, within half a minute of silence.
inline bool isHelped(Play& play) {
    constexpr double step = 0.25, longest = 30;
    bool wasSpokenTo = isSpokenTo();
    for (double silence = 0; silence < longest; silence += step) {
        play.engine().update(step);
        const auto* hand = engine::world().find<Kelvaro::HelpingHand>();
        if (hand && hand->isShowing()) return true;
        const bool isNow = isSpokenTo();
        if (isNow && !std::exchange(wasSpokenTo, true)) return true;
        wasSpokenTo = isNow;
        if (isNow) silence = 0;
    }
    return false;
}

}  // namespace Dreamer
