/*
 * Fits the grid's cells to the box on each late frame.
 */
#include "skillgames/cards/CardDock.h"

#include "engine/ui/Box.h"
#include "engine/ui/Grid.h"

namespace Kelvaro {

using namespace engine;

REGISTER(CardDock);

void CardDock::onLateFrame() {
    Grid& grid = *get<Grid>();
    // Rows are rounded up, and there is at least one: 7 cards with 3 in a row make (7 + 2) / 3 =
    // 3.
    const Vec2 counts(itemsInRow_, std::max((maxItems_ + itemsInRow_ - 1) / itemsInRow_, 1));
    const Vec2 room = (get<Box>()->area().size - grid.spacing * (counts - 1.f)) / counts;
    grid.columns = itemsInRow_;
    grid.cellSize = std::min(room.x, room.y / heightMultiplier_) * Vec2(1, heightMultiplier_);
}

}  // namespace Kelvaro
