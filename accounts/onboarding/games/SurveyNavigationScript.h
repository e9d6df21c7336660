#pragma once

#include <vector>

#include "engine/scene/SceneObject.h"

namespace Kelvaro {

/// Shows one page of the survey at a time.
class SurveyNavigationScript : public engine::Component {
public:
    std::vector<engine::Ref<engine::SceneObject>> pages;

    void NavigationChoice(int choice);
    bool isOnFirstPage() const { return pages.empty() || pages.front()->isActive(); }

    FIELDS(pages)
    OPERATIONS(NavigationChoice)
};

}  // namespace Kelvaro
