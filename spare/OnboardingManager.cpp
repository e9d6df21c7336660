#include "app/road/SceneHelper.h"
#include "engine/animation/Tween.h"
#include "engine/text/Label.h"
#include "engine/ui/Box.h"

namespace Kelvaro {

/// The plain form of the first-run screens: one strip of pages, and one button.
class OnboardingManager : public engine::Component {
public:
    int page = 0;
    std::vector<float> pagesXPositions;  // where the strip stands for each
    engine::Ref<engine::Box> strip;
    engine::Ref<engine::SceneObject> nextButton;

    void scrollToNextPage() {
        const int last = int(pagesXPositions.size()) - 1;
        if (page >= last) return object().getOrAdd<SceneHelper>().finishedOnboardingWithNoThanks();
        engine::tween(*strip).moveToAnchored({pagesXPositions[++page], strip->position.y}, 0.4f);
        if (page == last) nextButton->getBelow<engine::Label>()->text = "Start";
    }

    FIELDS(pagesXPositions, strip, nextButton)
    OPERATIONS(scrollToNextPage)
};
REGISTER(OnboardingManager);

}  // namespace Kelvaro
