#pragma once

namespace Kelvaro::SharedInterfaces {

/// A note before which the song may pause.
class IPauseBefore {
public:
    virtual ~IPauseBefore() = default;

    virtual bool pauseBefore() const = 0;
    virtual void setPauseBefore(bool pauses) = 0;
};

}  // namespace Kelvaro::SharedInterfaces
