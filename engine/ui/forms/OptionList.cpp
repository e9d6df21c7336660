/*
 * Fills a drop-down's open list and puts it on the canvas. show() copies the template row for each
 * option, hides the template, sizes and places the panel, then marks the owner's selected row.
 * That order matters, as the height comes from the number of rows and highlight() scrolls a view
 * that must be laid out. A click on a row goes back to the owner as its index.
 */
#include "engine/ui/forms/OptionList.h"

#include <algorithm>

#include "engine/input/PointerEvent.h"
#include "engine/scene/World.h"
#include "engine/text/Label.h"
#include "engine/ui/Box.h"
#include "engine/ui/Button.h"
#include "engine/ui/Focus.h"
#include "engine/ui/forms/DropDown.h"
#include "engine/ui/forms/ScrollView.h"

namespace engine {

REGISTER(OptionList);

namespace {
constexpr float gap = 10, edge = 16;  // canvas units: to the drop-down, and to the canvas's end
}

void OptionList::show(DropDown& owner) {
    owner_ = &owner;
    for (const std::string& option : owner.options) addRow(int(rows_.size()), option);
    row->hide();
    place(*owner.get<Box>());
    highlight(owner.selectedIndex);
}

void OptionList::addRow(int index, const std::string& text) {
    SceneObject& made = world().copy(*row);
    made.name = text;
    Box& box = *made.get<Box>();
    box.position.y = -float(index) * box.size.y;
    if (Label* label = made.getBelow<Label>()) label->text = text;
    rows_.push_back(made.get<Graphic>());
    made.get<Button>()->onClick.connect(*this, [this, index] {
        // The local copy is what the code after choose() uses, so nothing of this list is needed
        // by then.
        const Ref<DropDown> owner = owner_;
        owner->choose(index);
        if (owner) focus().set(owner.get());
    });
}

/// Below the drop-down, or above it where there is more room.
void OptionList::place(const Box& owner) {
    Box& own = *get<Box>();
    object().parent()->get<Box>()->layOut();  // it has just been put there
    const Vec2 low = transform().toLocal(owner.worldCorners()[0]);
    const Vec2 high = transform().toLocal(owner.worldCorners()[2]);
    // The view's negated size.y is what the panel needs besides the rows: -12 adds 12.
    const float rowHeight = row->get<Box>()->size.y, frame = -view->get<Box>()->size.y;
    const float below = low.y - own.area().min.y - gap - edge,
                above = own.area().max().y - high.y - gap - edge;
    const float wanted = std::min(rowHeight * float(rows_.size()) + frame, mostHeight);
    // With 300 wanted, 200 below and 150 above it still opens below, cut to 200, and the rows
    // scroll.
    const bool opensBelow = below >= wanted || below >= above;
    view->content->size.y = rowHeight * float(rows_.size());
    panel->anchorMin = panel->anchorMax = Vec2(0.5f);
    // The pivot is at the edge facing the drop-down, so the panel's height extends away from it.
    panel->pivot = {0, opensBelow ? 1 : 0};
    panel->size = {high.x - low.x, std::min(wanted, opensBelow ? below : above)};
    panel->position = Vec2(low.x, opensBelow ? low.y - gap : high.y + gap) - own.area().center();
    own.layOut();
}

void OptionList::highlight(int index) {
    highlighted_ = index;
    // An index such as -1 leaves every row unmarked and scrolls nowhere.
    for (std::size_t i = 0; i < rows_.size(); ++i)
        if (rows_[i]) rows_[i]->color.a = int(i) == index ? 1 : 0;
    if (index >= 0 && index < int(rows_.size()))
        view->reveal(rows_[std::size_t(index)]->box(), /*atOnce=*/true);
}

void OptionList::onPointerDown(PointerEvent& event) {
    // A press on a row has another object as its target and doesn't close the list here.
    if (owner_ && event.pressed == &object()) owner_->close();
}

}  // namespace engine
