/*
 * Leads from a tap on a star to the store's review, to a feedback form or straight to the thanks.
 * The choice falls half a second after the tap, and every way that is completed ends in
 * `showThankYou`, which saves and reports the answer. The panels share one switch, `showOnly`.
 */
#include "app/outside/KelvaroReview.h"

#include "app/outside/Contact.h"
#include "app/outside/KelvaroAnalytics.h"
#include "app/road/Ask.h"
#include "app/road/SceneHelper.h"
#include "engine/analytics/Analytics.h"
#include "engine/device/Device.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using KAmplitude = KelvaroAnalytics::KAmplitude;

REGISTER(KelvaroReview);

void KelvaroReview::starSelected(int count) {
    constexpr int leastPleased = 3;
    // Another tap within the half second replaces the first choice.
    cancelCalls();
    highlightStars(count);
    // Counted from 0: index 3, the fourth star, leads to the store; index 2 leads to the feedback.
    callLater(count >= leastPleased  ? &KelvaroReview::sendToRateAndReview
              : Contact::isOffered() ? &KelvaroReview::showFeedback
                                     : &KelvaroReview::showThankYou,
              0.5f);
    userInputStars = count;
    KAmplitude::addUserProperty("kelvaro_review_stars", count);
}

void KelvaroReview::highlightStars(int count) {
    for (int i = 0; i < int(stars.size()); ++i)
        stars[i]->color = i <= count ? starsHighlightcolor : engine::Color();
}

void KelvaroReview::sendToRateAndReview() {
    KAmplitude::logEvent("kelvaro_review_positive");
    engine::device().askForReview();
    showThankYou();
}

void KelvaroReview::sendUsReview() {
    // The review may be gone by the time the parent has answered, hence the `Ref`.
    askParent([self = engine::Ref(this)] {
        if (!self) return;
        const std::string& text = self->inputText->text;
        KAmplitude::setUserProperty("kelvaro_review_feedback", text);
        self->showThankYou();
        SceneHelper::sendToUs(text);
    });
}

void KelvaroReview::showThankYou() {
    showOnly(thankYou);
    if (const auto& user = UserManagerScript::instance)
        user->SavePlayerData([](PData& player) { player.SetHasGivenReviewOrFeedback(true); },
                             {"hasGivenReviewOrFeedabck"}, false);
    // Kept as a number of stars, so index 4 becomes 5. The event below sends the index itself.
    engine::analytics().keepAnswers("How do you like Kelvaro?",
                                    {{"stars", userInputStars + 1}, {"better", inputText->text}});
    KAmplitude::logEvent("kelvaro_review_feedback",
                         {{"feedback", inputText->text}, {"stars", userInputStars}});
}

void KelvaroReview::showOnly(const engine::Ref<engine::SceneObject>& panel) {
    for (const auto& each : {rating, feedback, thankYou}) each->setActive(each == panel);
}

void KelvaroReview::closeReview() {
    // Otherwise a choice still waiting would open its panel or the store's review after closing.
    cancelCalls();
    object().hide();
}

}  // namespace Kelvaro
