#pragma once

#include <memory>

#include "engine/graphics/Picture.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

/// Shows the image of its object as a bronze, silver or gold frame.
class MapItemFrame : public engine::Component {
public:
    std::shared_ptr<engine::Picture> bronzFrame, silverFrame, goldFrame;

    void setBronzFrame() { show(bronzFrame); }
    void setSilverFrame() { show(silverFrame); }
    void setGoldFrame() { show(goldFrame); }
    /// Gold for all stars, silver from three quarters, bronze from half; below that it stays as it is.
    void rate(int stars, int total);

    FIELDS(bronzFrame, silverFrame, goldFrame)

private:
    void show(const std::shared_ptr<engine::Picture>& frame);
};

}  // namespace Kelvaro
