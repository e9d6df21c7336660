/*
 * Works out the cells for a set of answer buttons from the measured size of the panel.
 * `SetSettings` and the start each run a routine that waits a frame, measures the box and calls
 * `FitToPanel`, which shapes a basic cell by the options. `SetupOptions` goes by `items`, so it
 * belongs after `SetSettings`.
 */
#include "skillgames/answers/MusicOptionsPanel.h"

#include <cstdlib>

#include "engine/core/Log.h"
#include "engine/graphics/Graphics.h"
#include "engine/ui/Box.h"
#include "engine/ui/Grid.h"

using namespace engine;

namespace Kelvaro::SkillGame {

REGISTER(MusicOptionsPanel);

void MusicOptionsPanel::SetSettings(int newCols, int newRows) {
    cols = newCols;
    rows = newRows;
    items = cols * rows;
    setWidthAndHeight();
}

void MusicOptionsPanel::SetupOptions() {
    for (int nr = 0; nr < object().childCount(); ++nr) object().child(nr)->setActive(nr < items);
}

Routine MusicOptionsPanel::delayWidthAndHeight() {
    co_await nextFrame();
    const Vec2 size = get<Box>()->area().size;
    width = size.x;
    height = size.y;
    logInfo("RectTransform - Width: {0}", width);
    logInfo("RectTransform - Height: {0}", height);
    FitToPanel();
}

float MusicOptionsPanel::calculatedRatio() const {
    const std::size_t colon = maxRatio.find(':');
    // "4:3" gives about 1.33, while "4" and "4:0" give 0, which `shaped` takes as no ratio.
    if (colon == std::string::npos) return 0;
    const float ratioY = std::strtof(maxRatio.c_str() + colon + 1, nullptr);
    return ratioY == 0 ? 0 : std::strtof(maxRatio.c_str(), nullptr) / ratioY;
}

Vec2 MusicOptionsPanel::CalculateBasicCellSize() const {
    const Vec2 count{float(std::max(cols, 1)), float(std::max(rows, 1))};
    // The extra half cell leaves room for gaps: 500 wide with 2 columns gives cells of 200, and a
    // gap of a quarter cell, 50, brings them to 450. At least one row and column are counted, so
    // nothing is divided by zero.
    return {width / (useBigButtons || useNotation ? count.x : count.x + 0.5f), height / (count.y + 0.5f)};
}

Vec2 MusicOptionsPanel::shaped(Vec2 cell) const {
    // One row allows half the height, two or more a third; big buttons and notation stay at half.
    const int share = std::min(rows + 1, useBigButtons || useNotation ? 2 : 3);
    if (useMaxHeight) cell.y = std::min(cell.y, height / float(share));
    if (equalXY) cell = Vec2(std::min(cell.x, cell.y));
    const Vec2 screen = graphics().screenSize();
    const float ratio = calculatedRatio();
    if (ratio == 0 && useRatio && screen.x > screen.y) cell.y = cell.x;
    // Only lowers a cell that is too tall for its width: at 4:3, one of 200 by 200 becomes 200 by
    // 150, and a wider one stays. It comes last, so it overrides a square shape.
    if (ratio != 0 && cell.x / cell.y < ratio) cell.y = std::abs(std::min(cell.y, cell.x / ratio));
    return cell;
}

void MusicOptionsPanel::FitToPanel() {
    Grid& grid = *get<Grid>();
    if (!useNotation) {
        grid.columns = width > height ? cols : 0;
        grid.rows = width > height ? 0 : cols;
    }
    grid.cellSize = shaped(CalculateBasicCellSize());
    grid.spacing = grid.cellSize * (useBigButtons ? 0.125f : 0.25f);
}

}  // namespace Kelvaro::SkillGame
