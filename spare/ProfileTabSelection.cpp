/*
 * Keeps one tab of several open: its object is active, its background enabled, and its button
 * can't be pressed again until another tab is chosen.
 */
#include "engine/ui/Button.h"

namespace Kelvaro {

/// A plain bar of tabs; its three lists go together by index.
class ProfileTabSelection : public engine::Component {
public:
    std::vector<engine::Ref<engine::Button>> tabButton;
    std::vector<engine::Ref<engine::Graphic>> backgrounds;
    std::vector<engine::Ref<engine::SceneObject>> tabs;
    int currentSelected = 0;

    void UpdateSelection(int button) {
        currentSelected = button;
        for (int i = 0; i < std::ssize(tabs); ++i) {
            // `at` throws past the end, so the buttons and backgrounds must be at least as many as
            // the tabs.
            tabButton.at(i)->interactable = i != button;
            backgrounds.at(i)->setEnabled(i == button);
            tabs[i]->setActive(i == button);
        }
    }

    void onStart() override { UpdateSelection(0); }

    FIELDS(tabButton, backgrounds, tabs)
    OPERATIONS(UpdateSelection)
};
REGISTER(ProfileTabSelection);

}  // namespace Kelvaro
