#pragma once

#include <vector>

#include "engine/animation/Tween.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

/// The three gauges that fill around their stars while the child plays.
class Stars : public engine::Component {
public:
    enum Index { timeStar, correctStar, hintStar, count };

    std::vector<engine::Ref<engine::Image>> stars;
    std::vector<engine::Ref<engine::Image>> fillImages;
    float animationTime = 0.5f;  // seconds

    /// The gauge glides there, and its star jumps. Beyond 1 it shows as full.
    void UpdateStarFill(int starIndex, float fillAmount);
    /// Whether the star is moving now.
    bool AnimateStar(int starIndex);

    FIELDS(stars, fillImages, animationTime)
    OPERATIONS(AnimateStar)

private:
    std::array<engine::Tween, count> filling_;
};

}  // namespace Kelvaro
