/*
 * Fits the square cells of a grid to its box. Each late frame compares the number of children and
 * the box's size with those last used, and a difference starts the reckoning again; a changed
 * setting alone doesn't.
 */
#include <algorithm>

#include "engine/core/Log.h"
#include "engine/ui/Box.h"
#include "engine/ui/Grid.h"

namespace Kelvaro {

/// Gives the grid on its object square cells of the size at which all its children fit.
class DockManager : public engine::Component {
public:
    int maxItemsInRow = 5;  // 0: all in one
    float extraXSpacing = 1, extraYSpacing = 1;
    float widthMultiplier = 1, heightMultiplier = 1;

    void resizeItemsInDock() {
        itemCount_ = object().childCount();
        room_ = get<engine::Box>()->area().size;
        if (itemCount_ == 0) return;
        // Rounds up: 11 children at 5 in a row give 10 / 5 + 1 = 3 rows.
        const int rows = maxItemsInRow > 0 ? (itemCount_ - 1) / maxItemsInRow + 1 : 1;
        const int itemsInRow = std::max(rows > 1 ? maxItemsInRow : itemCount_, 2);
        engine::logInfo("Rows: {0}", rows);
        engine::logInfo("Items In Row: {0}", itemsInRow);
        const int width = int(room_.x * 0.95f), height = int(room_.y * 0.95f);
        auto& grid = *get<engine::Grid>();
        // The divisions are between whole numbers: a width of 950 with 5 in a row gives 950 / 5 /
        // 14 = 13.
        grid.spacing = engine::Vec2(extraXSpacing, extraYSpacing) * float(width / itemsInRow / 14);
        // The width is shared among one cell more than a row holds, which leaves some over. The
        // smaller of the two sizes serves for both sides.
        grid.cellSize =
            engine::Vec2(std::min(widthMultiplier * (float(width / (itemsInRow + 1)) - grid.spacing.x),
                                  heightMultiplier * (float(height / rows) - grid.spacing.y)));
        grid.columns = maxItemsInRow;
    }

    void onLateFrame() override {
        if (object().childCount() != itemCount_ || get<engine::Box>()->area().size != room_)
            resizeItemsInDock();
    }

    FIELDS(maxItemsInRow, extraXSpacing, extraYSpacing, widthMultiplier, heightMultiplier)
    OPERATIONS(resizeItemsInDock)

private:
    int itemCount_ = 0;
    engine::Vec2 room_{0};
};
REGISTER(DockManager);

}  // namespace Kelvaro
