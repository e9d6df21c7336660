/*
 * Keeps a window filled with exactly as many copies of the template as the caller asks for.
 * `resize` adds or removes tiles at the end of the list and hands the list back to be filled in.
 * The fetch calls only count open requests. All of these end in `showState`, which derives spinner
 * and note from the tile count and that counter. On a phone, `onStart` first turns the template's
 * grid into one sideways row.
 */
#include "accounts/windows/AccountTiles.h"

#include "engine/device/Device.h"
#include "engine/graphics/Graphics.h"
#include "engine/scene/World.h"
#include "engine/ui/FitContent.h"
#include "engine/ui/Grid.h"

namespace Kelvaro {

REGISTER(AccountTiles);

bool AccountTiles::isTablet(engine::Vec2 pixels, float dotsPerInch) {
    constexpr float smallestTablet = 6.5f, largestPhone = 9;  // inches
    const float longer = std::max(pixels.x, pixels.y), shorter = std::min(pixels.x, pixels.y);
    const float diagonal = glm::length(pixels) / dotsPerInch;
    // 2048 x 1536 at 264 dpi is 9.7 inches, so a tablet. 2400 x 1080 at 400 dpi is 6.6 inches, but
    // more than twice as long as wide, so a phone.
    return diagonal > largestPhone || (diagonal > smallestTablet && longer < 2 * shorter);
}

/// The template has the tablet's layout.
void AccountTiles::onStart() {
    if (isIpad || isTablet(engine::graphics().screenSize(), engine::device().dotsPerInch)) return;
    scrollview->isHorizontal = true;
    scrollview->isVertical = false;
    auto& grid = *contentWindow->get<engine::Grid>();
    grid.columns = 0;
    grid.rows = 1;
    auto& box = *contentWindow->get<engine::Box>();
    box.anchorMin = box.anchorMax = box.pivot = {0, 0.5f};
    contentWindow->get<engine::FitContent>()->fitsWidth = true;
}

const std::vector<engine::Ref<engine::SceneObject>>& AccountTiles::resize(std::size_t count) {
    for (; tiles_.size() > count; tiles_.pop_back()) engine::world().destroy(*tiles_.back());
    while (tiles_.size() < count) {
        engine::SceneObject& made = tile->make(contentWindow.get());
        // The index puts the new tile behind the other tiles, yet before whatever else the window
        // holds.
        made.setSiblingIndex(int(tiles_.size()));
        tiles_.emplace_back(&made);
    }
    showState();
    return tiles_;
}

void AccountTiles::scrollToStart() { scrollview->setNormalizedPosition({0, 1}); }

void AccountTiles::beginFetch() {
    ++fetches_;
    showState();
}

void AccountTiles::endFetch() {
    --fetches_;
    showState();
}

void AccountTiles::showState() {
    // With two fetches open, the first to end leaves the counter at 1, so the note waits for the
    // second.
    loadingSpinner->setActive(tiles_.empty() && fetches_ > 0);
    emptyNote->setActive(tiles_.empty() && fetches_ == 0);
}

}  // namespace Kelvaro
