/*
 * Changes the picture of the object's image to the frame that its stars have earned.
 */
#include "courses/counters/MapItemFrame.h"

#include "engine/ui/Image.h"

namespace Kelvaro {

REGISTER(MapItemFrame);

// Multiplies rather than divides, so nothing is rounded: of 24 stars, 18 earn silver and 12
// bronze.
void MapItemFrame::rate(int stars, int total) {
    if (stars >= total)
        setGoldFrame();
    else if (4 * stars >= 3 * total)
        setSilverFrame();
    else if (2 * stars >= total)
        setBronzFrame();
}

void MapItemFrame::show(const std::shared_ptr<engine::Picture>& frame) {
    if (auto* image = get<engine::Image>()) image->picture = frame;
}

}  // namespace Kelvaro
