#pragma once

#include "notation/Types.h"

namespace Kelvaro::Notation {

class Node;

/// What stands on the time line of a notation: notes, rests and the last bar line.
class ITimeNode {
public:
    virtual ~ITimeNode() = default;

    /// Milliseconds at 120 quarter notes a minute.
    virtual float absoluteTime() const { return 0; }
    virtual Ticks absoluteTicks() const { return 0; }
    virtual Node* node() const { return nullptr; }

    // Set by the controller whenever it lays the notation out.
    int timeNodeNr = 0;
    Vec3 position{0};    // its upper right corner in the world, unscrolled
    Bounds localBounds;  // in the space of what scrolls
};

/// A time node with no note behind it.
class TimeNode : public ITimeNode {};

}  // namespace Kelvaro::Notation
