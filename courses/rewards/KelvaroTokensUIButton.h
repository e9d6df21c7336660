#pragma once

#include <optional>

#include "engine/text/Label.h"

namespace Kelvaro {

/// Shows the player's tokens, or stars. What it shows may lag behind the balance while tokens are
/// flying to it; the balance itself is never changed here.
class KelvaroTokensUIButton : public engine::Component {
public:
    bool stars = false;               // all the player's stars in place of the tokens
    bool setTextAsUserTokens = true;  // off for a price tag, whose number is its own
    engine::Ref<engine::Label> tokenLabel;
    engine::Ref<engine::SceneObject> sign;  // the coin, where tokens land; the price on a tag; or none
    int currentTokenValue = 0;              // as shown

    /// The true balance.
    int getTokenValue() const;
    /// Shows `currentTokenValue`, which first becomes the balance if `fullyUpdateTokenValue`.
    void updateKelvaroTokensUI(bool fullyUpdateTokenValue);
    static void UpdateAllUserKelvaroTokensUI(bool fullyUpdateTokenValue);

    /// Shows that many less than the balance: they are paid, but still on their way here.
    void awaitTokens(int amount);
    /// Counts that far towards the balance, and never past it.
    void addTokens(int amount);
    /// The coin jumps and rings.
    void jingle();
    /// The tap on a price, whose tag hangs on a `StoreItem`.
    void purchaseStoreItem();
    /// The tap beside it: what the thing costs is said, and the price jumps.
    void tellPrice();
    /// Too few tokens: this flashes red, and so does the scene's own counter.
    void blinkWarningCouldNotPurchase();

    void onStart() override;

    FIELDS(stars, setTextAsUserTokens, tokenLabel, sign)
    OPERATIONS(jingle, purchaseStoreItem, tellPrice, blinkWarningCouldNotPurchase)

private:
    bool followsPlayer() const;
    void startBlinking();
    engine::Routine blink(engine::Ref<engine::Graphic> face);

    bool awaitsTokens_ = false;
    std::optional<engine::Color> originalColor_;  // from before the first blink, which a second may interrupt
};

}  // namespace Kelvaro
