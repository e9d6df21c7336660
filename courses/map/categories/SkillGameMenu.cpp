/*
 * Draws a category map's opening screen from what it is given and sends taps on to the map.
 * Categories arrive one at a time through UpdateButton, which also collects them in a list. The
 * key's state and a category's title are worked out from that list, so it has to be filled first.
 * The guide's hint depends in turn on the key's state.
 */
#include "courses/map/categories/SkillGameMenu.h"

#include "app/GameManagerScript.h"
#include "app/localization/KelvaroLocalizedText.h"
#include "courses/content/CourseProgress.h"
#include "courses/map/PlayerIconMovementScript.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;

REGISTER(SkillGameMenu);

void SkillGameMenu::onStart() {
    keyGO->onChosen.connect(*this, [this] { openKey(); });
    keyGO->onRefused.connect(*this, [this] { mapManager->playerIcon->guide->say("key-locked"); });
    jamGO->onChosen.connect(*this, [this] { CallForJam(); });
    jamGO->setState(LevelLocationScript::State::Played);
    // The exchange hands over the old value, so the buttons get -0.6, -0.5, -0.4 and so on, and
    // each grows in a little later and slower than the one before.
    float timeOffset = -0.6f;
    for (const auto& button : skillGameButtons)
        button->OnWakeAnimation(std::exchange(timeOffset, timeOffset + 0.1f));
}

SkillGameSelectionItem* SkillGameMenu::buttonFor(const SkillGameItem& item) const {
    for (const auto& button : skillGameButtons)
        if (button->gameButtonType == item.gameType) return button.get();
    return nullptr;
}

void SkillGameMenu::UpdateButton(const SkillGameItem& item) {
    if (auto* button = buttonFor(item)) button->UpdateButtonContent(item);
    // An item without a button is listed all the same, because a category's number is its place in
    // this list.
    skillGameItems.push_back(item);
}

void SkillGameMenu::UpdateTotalProgress() {
    const CourseProgress progress(*mapManager->kelvaroCourse, userManager().pdata());
    totalStars->text = progress.starsText();
    totalProgressBar->value = progress.share();
}

void SkillGameMenu::CategoryButtonsActive(bool state) {
    for (const auto& part : {homeButton, buttonCanvas, background}) part->setActive(state);
    backButton->setActive(!state);
    if (state) mapManager->playerIcon->guide->hint(nextStep());
}

std::string SkillGameMenu::nextStep() const {
    // A key that is ready to be fetched is named before anything else, even in a finished course.
    if (keyGO->state() == LevelLocationScript::State::Playable) return "key-ready";
    const CourseProgress progress(*mapManager->kelvaroCourse, userManager().pdata());
    return progress.isFinished() ? "finished" : "categories";
}

void SkillGameMenu::remind() { mapManager->playerIcon->guide->say(nextStep()); }

void SkillGameMenu::UpdateLocationIndicator(std::optional<int> category) {
    const std::string& title = mapManager->kelvaroCourse->title;
    if (!category) return KelvaroLocalizedText::write(*courseNameObject, title, title);
    const SkillGameItem& item = skillGameItems.at(*category);
    // Without a button of that kind the old title stays.
    if (const auto* button = buttonFor(item))
        KelvaroLocalizedText::write(*courseNameObject, button->typeLabel->text, item.displayName);
}

void SkillGameMenu::updateKey() {
    using enum LevelLocationScript::State;
    const auto& key = keyGO->kelvaroLevel = mapManager->kelvaroCourse->jamKey;
    keyGO->object().setActive(bool(key));
    if (!key) return;
    // One star is enough in a category, and one with no stars to give doesn't hold the key back.
    // An empty list would pass as earned.
    const bool isEarned =
        GameManagerScript::_openMode || std::ranges::all_of(skillGameItems, [](const auto& item) {
            return item.starsCollected > 0 || item.starsAvailable == 0;
        });
    keyGO->UpdateLevelInfo();
    // A key already collected stays Played, whatever the stars say now.
    keyGO->setState(userManager().pdata().HasCollectedKey(key->keyID) ? Played
                    : isEarned                                        ? Playable
                                                                      : Locked);
}

void SkillGameMenu::openKey() { mapManager->playerIcon->openKey(*keyGO); }

}  // namespace Kelvaro
