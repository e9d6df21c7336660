/*
 * Gathers what a new profile needs from the widgets of one window and has `JUserManager` create
 * it. Choosing a face or skin only stores its number, and the hair's colour lives in the tinted
 * image itself, so nothing reaches the manager until `createNewUser` reads it all at once.
 */
#include "challenges/profiles/JUserManager.h"
#include "engine/ui/forms/ColorPicker.h"
#include "engine/ui/forms/InputField.h"
#include "shared/PersonName.h"

namespace Kelvaro {

using namespace engine;

/// The face and skin that are chosen in the window for a new profile.
class JTrackNewUserSelection : public Component {
public:
    int userProfileSelectionNr = 0, userProfileSkinSelection = 0;

    void setUserProfileSelectionNr(int newSelectionNr) { userProfileSelectionNr = newSelectionNr; }
    void setUserProfileSkinSelection(int newSkinSelection) { userProfileSkinSelection = newSkinSelection; }

    OPERATIONS(setUserProfileSelectionNr, setUserProfileSkinSelection)
};
REGISTER(JTrackNewUserSelection);

/// Tints the image of its object as a `ColorPicker` says.
class ColorChangeReciever : public Component {
public:
    void OnColorChange(Vec3 hsb) {
        if (auto* image = get<Image>()) image->color = colorFromHsb(hsb);
    }

    OPERATIONS(OnColorChange)
};
REGISTER(ColorChangeReciever);

class JCreateNewUserButton : public Component {
public:
    Ref<InputField> newUserTextInputField;
    Ref<JTrackNewUserSelection> playerProfile;
    Ref<Image> playerProfileHair;
    Ref<SceneObject> dialogBoxWindow;  // says that the name can't be used
    Ref<SceneObject> createNewProfileWindow;

    void createNewUser() {
        // The hair's alpha is stored as 255 for opaque, whatever the image has;
        // `CharacterProfileButton::show` caps it to 1 when it tints the hair.
        constexpr float opaqueInFiles = 255;
        const auto& manager = JUserManager::Instance;
        if (!manager) return;
        const std::string name = cleanName(newUserTextInputField->text);
        // A name is refused if it makes no folder, if another profile has it, or if its folder
        // already holds files. The window stays open then, so that another name can be entered.
        if (!manager->isFreeName(name)) return dialogBoxWindow->show();
        manager->createNewUserWithUserName(name, playerProfile->userProfileSelectionNr,
                                           playerProfileHair->color.withAlpha(opaqueInFiles),
                                           playerProfile->userProfileSkinSelection);
        createNewProfileWindow->hide();
    }

    FIELDS(newUserTextInputField, playerProfile, playerProfileHair, dialogBoxWindow, createNewProfileWindow)
    OPERATIONS(createNewUser)
};
REGISTER(JCreateNewUserButton);

}  // namespace Kelvaro
