#pragma once

#include "challenges/furniture/MoveObject.h"
#include "challenges/steps/JDragObject.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

/// A result that takes the colour of a pencil.
class JColoring : public engine::Component {
public:
    std::shared_ptr<engine::Picture> blank;  // its picture in whites, to be tinted

    void paint(engine::Color color);

    FIELDS(blank)
};

/// The pencils: a row of them for colour steps, and a larger box for the free colouring at the end.
class JColorControls : public engine::Component {
public:
    engine::Ref<engine::Box> simpleColorSidebar, complexColorSidebar;
    engine::Ref<engine::Box> shelfAnchor;  // where the row stands while it is in use
    bool colorSideBarInUse = false;

    void useSimpleSidebar(bool isInUse);
    /// The row makes way while something is dragged.
    void stepAside(bool isAside);
    void openComplexSidebar();
    void ToggleColorControl();

    void onCreate() override;

    FIELDS(simpleColorSidebar, complexColorSidebar, shelfAnchor)
    OPERATIONS(ToggleColorControl)

private:
    engine::Vec2 simpleColorSidebarPos{0}, complexColorSidebarPos{0};  // out of sight
    bool colorControlsVisible = false;
};

}  // namespace Kelvaro
