// The small components behind the buttons of the story screen.

#include "wordgames/story/CharacterStoryManager.h"

namespace Kelvaro {

// Defined here because CharacterStoryManager.h itself includes SelectCell.h, which therefore can't
// include the manager.
void SelectCell::Select() { CharacterStoryManager::Instance().OnSelect(*this); }
REGISTER(SelectCell);

// Hands the manager another story without starting it. This belongs before the first question: the
// manager looks into its story data anew at each step, and the question index isn't set back here.
class SelectStory : public engine::Component {
public:
    engine::Ref<CharacterStoryDataSO> storyData;
    engine::Ref<CharacterStoryManager> manager;

    void SetGameManagerStory() { manager->characterStoryData = storyData; }

    FIELDS(storyData, manager)
    OPERATIONS(SetGameManagerStory)
};
REGISTER(SelectStory);

/// Shows one of its pictures somewhere.
class SelectGeneric : public engine::Component {
public:
    engine::Ref<engine::Image> SelectedImg;
    std::vector<std::shared_ptr<engine::Picture>> images;

    void SelectItem(int index) {
        // Any other index leaves the picture as it is; with 4 images, 0 to 3 count.
        if (index >= 0 && index < std::ssize(images)) SelectedImg->picture = images[index];
    }

    FIELDS(SelectedImg, images)
    OPERATIONS(SelectItem)
};
REGISTER(SelectGeneric);

// The two lists are independent: Show doesn't undo Hide. Swapping one object for another takes
// both calls.
class ShowHideButton : public engine::Component {
public:
    std::vector<engine::Ref<engine::SceneObject>> objectsToShow, objectsToHide;

    void Show() {
        for (const auto& other : objectsToShow) other->show();
    }
    void Hide() {
        for (const auto& other : objectsToHide) other->hide();
    }

    FIELDS(objectsToShow, objectsToHide)
    OPERATIONS(Show, Hide)
};
REGISTER(ShowHideButton);

}  // namespace Kelvaro
