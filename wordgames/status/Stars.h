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
    int currentStars = 0;        // rounds that were won, as far as there are stars for them

    /// The gauge glides there, and its star jumps. Beyond 1 it shows as full.
    void UpdateStarFill(int starIndex, float fillAmount);
    /// Notes how many rounds were won. That changes nothing on the screen.
    void ShowStars(int newStarCount) {
        if (newStarCount <= std::ssize(stars)) currentStars = newStarCount;
    }
    /// Whether the star is moving now.
    bool AnimateStar(int starIndex);

    FIELDS(stars, fillImages, animationTime)
    OPERATIONS(AnimateStar)

private:
    std::array<engine::Tween, count> filling_;
};

}  // namespace Kelvaro
