/*
 * Moves a row of full-screen boxes by sliding their anchors. Requests for the next, the previous
 * or a named screen pick a target number and hand it to moveTo, which lowers a raised screen if
 * there is one and otherwise starts animateScreenIn. showingScreenNr is the step used for counting
 * and logging, screenToMoveNextOut the box on show; the two differ after raise(). animatingScreens
 * drops further moves until the incoming slide ends.
 */
#include "accounts/onboarding/OnboardingPager.h"

#include "accounts/onboarding/OnboardingScreen.h"
#include "engine/animation/Tween.h"
#include "engine/ui/Graphic.h"

namespace Kelvaro {

using engine::Vec2;

namespace {

/// In screen widths and heights from the middle, so that it holds for any window.
void placeScreen(engine::Box& screen, Vec2 offset) {
    // An offset of (1, 0) gives anchors from (1, 0) to (2, 1), one whole screen to the right; (0,
    // 0) fills the view.
    screen.anchorMin = offset;
    screen.anchorMax = offset + Vec2(1);
}

engine::Tween slideScreen(engine::Box& screen, Vec2 to, float seconds) {
    auto place = [&screen, from = screen.anchorMin, to](float t) {
        placeScreen(screen, glm::mix(from, to, t));
    };
    return engine::tween(screen).value(0.f, 1.f, seconds, place).ease(engine::Ease::InOutSine);
}

}  // namespace

// Where to

void OnboardingPager::showNextScreen() { skipXScreensAndThenShowNext(0); }

void OnboardingPager::skipXScreensAndThenShowNext(int screensToSkip) {
    const int last = int(screens.size()) - 1;
    int target = showingScreenNr + screensToSkip + 1;
    // mayLeave() comes last because a screen's leave() may begin to finish something, which only a
    // move that can happen should set off. With a raised screen the target may lie past the end,
    // as moveTo then only lowers that screen.
    if (animatingScreens || (target > last && modallyPresentedScreen < 0) || !leadsOn() || !mayLeave())
        return;
    while (target < last && isPassedBy(nameOf(target))) ++target;
    moveTo(target, Side::Right);
}

void OnboardingPager::showScreenWithName(const std::string& screenName) {
    const int target = indexOf(screenName);
    if (animatingScreens || target == std::ssize(screens) || target == screenToMoveNextOut) return;
    moveTo(target, Side::Right);
}

void OnboardingPager::showPreviousScreen() {
    if (animatingScreens || showingScreenNr <= earliestScreenNr_) return;
    if (auto* screen = screenOnShow(); screen && !screen->goBack()) return;
    // After a jump from 2 to 5 this goes back to 2; then previousScreenNr is 5, so the next step
    // back aims at 1.
    int target = previousScreenNr < showingScreenNr ? previousScreenNr : showingScreenNr - 1;
    while (target > earliestScreenNr_ && isPassedBy(nameOf(target))) --target;
    moveTo(target, Side::Left);
}

void OnboardingPager::showStartScreen() {
    if (!animatingScreens && showingScreenNr > 0) moveTo(0, Side::Left);
}

void OnboardingPager::showVideoScreen() {
    if (animatingScreens || showingScreenNr <= 1 || modallyPresentedScreen >= 0) return;
    run(animateScreenIn(1, Side::Below, /*animateCurrentScreenOut=*/false));
}

void OnboardingPager::raise(int screenNr) {
    if (!animatingScreens && screenNr != screenToMoveNextOut)
        run(animateScreenIn(screenNr, Side::Below, true));
}

void OnboardingPager::beginAt(int screenNr) {
    screens.at(showingScreenNr)->object().hide();
    // Setting all four blocks the way back: showingScreenNr equals earliestScreenNr_, so
    // showPreviousScreen returns at once.
    showingScreenNr = previousScreenNr = screenToMoveNextOut = earliestScreenNr_ = screenNr;
    screens.at(screenNr)->object().show();
}

int OnboardingPager::indexOf(const std::string& screenName) const {
    int index = 0;
    while (index < std::ssize(screens) && nameOf(index) != screenName) ++index;
    return index;
}

/// None where it does nothing but stand there, or lies below another one.
OnboardingScreen* OnboardingPager::screenOnShow() const {
    return modallyPresentedScreen < 0 ? screens.at(screenToMoveNextOut)->get<OnboardingScreen>() : nullptr;
}

bool OnboardingPager::leadsOn() const {
    return modallyPresentedScreen >= 0 || !waitsForChoice(nameOf(screenToMoveNextOut));
}

bool OnboardingPager::mayLeave() {
    auto* screen = screenOnShow();
    return !screen || screen->leave();
}

// How

void OnboardingPager::moveTo(int screenNr, Side from) {
    constexpr float balloonWay = 1000, balloonTime = 3;  // canvas units, seconds
    if (modallyPresentedScreen >= 0) {
        // The number asked for is ignored here. The index is cleared before the buttons are set,
        // since leadsOn() would otherwise still see a raised screen.
        animateScreenOut(std::exchange(modallyPresentedScreen, -1), {0, -1});
        return showScreenAccompany();
    }
    if (showingScreenNr == 0 && airballoon)
        engine::tween(*airballoon).moveBy({0, balloonWay, 0}, balloonTime);
    showingScreenNr = screenNr;
    // After raise(4) over 3, a step on also gives 4: only the number and the log change then, as
    // that box is already on show.
    if (screenNr != screenToMoveNextOut) run(animateScreenIn(screenNr, from, true));
    logOnboardingScreenVisited();
}

engine::Routine OnboardingPager::animateScreenIn(int screenNr, Side from, bool animateCurrentScreenOut) {
    constexpr float timeToAppear = 0.15f;  // seconds
    const Vec2 entry = from == Side::Below ? Vec2(0, -1) : Vec2(from == Side::Left ? -1 : 1, 0);
    animatingScreens = true;
    engine::Box& screen = *screens.at(screenNr);
    // Moved out of view before it is shown, or it could appear for a moment where it last stood.
    placeScreen(screen, entry);
    screen.object().setSiblingIndex(screen.object().parent()->childCount() - 1);
    screen.object().show();
    if (auto* own = screen.get<OnboardingScreen>()) own->slideIn();
    co_await engine::seconds(timeToAppear);

    if (animateCurrentScreenOut) {
        previousScreenNr = std::exchange(screenToMoveNextOut, screenNr);
        // The old screen leaves the opposite way: a new one from the right, at (1, 0), pushes it
        // to (-1, 0).
        animateScreenOut(previousScreenNr, -entry);
    } else {
        modallyPresentedScreen = screenNr;
    }
    // Must follow the changes of index above, which leadsOn() reads to set the next button.
    showScreenAccompany();
    showDot();
    co_await slideScreen(screen, Vec2(0), animateTransitionTime);
    animatingScreens = false;
}

void OnboardingPager::animateScreenOut(int screenNr, Vec2 to) {
    engine::Box& screen = *screens.at(screenNr);
    slideScreen(screen, to, animateTransitionTime).then([&screen] { screen.object().hide(); });
}

void OnboardingPager::showScreenAccompany() {
    if (screenAccompany)
        screenAccompany->setActive(showingScreenNr > 0 && showingScreenNr + 1 < std::ssize(screens));
    if (backButton) backButton->setActive(showingScreenNr > earliestScreenNr_);
    if (nextButton) nextButton->setActive(leadsOn());
}

/// One that is hidden leaves its screen to the next.
void OnboardingPager::showDot() {
    const int count = screenDots ? screenDots->childCount() : 0;
    // The first screen has no dot, so it gives -1 and lights none; screen 3 starts at dot 2 and
    // takes dot 3 if 2 is hidden.
    int shown = showingScreenNr - 1;
    while (shown >= 0 && shown < count && !screenDots->child(shown)->isActive()) ++shown;
    for (int dot = 0; dot < count; ++dot)
        screenDots->child(dot)->get<engine::Graphic>()->color =
            dot == shown ? dotActiveColor : dotInactiveColor;
}

}  // namespace Kelvaro
