#pragma once

#include <string>

#include "engine/text/WorldLabel.h"
#include "notation/nodes/NodeBase.h"

namespace Kelvaro::Notation {

/// Words on the page; its `Tspan`s hold them.
class TextNode final : public NodeBase {
public:
    float x = 0, y = 0;  // y grows downwards, as on the page
    float fontSize = 0;

    void initTextPosition() { transform().setLocalPosition({x, -y, 0}); }
    /// Sets the runs one after the other, to the left or right of its place as the page asks.
    void layOutRuns();

    MORE_FIELDS(NodeBase, x, y, fontSize)
};

/// A run of text in one size, or a group of such runs.
class Tspan final : public NodeBase {
public:
    float fontSize = 0;  // of an em; 0: that of the run above

    const std::string& content() const;
    void setContent(const std::string& text);
    /// None for a group.
    engine::WorldLabel* label() const { return get<engine::WorldLabel>(); }

    MORE_FIELDS(NodeBase, fontSize)
};

}  // namespace Kelvaro::Notation
