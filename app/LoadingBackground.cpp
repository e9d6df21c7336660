/*
 * Runs an endless slide show over `backgrounds`. It starts at a random picture, and a single
 * routine fades each one in and out before moving to the next, so two are never faded at once.
 */
#include "app/LoadingBackground.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"

namespace Kelvaro {

REGISTER(LoadingBackground);

void LoadingBackground::onStart() {
    if (backgrounds.empty()) return;
    showingBackgroundNr = engine::Random::whole(0, int(backgrounds.size()) - 1);
    run(showOneByOne());
}

engine::Routine LoadingBackground::showOneByOne() {
    while (true) {
        const auto background = backgrounds[showingBackgroundNr];
        co_await fade(background, 0, 1);
        co_await fade(background, 1, 0);
        background->object().hide();
        // Wraps around: with three pictures, number 2 is followed by (2 + 1) % 3 = 0.
        showingBackgroundNr = (showingBackgroundNr + 1) % int(backgrounds.size());
    }
}

engine::Routine LoadingBackground::fade(engine::Ref<engine::Graphic> background, float from, float to) {
    constexpr float duration = 3;  // seconds
    // Set before the picture is shown, or it would flash up with its old alpha.
    background->color.a = from;
    background->object().show();
    for (float time = 0; time < duration; time += engine::Time::delta) {
        background->color.a = glm::mix(from, to, time / duration);
        co_await engine::nextFrame();
    }
    // The loop ends before the mix reaches `to` exactly, so the end value is set here.
    background->color.a = to;
}

}  // namespace Kelvaro
