/*
 * Shows a category's stars as text, bar and badge, and lets the button grow from nothing, with
 * length and delay both taken from one offset.
 */
#include "courses/map/categories/SkillGameSelectionItem.h"

#include <fmt/format.h>

#include "app/localization/KelvaroLocalizedText.h"
#include "engine/animation/Tween.h"

namespace Kelvaro {

using namespace engine;

REGISTER(SkillGameSelectionItem);

void SkillGameSelectionItem::UpdateButtonContent(const SkillGameItem& item) {
    skillGameProperties = item;
    starStatus->text = fmt::format("{} / {}", item.starsCollected, item.starsAvailable);
    KelvaroLocalizedText::write(*typeLabel, typeLabel->text, item.displayName);
    // The max avoids a division by zero: 0 of 0 gives 0, 6 of 24 gives 0.25.
    progressBar->value = float(item.starsCollected) / float(std::max(item.starsAvailable, 1));
    const bool hasAll = item.starsCollected == item.starsAvailable;
    threeStarBadge->color.a = hasAll ? 1 : 0.25f;
    threeStarBadge->get<Shadow>()->setEnabled(hasAll);
}

void SkillGameSelectionItem::OnWakeAnimation(float timeOffset) {
    // An offset of -0.6 gives 0.4 seconds of growth after a wait of 0.2.
    const float time = timeOffset + 1;
    transform().setLocalScale({0, 0, 1});
    tween(*this).scaleTo(1, time).ease(Ease::OutBack).delay(time / 2);
}

}  // namespace Kelvaro
