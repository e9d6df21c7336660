/*
 * Holds the actions of menu buttons: switching objects on and off, opening scenes, scrolling a
 * view, copying faces and choosing a player. Each action works on its own few of the Refs, so a
 * button needs only those set that its action uses. Scrolling is the one that lasts: it stores a
 * step, which onFrame applies until the step is set back to 0.
 */
#include "app/GameManagerScript.h"
#include "app/road/SceneManager.h"
#include "challenges/profiles/CharacterProfileButton.h"
#include "engine/ui/forms/ScrollView.h"

namespace Kelvaro {

using namespace engine;

/// What the buttons on the screens around the picture challenges do.
class ButtonScript : public Component {
public:
    Ref<SceneObject> objectToUse, objectToShowOrHide;
    std::vector<Ref<SceneObject>> extraObjectsToUse;
    Ref<ScrollView> scrollviewToScroll;
    float scrollStepHorizontal = 0;  // a share of the whole way, each frame

    void showOrHideGO() { objectToShowOrHide->toggle(); }
    // The extras get the opposite of what objectToShowOrHide is at this moment, so the order with
    // showOrHideGO matters: called after it has hidden the object, this shows the extras.
    void showOrHideAllExtraGOs() {
        for (const auto& extra : extraObjectsToUse)
            if (extra) extra->setActive(!objectToShowOrHide->isActive());
    }
    // Pairs the children by index. Those beyond the shorter of the two lists stay as they are.
    void enableDisableSameChildrenOnObjectAsThisObject() {
        for (int i = 0; i < std::min(object().childCount(), objectToUse->childCount()); ++i)
            object().child(i)->setActive(objectToUse->child(i)->isActive());
    }

    /// "LevelSelection" means the map of the course here.
    void goToScene(const std::string& sceneName) {
        // JScene takes this flag as it starts, so one left on would open the next picture for
        // browsing.
        if (JUserManager::Instance) JUserManager::Instance->wordBook = false;
        const auto& game = GameManagerScript::instance;
        // Without a game or a course there is no map to go to, and the scene is opened by its
        // name.
        if (sceneName != "LevelSelection" || !game || !game->kelvaroCourse) return openScene(sceneName);
        game->goToSpecificLevel = game->kelvaroCourse->scene;
        game->goToSelectedLevel();
    }
    void goToSceneWordbook(const std::string& sceneName) {
        if (JUserManager::Instance) JUserManager::Instance->wordBook = true;
        openScene(sceneName);
    }
    /// Just that scene, without the loading scene in between.
    void openScene(const std::string& sceneName) { SceneManagement::SceneManager::LoadScene(sceneName); }

    // A step of 0.02 crosses the whole way in 50 frames, a negative one goes back, and 0 stops.
    void scrollViewSetHorizontalStep(float step) { scrollStepHorizontal = step; }
    void onFrame() override {
        if (scrollStepHorizontal == 0) return;
        const float position = scrollviewToScroll->horizontalPosition() + scrollStepHorizontal;
        scrollviewToScroll->setHorizontalPosition(std::clamp(position, 0.f, 1.f));
    }

    /// `objectToUse` takes on this face.
    void changeUIImageAndChildrenUIIMagesToSelf() {
        copyPicture(object(), *objectToUse);
        for (int i = 0; i < std::min(object().childCount(), objectToUse->childCount()); ++i)
            copyPicture(*object().child(i), *objectToUse->child(i));
        // The skins go along, so that a later choice of skin on objectToUse picks from the new
        // face.
        objectToUse->get<CharacterProfileButton>()->profileImages =
            get<CharacterProfileButton>()->profileImages;
    }
    /// The faces take on that skin.
    void setProfileImageOfSelectedObjectChildren(int profileNr) {
        // Each face needs an Image and a CharacterProfileButton, and profileNr must be an index
        // into its profileImages.
        const auto change = [&](const SceneObject& face) {
            face.get<Image>()->picture = face.get<CharacterProfileButton>()->profileImages.at(profileNr);
        };
        for (const auto& face : objectToUse->children()) change(*face);
        for (const auto& face : extraObjectsToUse) change(*face);
    }
    void selectNewUser() {
        if (!JUserManager::Instance) return;
        JUserManager::Instance->selectUser(get<CharacterProfileButton>()->playerNr);
        JUserManager::Instance->checkIfAllFoldersForUserExists();
    }

    FIELDS(objectToUse, objectToShowOrHide, extraObjectsToUse, scrollviewToScroll)
    OPERATIONS(showOrHideGO, showOrHideAllExtraGOs, enableDisableSameChildrenOnObjectAsThisObject, goToScene,
               goToSceneWordbook, openScene, scrollViewSetHorizontalStep,
               changeUIImageAndChildrenUIIMagesToSelf, setProfileImageOfSelectedObjectChildren, selectNewUser)

private:
    // A pair in which either side has no Image is passed over.
    static void copyPicture(const SceneObject& from, const SceneObject& to) {
        if (from.get<Image>() && to.get<Image>()) to.get<Image>()->picture = from.get<Image>()->picture;
    }
};
REGISTER(ButtonScript);

}  // namespace Kelvaro
