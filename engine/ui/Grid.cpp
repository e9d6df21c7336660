/*
 * Lays items out in equal cells, row by row. Measuring and placing both take their number of
 * columns from columnsFor, so for the same width they agree.
 */
#include "engine/ui/Grid.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/Box.h"

namespace engine {

REGISTER(Grid);

int Grid::columnsFor(int count, float width) const {
    if (columns > 0) return columns;
    // Rounded up: 7 items in 3 rows need (7 + 2) / 3 = 3 columns.
    if (rows > 0) return std::max((count + rows - 1) / rows, 1);
    constexpr float roundingError = 0.001f;
    // The last cell needs no gap after it, hence the added spacing: width 320, cells of 100 and
    // gaps of 10 give 330 / 110 = 3.
    return std::max(int((width + spacing.x + roundingError) / (cellSize.x + spacing.x)), 1);
}

Vec2 Grid::measure(const std::vector<Item>& items, Vec2 room) const {
    const int count = int(items.size());
    if (count == 0) return Vec2(0);
    const int across = columnsFor(count, room.x);
    const Vec2 cells(std::min(across, count), (count + across - 1) / across);
    return cells * (cellSize + spacing) - spacing;
}

void Grid::placeItems(const std::vector<Item>& items, const Rect& room, const Rect& area) {
    const int across = columnsFor(int(items.size()), room.size.x);
    const Vec2 whole = measure(items, room.size);
    // The y axis points up, so adding the height gives the upper left corner.
    const Vec2 corner = room.min + (room.size - whole) * alignment + Vec2(0, whole.y);
    const int count = int(items.size());
    const int inLastRow = count % across == 0 ? across : count % across;
    const float missing = whole.x + spacing.x - float(inLastRow) * (cellSize.x + spacing.x);
    for (int i = 0; i < count; ++i) {
        Vec2 cell(i % across, i / across);
        // In cells, not units: 5 items in 3 such columns leave 330 - 220 = 110 missing, and
        // alignment 0.5 shifts the last row by half a cell.
        if (i >= count - inLastRow) cell.x += missing * alignment.x / (cellSize.x + spacing.x);
        const Vec2 upperLeft = corner + cell * (cellSize + spacing) * Vec2(1, -1);
        items[std::size_t(i)].box->placeAt({upperLeft - Vec2(0, cellSize.y), cellSize}, area);
    }
}

}  // namespace engine
