#pragma once

#include "challenges/steps/JChallenge.h"
#include "engine/ui/Box.h"

namespace Kelvaro {

/// The shelf at the lower edge, from which the child takes things. It rests out of sight, and carries
/// one of its layouts at a time. The gauges of the stars slide by it as well.
class JShelf : public engine::Component {
public:
    static constexpr engine::Color rightTint{98 / 255.f, 178 / 255.f, 145 / 255.f};
    static constexpr engine::Color wrongTint{236 / 255.f, 92 / 255.f, 90 / 255.f};
    static constexpr engine::Color hintTint{1, 198 / 255.f, 11 / 255.f};

    engine::Ref<engine::SceneObject> threeItems, fiveItems, formsShelf, wordbook, questionsYesNo;
    engine::Ref<engine::SceneObject>
        extraShelf;                       // in the picture: placed words wait there for the round's end
    engine::Ref<engine::Box> goToObject;  // anchored as the shelf is
    engine::Ref<engine::Box> starsGO, starsGOOnScreen, starsGoOffScreen;

    /// Comes on screen with that layout and no other.
    void offer(engine::SceneObject& layout);
    engine::SceneObject& layoutFor(const JChallenge& challenge) const;
    /// Deals the challenge's items to the slots in a random order, and hides the slots that are left.
    static void fill(engine::SceneObject& layout, const JChallenge& challenge, bool isCounting);

    void animateShelfOnScreen();
    void animateShelfOffScreen();
    void animateStarsOnScreen();
    void animateStarsOffScreen();

    void onCreate() override { startPosition = get<engine::Box>()->position; }

    FIELDS(threeItems, fiveItems, formsShelf, wordbook, questionsYesNo, extraShelf, goToObject, starsGO,
           starsGOOnScreen, starsGoOffScreen)

private:
    engine::Vec2 startPosition{0};
};

}  // namespace Kelvaro
