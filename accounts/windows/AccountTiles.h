#pragma once

#include <memory>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/scene/Template.h"
#include "engine/ui/Box.h"
#include "engine/ui/forms/ScrollView.h"

namespace Kelvaro {

/// The tiles of groups or players: four columns on a tablet, one row on a phone.
class AccountTiles : public engine::Component {
public:
    std::shared_ptr<engine::Template> tile;
    engine::Ref<engine::ScrollView> scrollview;
    engine::Ref<engine::SceneObject> contentWindow;  // holds them; whatever else it holds comes last
    engine::Ref<engine::SceneObject> loadingSpinner;
    engine::Ref<engine::SceneObject> emptyNote;
    bool isIpad = false;  // columns on any screen

    static bool isTablet(engine::Vec2 pixels, float dotsPerInch);

    /// Leaves that many tiles. Those that are there stay, so that a refresh moves nothing under a finger.
    const std::vector<engine::Ref<engine::SceneObject>>& resize(std::size_t count);
    void scrollToStart();

    /// While there is nothing to show yet, a spinner turns. Fetches may overlap.
    void beginFetch();
    void endFetch();

    void onStart() override;

    FIELDS(tile, scrollview, contentWindow, loadingSpinner, emptyNote, isIpad)

private:
    void showState();

    std::vector<engine::Ref<engine::SceneObject>> tiles_;
    int fetches_ = 0;
};

}  // namespace Kelvaro
