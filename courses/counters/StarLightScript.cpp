#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/graphics/Drawable.h"

namespace Kelvaro {

/// Lets the picture of its object twinkle.
class StarLightScript : public engine::Component {
public:
    float brightTimer = 0;                  // seconds from dark to fully bright; 0: by chance
    float randomBrightTimerUpperLimit = 6;  // seconds, after which it begins to dim again

    void onStart() override {
        constexpr float least = 0.01f;  // it divides
        if (brightTimer == 0) brightTimer = engine::Random::real(least, randomBrightTimerUpperLimit);
        brightTimerTicking = brightTimer;
    }

    void onFixedStep() override {
        if (brightTimerTicking < 0.1f * randomBrightTimerUpperLimit) countingDown = false;
        if (brightTimerTicking > randomBrightTimerUpperLimit) countingDown = true;
        brightTimerTicking += countingDown ? -engine::Time::fixedDelta : engine::Time::fixedDelta;
        if (auto* picture = get<engine::Drawable>())
            picture->color.a = std::min(brightTimerTicking / brightTimer, 1.f);
    }

    FIELDS(brightTimer, randomBrightTimerUpperLimit)

private:
    float brightTimerTicking = 0;
    bool countingDown = true;
};
REGISTER(StarLightScript);

}  // namespace Kelvaro
