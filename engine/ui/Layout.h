#pragma once

#include "engine/scene/Component.h"

namespace engine {

class Box;

/// Has a say in how boxes are placed: those below its object, or its own.
class Layout : public Component {
public:
    /// Before the box takes its place in the parent's rectangle.
    virtual void shape(Box& /*own*/, const Rect& /*parentArea*/) {}
    /// Before the boxes below take theirs.
    virtual void arrange(Box& /*own*/) {}
    /// After all that is below has been placed. True where its own size has changed by that, so that
    /// those above have to arrange themselves anew.
    virtual bool fit(Box& /*own*/) { return false; }
};

}  // namespace engine
