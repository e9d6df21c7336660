#include "app/road/Ask.h"
#include "challenges/profiles/JUserManager.h"

namespace Kelvaro {

using namespace engine;

/// Deletes the selected profile, after asking.
class JDeleteUserScript : public Component {
public:
    Ref<SceneObject> deleteUserDialog;

    /// Children come to this page after each level that they play in a profile.
    void deleteUserButtonPressed() {
        askParent([self = Ref(this)] {
            if (self) self->showDeleteUserDialog();
        });
    }
    void showDeleteUserDialog() { deleteUserDialog->show(); }
    void closeDeleteUserDialog() { deleteUserDialog->hide(); }
    void deleteCurrentUser() {
        if (JUserManager::Instance) JUserManager::Instance->deleteSelectedUser();
    }

    FIELDS(deleteUserDialog)
    OPERATIONS(deleteUserButtonPressed, showDeleteUserDialog, closeDeleteUserDialog, deleteCurrentUser)
};
REGISTER(JDeleteUserScript);

}  // namespace Kelvaro
