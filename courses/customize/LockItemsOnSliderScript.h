#pragma once

#include <memory>

#include "engine/scene/Component.h"
#include "engine/scene/Template.h"
#include "playerdata/records/NewPlayerData.h"

namespace Kelvaro {

/// Locks those items of its slider that the child hasn't reached on any map.
class LockItemsOnSliderScript : public engine::Component {
public:
    enum class SliderOfKind { instrument = 0, body = 1, hat = 2 };

    std::shared_ptr<engine::Template> lockTemplate;
    SliderOfKind sliderOfKind = SliderOfKind::instrument;

    /// The three kinds take turns: four levels of five free one item.
    static int lastFreeItem(SliderOfKind kind, int topLevel) {
        const int prizes = topLevel - topLevel / 5;
        return (prizes - int(kind)) / 3 + (kind == SliderOfKind::instrument ? 4 : 6);
    }

    /// The top level of that map, or as many games as were won there: categories are played side by side, and
    /// have no top level.
    static int levelReachedOn(const std::string& map, const PData& player);
    /// The highest of all maps, so what was won on one is free wherever the child has been since.
    static int levelReached(const PData& player, const std::string& exceptOn = {});

    void onStart() override;

    FIELDS(lockTemplate, sliderOfKind)
};

}  // namespace Kelvaro
