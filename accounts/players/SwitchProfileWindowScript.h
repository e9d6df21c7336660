#pragma once

#include "accounts/windows/Monogram.h"
#include "engine/text/Label.h"
#include "playerdata/groups/PlayerGroup.h"

namespace Kelvaro {

/// Asks on a school's device whether this is the student who is to play.
class SwitchProfileWindowScript : public engine::Component {
public:
    engine::Ref<engine::Label> profileName;
    engine::Ref<Monogram> profileInitials;

    void open(const PlayerGroupMember& student);

    FIELDS(profileName, profileInitials)
};

}  // namespace Kelvaro
