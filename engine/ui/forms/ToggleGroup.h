#pragma once

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace engine {

class Toggle;

/// Of the toggles below it one is on at a time.
class ToggleGroup : public Component {
public:
    /// Tapping the one that is on switches it off.
    bool allowsNone = false;
    /// With the one that a person chose, or none.
    Event<Toggle*> onChosen;

    /// The first that is on, or none.
    Toggle* chosen() const;
    /// In the order of the tree; -1 is none.
    int index() const;

    FIELDS(allowsNone, onChosen)

private:
    friend class Toggle;
    void choose(Toggle& toggle);
};

}  // namespace engine
