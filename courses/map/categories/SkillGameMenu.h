#pragma once

#include <optional>
#include <vector>

#include "courses/map/LevelLocationScript.h"
#include "courses/map/MapManagerScript.h"
#include "courses/map/categories/SkillGameSelectionItem.h"

namespace Kelvaro {

/// What a map in categories opens on: a button for each, the course's stars, its jam and its key. The map
/// fills it in, and does the navigating.
class SkillGameMenu : public engine::Component {
public:
    engine::Ref<MapManagerScript> mapManager;
    std::vector<engine::Ref<SkillGameSelectionItem>> skillGameButtons;
    std::vector<SkillGameItem> skillGameItems;  // in the order of the map's holders

    engine::Ref<engine::ProgressBar> totalProgressBar;
    engine::Ref<engine::Label> totalStars, courseNameObject;
    engine::Ref<engine::SceneObject> homeButton, buttonCanvas, background;  // seen with the menu
    engine::Ref<engine::SceneObject> backButton;                            // seen in a category
    engine::Ref<LevelLocationScript> keyGO, jamGO;

    /// Shows it on the button of its kind.
    void UpdateButton(const SkillGameItem& item);
    void UpdateTotalProgress();
    void CategoryButtonsActive(bool state);
    /// The name of that category, or of the course.
    void UpdateLocationIndicator(std::optional<int> category);
    /// The key is there for whoever has a star in every category.
    void updateKey();

    void CallForCategory(int cat) { mapManager->NavigateToCategory(cat); }
    void CallForJam() { mapManager->NavigateToJam(*jamGO); }
    void BackToSelection() { mapManager->NavigateBack(); }
    /// Says again what to do here.
    void remind();
    void openKey();

    void onStart() override;

    FIELDS(mapManager, skillGameButtons, totalProgressBar, totalStars, courseNameObject, homeButton,
           buttonCanvas, background, backButton, keyGO, jamGO)
    OPERATIONS(CallForCategory, CallForJam, BackToSelection, remind, openKey)

private:
    /// What is left to do here, as a phrase of the map's guide.
    std::string nextStep() const;
    SkillGameSelectionItem* buttonFor(const SkillGameItem& item) const;
};

}  // namespace Kelvaro
