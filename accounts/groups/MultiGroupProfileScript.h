/*
 * Declares a tile that shows a group's name, initials and size and can be selected or edited.
 */
#pragma once

#include <string>

#include "accounts/windows/Monogram.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Label.h"
#include "playerdata/groups/PlayerGroup.h"

namespace Kelvaro {

/// One group's tile.
class MultiGroupProfileScript : public engine::Component {
public:
    engine::Ref<Monogram> groupInitials;
    engine::Ref<engine::Label> groupName, nrOfstudents;
    engine::Ref<engine::SceneObject> editButton;

    void show(const PlayerGroup& group, bool withEditButton);
    void selectGroup();
    void editGroup();

    FIELDS(groupInitials, groupName, nrOfstudents, editButton)
    OPERATIONS(selectGroup, editGroup)

private:
    // Set by show, which must come before a tap, since selectGroup and editGroup pass it on.
    std::string ID;
};

}  // namespace Kelvaro
