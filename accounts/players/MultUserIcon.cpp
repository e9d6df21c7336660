/*
 * Keeps a badge with the current player's name and initials in step with the user data. UpdateUI
 * picks the name and colour and hands them to show, which fills both labels. It runs on each
 * enabling and on each onUserRefreshed signal, and does nothing without a UserManagerScript
 * instance.
 */
#include "accounts/windows/Messages.h"
#include "accounts/windows/Monogram.h"
#include "accounts/windows/Names.h"
#include "engine/text/Label.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

/// The badge that tells who is playing on a family's or a school's device.
class MultUserIcon : public engine::Component {
public:
    engine::Ref<engine::Label> profileName;
    engine::Ref<Monogram> profileLetter;

    void onCreate() override {
        if (UserManagerScript::instance) userManager().onUserRefreshed.connect(*this, [this] { UpdateUI(); });
    }
    void onEnable() override { UpdateUI(); }

    void UpdateUI() {
        if (!UserManagerScript::instance || !isActiveAndEnabled()) return;
        UserManagerScript& user = userManager();
        // With no player chosen the badge reads Teacher on a school account and Guest on other
        // accounts, and no colour is passed.
        if (!user.HasCurrentPlayerId())
            return show(
                user.IsSchoolAccount() ? worded("teacher", "Teacher") : worded("groups_guest", "Guest"), {});
        // The group is null for a player found in none, and the colour then comes from
        // studentsIconColor.
        const PlayerGroup* group = user.groups.TryGetMemberFirstPlayerGroup(user.GetCurrentPlayerId());
        const PlayerGroupMember player{
            .name = user.pdata().studentsName,
            .iconColor = group ? PlayerGroupStore::colorOf(*group, user.GetCurrentPlayerId())
                               : std::string(user.pdata().studentsIconColor)};
        show(player.name, player.GetIconColor());
    }

    FIELDS(profileName, profileLetter)

private:
    void show(const std::string& name, std::optional<engine::Color> color) {
        profileName->text = name;
        profileLetter->show(createInitials(name), color);
    }
};

REGISTER(MultUserIcon);

}  // namespace Kelvaro
