#include "engine/scene/Component.h"

namespace Kelvaro {

/// Shows one page of the survey at a time.
class SurveyNavigationScript : public engine::Component {
public:
    std::vector<engine::Ref<engine::SceneObject>> pages;

    void NavigationChoice(int choice) {
        if (choice < 0 || choice >= std::ssize(pages)) return;
        for (int i = 0; i < std::ssize(pages); ++i) pages[i]->setActive(i == choice);
    }

    FIELDS(pages)
    OPERATIONS(NavigationChoice)
};
REGISTER(SurveyNavigationScript);

}  // namespace Kelvaro
