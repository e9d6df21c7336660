#include "engine/ui/Grid.h"

namespace Kelvaro {

/// Gives the grid on its object large cells in one row for a few tiles, and two rows of smaller ones for
/// more.
class TileGrid : public engine::Component {
public:
    void onCreate() override {
        constexpr int mostInOneRow = 3;
        const bool areFew = object().childCount() <= mostInOneRow;
        auto& grid = *get<engine::Grid>();
        grid.rows = areFew ? 1 : 2;
        grid.cellSize = areFew ? engine::Vec2(370, 460) : engine::Vec2(300, 296);
    }
};
REGISTER(TileGrid);

}  // namespace Kelvaro
