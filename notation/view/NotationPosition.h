#pragma once

#include "notation/nodes/ITimeNode.h"

namespace Kelvaro::Notation {

/// Marks a place in a notation view.
class NotationPosition final : public engine::Component {};

/// A time node with no note behind it, where its object stands. No scene that ships has it.
class TimeNodePosition final : public engine::Component, public ITimeNode {
public:
    void onEnable() override { onFrame(); }
    void onFrame() override { position = transform().position(); }
};

/// On a button or a card: the notation that is shown for it.
class NotationRef final : public engine::Component {
public:
    Ref<SceneObject> notationGO;

    FIELDS(notationGO)
};

}  // namespace Kelvaro::Notation
