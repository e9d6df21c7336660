#pragma once

#include <string>

#include "engine/text/Label.h"
#include "engine/ui/Image.h"
#include "engine/ui/forms/ProgressBar.h"

namespace Kelvaro {

/// The figures of one category.
struct SkillGameItem {
    enum class skillGameType { Instrument = 0, Piano = 1, Melody = 2, Rhythm = 3 };

    skillGameType gameType = skillGameType::Instrument;
    int starsAvailable = 0, starsCollected = 0;
    std::string displayName;  // a key of the dictionary
};

/// The button of one category.
class SkillGameSelectionItem : public engine::Component {
public:
    engine::Ref<engine::Label> typeLabel, starStatus;
    engine::Ref<engine::ProgressBar> progressBar;
    engine::Ref<engine::Image> threeStarBadge;  // with a `Shadow`
    SkillGameItem::skillGameType gameButtonType = SkillGameItem::skillGameType::Instrument;
    SkillGameItem skillGameProperties;  // as last shown

    void UpdateButtonContent(const SkillGameItem& item);
    /// Grows in; the later, the slower.
    void OnWakeAnimation(float timeOffset);

    FIELDS(typeLabel, starStatus, progressBar, threeStarBadge, gameButtonType)
    OPERATIONS(OnWakeAnimation)
};

}  // namespace Kelvaro
