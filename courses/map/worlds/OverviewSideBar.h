#pragma once

#include <vector>

#include "courses/map/ScrollViewKelvaroScript.h"
#include "engine/ui/Box.h"

namespace Kelvaro {

/// A panel that slides over a map, and takes it to a level.
class OverviewSideBar : public engine::Component {
public:
    engine::Ref<ScrollViewKelvaroScript> scrollViewKelvaroScript;
    engine::Ref<engine::Box> sideBarBackgroundRT;
    bool landscape = true;      // it leaves downwards; else to the right
    bool sideBarIsOpen = true;  // as the scene has placed it
    std::vector<engine::Ref<engine::SceneObject>> objectsToHideUnhide;  // hidden while it is open

    void openSideBar();
    void closeSideBar();
    void openCloseSideBar() { sideBarIsOpen ? closeSideBar() : openSideBar(); }
    void moveToLevelNr(int levelNr);

    void onStart() override;

    FIELDS(scrollViewKelvaroScript, sideBarBackgroundRT, landscape, sideBarIsOpen, objectsToHideUnhide)
    OPERATIONS(openSideBar, closeSideBar, openCloseSideBar, moveToLevelNr)

private:
    void showOthers(bool areShown);

    engine::Vec2 openPosition{0}, closedPosition{0};
};

}  // namespace Kelvaro
