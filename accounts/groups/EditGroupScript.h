#pragma once

#include <string>

#include "accounts/groups/MultipleAccountManagerScript.h"
#include "accounts/windows/Monogram.h"
#include "engine/ui/forms/InputField.h"
#include "playerdata/FIBResults.h"

namespace Kelvaro {

/// The window in which a group is made, renamed or deleted. It stays open until that has worked.
class EditGroupScript : public engine::Component {
public:
    engine::Ref<MultipleAccountManagerScript> manager;
    engine::Ref<engine::Label> title;
    engine::Ref<Monogram> profileColor;
    engine::Ref<engine::InputField> groupTextInput;
    engine::Ref<engine::SceneObject> groupDeleteButton;
    engine::Event<> onChanged;

    void openNew();
    void open(const PlayerGroup& group);

    void updateInitials();
    /// The done button, also of a group that is renamed.
    void createGroup();
    void deleteGroup();

    FIELDS(manager, title, profileColor, groupTextInput, groupDeleteButton, onChanged)
    OPERATIONS(updateInitials, createGroup, deleteGroup)

private:
    void show(const PlayerGroup& group, bool isNew);
    /// Empty for a name that will do.
    std::string objectionTo(const std::string& name) const;
    void saveNewGroup(const std::string& name);
    void setselectedGroupName(const std::string& name);
    void removeGroup();
    void finish();

    PlayerGroup edited_;
    bool newGroup = false;
};

}  // namespace Kelvaro
