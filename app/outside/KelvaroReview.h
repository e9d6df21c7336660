#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "engine/ui/Image.h"
#include "engine/ui/forms/InputField.h"

namespace Kelvaro {

/// Asks a parent how they like the app. Who likes it is led to the store's review. Anybody else is asked what
/// could be better, for a mail, if there is somebody to write to.
class KelvaroReview : public engine::Component {
public:
    std::vector<engine::Ref<engine::Image>> stars;
    engine::Color starsHighlightcolor;
    engine::Ref<engine::SceneObject> rating, feedback, thankYou;  // one is shown at a time
    engine::Ref<engine::InputField> inputText;
    int userInputStars = 0;

    /// `count` is the star's index: 0 for one star.
    void starSelected(int count);
    void showRating() { showOnly(rating); }
    void showFeedback() { showOnly(feedback); }
    void sendToRateAndReview();
    void sendUsReview();
    void closeReview();

    void onStart() override { showRating(); }

    FIELDS(stars, starsHighlightcolor, rating, feedback, thankYou, inputText)
    OPERATIONS(starSelected, showRating, sendUsReview, closeReview)

private:
    void highlightStars(int count);
    void showThankYou();
    void showOnly(const engine::Ref<engine::SceneObject>& panel);
};

}  // namespace Kelvaro
