#pragma once

#include "shared/ADJDockManager.h"

namespace Kelvaro {

/// Has the `Grid` beside it lay out square cards, as large as its box allows.
class CardDock : public SharedInterfaces::ADJDockManager {
public:
    engine::Transform& GetTransform() override { return transform(); }
    engine::SceneObject& GetGameObject() override { return object(); }
    void SetMaxItems(int count) override { maxItems_ = count; }
    int GetMaxItems() override { return maxItems_; }
    void SetMaxItemsInRow(int count) override { itemsInRow_ = std::max(count, 1); }
    int GetMaxItemsInRow() override { return itemsInRow_; }
    void SetHeightMultiplier(float multiplier) override { heightMultiplier_ = multiplier; }

    void onLateFrame() override;

private:
    int maxItems_ = 1, itemsInRow_ = 1;
    float heightMultiplier_ = 1;
};

}  // namespace Kelvaro
