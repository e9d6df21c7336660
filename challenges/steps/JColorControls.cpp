/*
 * Slides the two pencil sidebars in and out and tints results. The places saved in `onCreate` are
 * the hidden ones from which later moves are reckoned, so they must be read before anything moves.
 */
#include "challenges/steps/JColorControls.h"

namespace Kelvaro {

using namespace engine;

REGISTER(JColoring);
REGISTER(JColorControls);

namespace {
constexpr float sidebarSeconds = 0.3f;
}

void JColoring::paint(Color color) {
    Image& image = *get<Image>();
    // `picture` stays as it was, and `isDrawnAt` goes on reading that one.
    image.overridePicture = blank;
    image.color = color;
}

void JColorControls::onCreate() {
    simpleColorSidebarPos = simpleColorSidebar->position;
    complexColorSidebarPos = complexColorSidebar->position;
}

void JColorControls::useSimpleSidebar(bool isInUse) {
    colorSideBarInUse = isInUse;
    stepAside(false);
}

void JColorControls::stepAside(bool isAside) {
    MoveObject(*simpleColorSidebar,
               colorSideBarInUse && !isAside ? shelfAnchor->position : simpleColorSidebarPos, sidebarSeconds);
}

void JColorControls::openComplexSidebar() {
    simpleColorSidebar->object().hide();
    complexColorSidebar->object().parent()->show();
    // It is a toggle, so without this test a second call would slide the open box away.
    if (!colorControlsVisible) ToggleColorControl();
}

void JColorControls::ToggleColorControl() {
    constexpr Vec2 wayIn{250, 0};
    colorControlsVisible = !colorControlsVisible;
    MoveObject(*complexColorSidebar, complexColorSidebarPos + (colorControlsVisible ? wayIn : Vec2(0)),
               sidebarSeconds);
}

}  // namespace Kelvaro
