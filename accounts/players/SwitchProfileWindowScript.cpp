/*
 * Fills the confirmation window with the student's name, initials and colour, and shows it only
 * after they are set.
 */
#include "accounts/players/SwitchProfileWindowScript.h"

#include "accounts/windows/Names.h"
#include "engine/scene/SceneObject.h"

namespace Kelvaro {

REGISTER(SwitchProfileWindowScript);

void SwitchProfileWindowScript::open(const PlayerGroupMember& student) {
    profileName->text = student.name;
    profileInitials->show(createInitials(student.name), student.GetIconColor());
    object().show();
}

}  // namespace Kelvaro
