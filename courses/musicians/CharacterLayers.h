#pragma once

#include "engine/core/Describe.h"
#include "engine/scene/SceneObject.h"

namespace Kelvaro {

class ItemScript;

/// The sprites that take an item's pictures, on a figure that is made of layers. Any may be missing;
/// the mascots have none, as their rig holds the instruments and their outfit what they wear.
struct CharacterLayers {
    engine::Ref<engine::SceneObject> headBase, bodyBase;
    engine::Ref<engine::SceneObject> body, cape, hat;          // a costume, behind it, in front of it
    engine::Ref<engine::SceneObject> instrument, arms, hands;  // the same for an instrument

    FIELDS(headBase, bodyBase, body, cape, hat, instrument, arms, hands)

protected:
    /// The instrument and those who hold it stand still on their first picture.
    void holdAtlases();
    void setDepths();
    void showCostume(const ItemScript& item);
    void showInstrument(const ItemScript& item);
};

}  // namespace Kelvaro
