/*
 * Glides a gauge to a new fill and makes its star jump, with one running tween remembered per
 * gauge.
 */
#include "wordgames/status/Stars.h"

namespace Kelvaro {

using namespace engine;

REGISTER(Stars);

void Stars::UpdateStarFill(int starIndex, float fillAmount) {
    Image& gauge = *fillImages.at(starIndex);
    Tween& filling = filling_.at(starIndex);
    // An earlier glide would go on writing fillAmount against the new one, which sets out from
    // wherever the gauge stands now.
    filling.stop();
    filling = tween(gauge).value(gauge.fillAmount, fillAmount, animationTime,
                                 [&gauge](float amount) { gauge.fillAmount = amount; });
    AnimateStar(starIndex);
}

bool Stars::AnimateStar(int starIndex) {
    return tween(*stars.at(starIndex)).punchScale({0.5f, -0.5f, 0}, animationTime).isRunning();
}

}  // namespace Kelvaro
