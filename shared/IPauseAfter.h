#pragma once

namespace Kelvaro::SharedInterfaces {

/// A note after which the song may pause.
class IPauseAfter {
public:
    virtual ~IPauseAfter() = default;

    virtual bool pauseAfter() const = 0;
    virtual void setPauseAfter(bool pauses) = 0;
};

}  // namespace Kelvaro::SharedInterfaces
