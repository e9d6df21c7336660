/*
 * Shows a balance of tokens or stars, or serves as a price tag that can be tapped to buy.
 * currentTokenValue is the number on display and may differ from the balance in the record.
 * awaitTokens() lowers it and sets awaitsTokens_, addTokens() brings it back step by step, and a
 * full update ends the wait at once. Price tags keep their own label because followsPlayer() is
 * false for them.
 */
#include "courses/rewards/KelvaroTokensUIButton.h"

#include <algorithm>

#include "courses/dressup/CheckIfItemHasBeenBought.h"
#include "courses/dressup/StoreItem.h"
#include "engine/animation/Tween.h"
#include "engine/assets/Assets.h"
#include "engine/audio/AudioSource.h"
#include "engine/scene/World.h"
#include "playerdata/UserManagerScript.h"
#include "shared/Narrator.h"

namespace Kelvaro {

using namespace engine;

REGISTER(KelvaroTokensUIButton);

void KelvaroTokensUIButton::onStart() {
    if (!followsPlayer()) return;
    // While tokens are awaited, a change in the record only redraws the number held back;
    // otherwise the counter would jump to the full balance before the tokens arrive.
    auto update = [this] { updateKelvaroTokensUI(!awaitsTokens_); };
    update();
    UserManagerScript::instance->onUserRefreshed.connect(*this, update);
    UserManagerScript::instance->onProgressChanged.connect(*this, update);
}

bool KelvaroTokensUIButton::followsPlayer() const {
    return setTextAsUserTokens && tokenLabel && UserManagerScript::instance;
}

int KelvaroTokensUIButton::getTokenValue() const {
    if (!UserManagerScript::instance) return 0;
    PData& player = UserManagerScript::instance->pdata();
    return stars ? player.GetTotalStars() : player.kelvaroTokens;
}

void KelvaroTokensUIButton::updateKelvaroTokensUI(bool fullyUpdateTokenValue) {
    if (fullyUpdateTokenValue) {
        currentTokenValue = getTokenValue();
        awaitsTokens_ = false;
    }
    if (tokenLabel && UserManagerScript::instance) tokenLabel->text = std::to_string(currentTokenValue);
}

void KelvaroTokensUIButton::UpdateAllUserKelvaroTokensUI(bool fullyUpdateTokenValue) {
    for (auto* counter : world().findAll<KelvaroTokensUIButton>())
        if (counter->setTextAsUserTokens) counter->updateKelvaroTokensUI(fullyUpdateTokenValue);
}

void KelvaroTokensUIButton::awaitTokens(int amount) {
    if (!followsPlayer()) return;
    awaitsTokens_ = true;
    currentTokenValue = getTokenValue() - amount;
    updateKelvaroTokensUI(false);
}

void KelvaroTokensUIButton::addTokens(int amount) {
    if (!followsPlayer()) return;
    // The step is limited to `amount` either way, so `amount` must not be negative. With 45 shown,
    // a balance of 50 and an amount of 10, the difference of 5 is added and the wait is over; with
    // 30 shown it rises to 40 and goes on waiting.
    currentTokenValue += std::clamp(getTokenValue() - currentTokenValue, -amount, amount);
    awaitsTokens_ = currentTokenValue != getTokenValue();
    updateKelvaroTokensUI(false);
    jingle();
}

void KelvaroTokensUIButton::jingle() {
    if (sign) tween(*sign).punchScale({0.35f, 0.35f, 0}, 0.3f, 1, 0.3f);
    if (auto* sound = get<AudioSource>()) sound->play();
}

void KelvaroTokensUIButton::purchaseStoreItem() {
    auto* button = object().parent()->get<StoreItem>();
    const auto* status = object().parent()->get<CheckIfItemHasBeenBought>();
    // Rewards can't be bought, so a tap on one ends here without a warning.
    if (!button || !status || status->kelvaroStoreItemSO->itemIsAReward) return;
    if (!button->buyItem(*status->kelvaroStoreItemSO)) return blinkWarningCouldNotPurchase();
    // A full update, as the displayed number has to drop to the new balance; passing false would
    // redraw the old one.
    UpdateAllUserKelvaroTokensUI(true);
}

void KelvaroTokensUIButton::tellPrice() {
    // The label's text becomes part of the file name, so "25" looks for costs-25.ogg. If there is
    // no such recording the price still jumps.
    const std::string words = fmt::format("speech/store/costs-{}.ogg", tokenLabel->text);
    if (auto* voice = world().find<Narrator>(); voice && assets().find(words))
        voice->say(AudioClip::load(words));
    jingle();
}

void KelvaroTokensUIButton::blinkWarningCouldNotPurchase() {
    startBlinking();
    const SceneObject* named = world().findByName("KelvaroTokensButton");
    auto* balance = named ? named->get<KelvaroTokensUIButton>() : nullptr;
    // The counter may be this very object, which is blinking already.
    if (balance && balance != this) balance->startBlinking();
}

void KelvaroTokensUIButton::startBlinking() {
    // A tag colours its sign, where the price is; a counter, or a tag without a sign, colours the
    // first graphic found below it.
    const bool isTag = sign && !setTextAsUserTokens;
    auto* face = isTag ? sign->get<Graphic>() : object().getBelow<Graphic>();
    if (!face) return;
    if (!originalColor_) originalColor_ = face->color;
    // An earlier blink is stopped first, or two of them would set the colour in turn. It may have
    // stopped on red, which is why the colour is remembered only once.
    stopRoutines();
    run(blink(face));
}

Routine KelvaroTokensUIButton::blink(Ref<Graphic> face) {
    const Color warning{239 / 255.f, 98 / 255.f, 97 / 255.f};
    // Four flashes of 0.2 seconds each, ending on the original colour.
    for (int i = 0; i < 4; ++i) {
        face->color = warning;
        co_await seconds(0.1);
        face->color = *originalColor_;
        co_await seconds(0.1);
    }
}

}  // namespace Kelvaro
