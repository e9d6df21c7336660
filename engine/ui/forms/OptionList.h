#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace engine {

class Box;
class DropDown;
class Graphic;
class ScrollView;

/// The open list of a `DropDown`. It fills the canvas, so that a touch beside the list closes it.
class OptionList : public Component {
public:
    Ref<Box> panel;  // takes as much room as the rows need, below or above the drop-down
    Ref<ScrollView> view;
    /// What each row is a copy of: a `Button` with a `Label` below it. Its graphic shows which row
    /// the keyboard is at.
    Ref<SceneObject> row;
    float mostHeight = 520;  // canvas units; the rest scrolls

    void show(DropDown& owner);
    int highlighted() const { return highlighted_; }
    void highlight(int index);

    void onPointerDown(PointerEvent& event) override;

    FIELDS(panel, view, row, mostHeight)

private:
    void addRow(int index, const std::string& text);
    void place(const Box& owner);

    Ref<DropDown> owner_;
    std::vector<Ref<Graphic>> rows_;
    int highlighted_ = -1;
};

}  // namespace engine
