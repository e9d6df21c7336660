#pragma once

#include "engine/scene/Component.h"

namespace Kelvaro {

class JScene;

/// One of the ways in which a picture is played. It stands on or below the object of its `JScene`.
class JLevel : public engine::Component {
public:
    virtual void begin() = 0;
    /// How many right answers it takes to get through, once it has begun.
    virtual int scoredRounds() const = 0;
    /// Whether there was anything to show.
    virtual bool help() = 0;
    /// Brings on what the child needs just now, and takes away what it doesn't.
    virtual void setupShelf() = 0;

protected:
    JScene& scene() const;
};

}  // namespace Kelvaro
