#pragma once

#include "notation/Types.h"

namespace Kelvaro::Notation {

/// Shows a copy of one staff of one measure of the notation above it, at the world's origin.
class NotationSimpleDisplay final : public engine::Component {
public:
    int measureNr = 0, staffNr = 0;  // both from 0; set them at any time

    void InvalidateDisplay() { shown_.reset(); }
    void CleanDisplay();
    void onFrame() override;

    FIELDS(measureNr, staffNr)
    OPERATIONS(InvalidateDisplay, CleanDisplay)

private:
    std::optional<std::pair<int, int>> shown_;
};

}  // namespace Kelvaro::Notation
