#pragma once

#include <string>

#include "notation/nodes/NodeBase.h"

namespace Kelvaro::Notation {

/// A glyph: a note's head, a clef, a digit. Set its fields, then call `initUse`.
class Use final : public NodeBase {
public:
    std::string href;             // "#E0A4-…" of the page, "#sign_plus" or "#sign_equal"
    float x = 0, y = 0;           // y grows downwards, as on the page
    float width = 0, height = 0;  // four times that of an em

    /// Names the object after the glyph, and gives it its shape and its place.
    void initUse();
    void initUsePosition();

    MORE_FIELDS(NodeBase, href, x, y, width, height)
};

}  // namespace Kelvaro::Notation
