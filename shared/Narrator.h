#pragma once

#include <deque>
#include <memory>

#include "engine/audio/AudioSource.h"

namespace Kelvaro {

/// The one voice of a screen, so that speech never talks over speech. It speaks through the audio source
/// of its object. A missing clip is passed over.
class Narrator : public engine::Component {
public:
    using Clip = std::shared_ptr<engine::AudioClip>;

    /// At once, in place of all that is being said or waits: the answer to a touch can't queue.
    void say(const Clip& clip);
    /// The same, after a chime that begins now.
    void sayAfterChime(const Clip& clip);
    /// When all before it has been said.
    void sayNext(const Clip& clip);
    void hush();
    /// A chime begins now, and what hasn't been begun yet waits until it has faded.
    void letChimeRing();

    /// Until all that waits has been said.
    double secondsLeft() const;
    bool isSilent() const { return waiting_.empty() && !voice().isPlaying(); }
    bool isSaying(const Clip& clip) const { return voice().isPlaying() && voice().clip == clip; }

    void onFrame() override { goOn(); }

private:
    engine::AudioSource& voice() const { return *get<engine::AudioSource>(); }
    void goOn();

    std::deque<Clip> waiting_;
    double chimeUntil_ = 0;  // by the game's time
};

}  // namespace Kelvaro
