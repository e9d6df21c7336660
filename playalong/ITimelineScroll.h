#pragma once

namespace Kelvaro::Notation {

/// A clock that drives the song player in place of the player's own, so as to keep recordings with it.
/// The controller looks for one on its own object.
class ITimelineScroll {
public:
    virtual ~ITimelineScroll() = default;

    virtual void Play(float speed) = 0;
    virtual void Pause() = 0;
    virtual void Resume() = 0;
    virtual void Stop() = 0;
};

}  // namespace Kelvaro::Notation
