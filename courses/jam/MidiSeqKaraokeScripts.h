#pragma once

#include <vector>

#include "instruments/songs/MidiSeqKaraokeScript.h"

namespace Kelvaro {

/// Song players that go together. What they are told in one frame happens on the same sample.
struct MidiSeqKaraokeScripts : std::vector<engine::Ref<MidiSeqKaraokeScript>> {
    void PlayMidi(bool pickupbar) const {
        for (const auto& player : *this) player->Play(pickupbar);
    }
    void StopMidi() const {
        for (const auto& player : *this) player->Stop();
    }
    void ContinueMidi() const {
        for (const auto& player : *this) player->Continue();
    }
    void MuteAll() const {
        for (const auto& player : *this) player->MuteAllTracks();
    }
};

}  // namespace Kelvaro
