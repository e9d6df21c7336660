#pragma once

#include "engine/ui/LayoutGroup.h"

namespace engine {

/// What rows and columns have in common.
class Line : public LayoutGroup {
public:
    float spacing = 0;
    /// Each takes the whole height of the row, or width of the column.
    bool fillsAcross = false;

    MORE_FIELDS(LayoutGroup, spacing, fillsAcross)

protected:
    explicit Line(int axis) : axis_(axis) {}
    void placeItems(const std::vector<Item>& items, const Rect& room, const Rect& area) override;
    Vec2 measure(const std::vector<Item>& items, Vec2 room) const override;
    std::uint64_t fingerprint() const override { return Fingerprint(spacing, fillsAcross); }

private:
    float lengthOf(const Item& item) const;

    const int axis_;  // 0: along x, 1: along y
};

/// Puts its children side by side, from left to right.
class Row : public Line {
public:
    Row() : Line(0) {}
};

/// Puts its children one below the other, from the top.
class Column : public Line {
public:
    Column() : Line(1) {}
};

}  // namespace engine
