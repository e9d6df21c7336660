#pragma once

namespace engine {
class SceneObject;
class Transform;
}  // namespace engine

namespace Kelvaro::SharedInterfaces {

/// Lays out its items, cards or beats, in rows.
class IDJDockManager {
public:
    virtual ~IDJDockManager() = default;

    virtual engine::Transform& GetTransform() = 0;
    virtual engine::SceneObject& GetGameObject() = 0;
    virtual void SetMaxItems(int count) = 0;
    virtual int GetMaxItems() = 0;
    virtual void SetMaxItemsInRow(int count) = 0;
    virtual int GetMaxItemsInRow() = 0;
    /// Of the height of each item.
    virtual void SetHeightMultiplier(float multiplier) = 0;
};

}  // namespace Kelvaro::SharedInterfaces
