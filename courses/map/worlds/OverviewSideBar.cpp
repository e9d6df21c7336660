/*
 * Slides a panel between two positions that are worked out once at the start, and hides other
 * objects while it is open. Picking a level scrolls the map there and closes the panel. Opening
 * and closing need onStart first, since both positions are zero before it.
 */
#include "courses/map/worlds/OverviewSideBar.h"

#include "engine/animation/Tween.h"

namespace Kelvaro {

using namespace engine;

REGISTER(OverviewSideBar);

namespace {
constexpr float slideTime = 0.6f;  // seconds
}  // namespace

void OverviewSideBar::onStart() {
    const Vec2 size = sideBarBackgroundRT->area().size;
    const Vec2 wayOut = landscape ? Vec2(0, -size.y) : Vec2(size.x, 0);
    // The placing in the scene is either end of the slide, as sideBarIsOpen tells. In landscape, a
    // panel 800 high that is placed closed at y = -800 gets 0 as its open y, and -800 again as its
    // closed one.
    openPosition = sideBarBackgroundRT->position - (sideBarIsOpen ? Vec2(0) : wayOut);
    closedPosition = openPosition + wayOut;
}

void OverviewSideBar::openSideBar() {
    sideBarIsOpen = true;
    tween(*sideBarBackgroundRT).moveToAnchored(openPosition, slideTime).ease(Ease::OutCubic);
    showOthers(false);
}

void OverviewSideBar::closeSideBar() {
    sideBarIsOpen = false;
    // The others come back only when the slide has ended, whereas opening hides them at once.
    tween(*sideBarBackgroundRT).moveToAnchored(closedPosition, slideTime).ease(Ease::OutCubic).then([this] {
        showOthers(true);
    });
}

void OverviewSideBar::moveToLevelNr(int levelNr) {
    scrollViewKelvaroScript->scrollToLevelNr(levelNr);
    closeSideBar();
}

void OverviewSideBar::showOthers(bool areShown) {
    for (const auto& other : objectsToHideUnhide) other->setActive(areShown);
}

}  // namespace Kelvaro
