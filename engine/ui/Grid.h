#pragma once

#include "engine/ui/LayoutGroup.h"

namespace engine {

/// Puts its children into cells of one size, row by row from the top left. A last row that isn't
/// full is aligned like the whole.
class Grid : public LayoutGroup {
public:
    Vec2 cellSize{100};
    Vec2 spacing{0};
    /// One of the two may be fixed; with neither a row takes as many as fit.
    int columns = 0, rows = 0;

    MORE_FIELDS(LayoutGroup, cellSize, spacing, columns, rows)

protected:
    void placeItems(const std::vector<Item>& items, const Rect& room, const Rect& area) override;
    Vec2 measure(const std::vector<Item>& items, Vec2 room) const override;
    std::uint64_t fingerprint() const override {
        return Fingerprint(cellSize.x, cellSize.y, spacing.x, spacing.y, columns, rows);
    }

private:
    int columnsFor(int count, float width) const;
};

}  // namespace engine
