#pragma once

#include <string>
#include <vector>

#include "engine/ui/Box.h"

namespace Kelvaro {

class OnboardingScreen;

/// A row of boxes, each filling the screen, that slide in one after the other. While one slides, every wish
/// to move is dropped.
class OnboardingPager : public engine::Component {
public:
    using Part = engine::Ref<engine::SceneObject>;

    std::vector<engine::Ref<engine::Box>> screens;  // known by their objects' names
    int showingScreenNr = 0;
    float animateTransitionTime = 1;  // seconds
    Part screenDots;                  // a child for each screen but the first
    engine::Color dotActiveColor, dotInactiveColor;
    Part screenAccompany;  // seen on all screens but the first and the last
    Part backButton;       // seen where there is a way back to another screen
    Part nextButton;       // seen where it leads on
    Part airballoon;       // rises as the first screen is left

    void showNextScreen();
    /// To where the person came from, or else one back; never to the first screen.
    void showPreviousScreen();
    void showStartScreen();
    void skipXScreensAndThenShowNext(int screensToSkip);
    void showScreenWithName(const std::string& screenName);
    /// Raises the second screen over a later one. The next move lowers it again.
    void showVideoScreen();
    bool isAnimating() const { return animatingScreens; }

    FIELDS(screens, animateTransitionTime, screenDots, dotActiveColor, dotInactiveColor, screenAccompany,
           backButton, nextButton, airballoon)

protected:
    /// The number of screens where none has that name.
    int indexOf(const std::string& screenName) const;
    /// Stands on that screen at once, with no way to those before it.
    void beginAt(int screenNr);
    /// From below, in place of the one that is shown, whose number stays.
    void raise(int screenNr);
    void showScreenAccompany();
    void showDot();

    /// Whether a move from one screen to its neighbour passes this one by.
    virtual bool isPassedBy(const std::string& screenName) const = 0;
    /// Whether only the screen's own buttons lead on.
    virtual bool waitsForChoice(const std::string& screenName) const = 0;
    virtual void logOnboardingScreenVisited() = 0;

private:
    enum class Side { Left, Right, Below };

    OnboardingScreen* screenOnShow() const;
    bool leadsOn() const;
    bool mayLeave();
    void moveTo(int screenNr, Side from);
    engine::Routine animateScreenIn(int screenNr, Side from, bool animateCurrentScreenOut);
    void animateScreenOut(int screenNr, engine::Vec2 to);
    const std::string& nameOf(int screenNr) const { return screens.at(screenNr)->object().name; }

    int previousScreenNr = 0;     // slid out last
    int screenToMoveNextOut = 0;  // is on show
    int modallyPresentedScreen = -1;
    int earliestScreenNr_ = 1;  // that one can go back to
    bool animatingScreens = false;
};

}  // namespace Kelvaro
