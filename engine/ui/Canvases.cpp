/*
 * Lays out the enabled canvases and sorts their shared list from front to back.
 */
#include "engine/ui/Canvases.h"

#include <algorithm>

#include "engine/scene/World.h"

namespace engine {

namespace {

/// The sibling indices from the scene down: whatever compares less is drawn earlier.
std::vector<int> placeInTree(const SceneObject& object) {
    std::vector<int> place;
    for (auto* step = &object; step; step = step->parent()) place.push_back(step->siblingIndex());
    int scene = 0;
    for (auto& root : world().scenes()) {
        if (object.isBelow(*root)) break;
        ++scene;
    }
    place.push_back(scene);
    std::reverse(place.begin(), place.end());
    return place;
}

}  // namespace

void Canvases::layOut() {
    // An index stays usable if a layout makes the list grow; an iterator might not.
    for (std::size_t i = 0; i < shown_.size(); ++i) shown_[i]->layOut();
}

const std::vector<Canvas*>& Canvases::topmostFirst() {
    std::stable_sort(shown_.begin(), shown_.end(), [](Canvas* a, Canvas* b) {
        if (a->sortingOrder != b->sortingOrder) return a->sortingOrder > b->sortingOrder;
        // At equal order the later place in the tree comes first: {0, 2, 1} is greater than {0,
        // 2}, so a child precedes its parent.
        return placeInTree(a->object()) > placeInTree(b->object());
    });
    return shown_;
}

}  // namespace engine
