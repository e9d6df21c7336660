/*
 * Fades through the pictures in an endless routine, beginning with the number that `onCreate` has
 * drawn. The routine divides by the number of pictures, so it is only started where there are
 * some.
 */
#include "app/road/LoadingBackground.h"

#include "engine/animation/Tween.h"
#include "engine/core/Random.h"

namespace Kelvaro {

REGISTER(LoadingBackground);

void LoadingBackground::onCreate() {
    if (!backgrounds.empty()) showingBackgroundNr = engine::Random::whole(0, int(backgrounds.size()) - 1);
}

void LoadingBackground::onEnable() {
    if (!backgrounds.empty()) run(showOneByOne());
}

engine::Routine LoadingBackground::showOneByOne() {
    constexpr float duration = 3;  // seconds
    float alpha = 1;               // nobody waits for the first one to appear
    while (true) {
        const auto background = backgrounds[std::size_t(showingBackgroundNr)];
        // The first round gets 1 and fades from 1 to 1, so its picture is there at once. Every
        // later round gets 0.
        background->color.a = std::exchange(alpha, 0.f);
        background->object().show();
        co_await tween(*background).fadeTo(1, duration).fadeTo(0, duration);
        background->object().hide();
        showingBackgroundNr = (showingBackgroundNr + 1) % int(backgrounds.size());
    }
}

}  // namespace Kelvaro
