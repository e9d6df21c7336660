#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

namespace Kelvaro::SkillGame {

/// Shows as many of its children, the answer buttons, as a game wants, and sizes the cells of the `Grid`
/// beside it for them.
class MusicOptionsPanel : public engine::Component {
public:
    int items = 2, cols = 1, rows = 1;
    bool useRatio = false;        // without a `maxRatio`, cells are as high as wide on a wide screen
    bool equalXY = false;         // cells are square
    bool useMaxHeight = false;    // no higher than a third of the panel, or half where there is room for it
    bool useBigButtons = false;   // cells share the whole width, and stand closer
    bool useNotation = false;     // they share the whole width, in the grid's own columns
    std::string maxRatio;         // the shape of a cell, such as "4:3"
    float width = 0, height = 0;  // as measured last

    /// It is fitted in the next frame.
    void SetSettings(int newCols, int newRows);
    /// Shows the first `items` children, and hides the others.
    void SetupOptions();
    /// None where there is no such child.
    engine::SceneObject* GetChild(int nr) const { return object().child(nr); }
    /// None where that has none.
    template <class T>
    T* GetOptionButton(int nr) const {
        return GetChild(nr) ? GetChild(nr)->get<T>() : nullptr;
    }

    /// 0 without a usable `maxRatio`.
    float calculatedRatio() const;
    engine::Vec2 CalculateBasicCellSize() const;
    void FitToPanel();
    void setWidthAndHeight() { run(delayWidthAndHeight()); }

    void onStart() override { setWidthAndHeight(); }

    FIELDS(items, cols, rows, useRatio, equalXY, useMaxHeight, useBigButtons, useNotation, maxRatio)

private:
    engine::Routine delayWidthAndHeight();
    engine::Vec2 shaped(engine::Vec2 cell) const;
};

}  // namespace Kelvaro::SkillGame
