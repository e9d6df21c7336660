/*
 * Fills a tile from a group and hands its taps, with the group's id, to the list above it. The
 * tile must therefore sit below a MultiGroupManagerScript in the scene.
 */
#include "accounts/groups/MultiGroupProfileScript.h"

#include "accounts/groups/MultiGroupManagerScript.h"
#include "accounts/windows/Messages.h"
#include "accounts/windows/Names.h"

namespace Kelvaro {

REGISTER(MultiGroupProfileScript);

void MultiGroupProfileScript::show(const PlayerGroup& group, bool withEditButton) {
    ID = group.groupId;
    groupInitials->show(createGroupInitials(group.name), group.GetIconColor());
    groupName->text = group.name;
    // The singular is for exactly 1, so an empty group reads "0 students" in English.
    nrOfstudents->text = std::to_string(group.memberCount) + " " +
                         (group.memberCount == 1 ? worded("groups_student_count_single", "student")
                                                 : worded("groups_student_count", "students"));
    editButton->setActive(withEditButton);
}

void MultiGroupProfileScript::selectGroup() { object().getAbove<MultiGroupManagerScript>()->selectGroup(ID); }

void MultiGroupProfileScript::editGroup() { object().getAbove<MultiGroupManagerScript>()->editGroup(ID); }

}  // namespace Kelvaro
