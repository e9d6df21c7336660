#pragma once

#include <cstdint>
#include <vector>

#include "engine/core/Geometry.h"

namespace engine {

/// Finds where a frame differs from the one before, so that only that is painted anew: without a graphics
/// card every pixel costs, and most of a screen stands still. Each tile of the screen has a fingerprint of
/// all that is drawn on it, in order. Areas are pixels, y up.
class Changes {
public:
    using Mark = std::uint64_t;

    /// `mark` stands for what concerns the whole frame.
    void beginFrame(Vec2 screenSize, Mark mark);
    void add(const Rect& area, Mark mark);
    /// A few areas that don't overlap, and hold all that has changed.
    const std::vector<Rect>& endFrame();
    /// Something else has painted the screen.
    void forget() { before_.clear(); }

    static Mark mix(Mark mark, Mark more);
    /// Of values without padding.
    static Mark mix(Mark mark, const void* bytes, std::size_t count);

private:
    void addChangesOfRow(int row);

    int columns_ = 0, rows_ = 0;
    std::vector<Mark> tiles_, before_;
    std::vector<Rect> changed_;
};

}  // namespace engine
