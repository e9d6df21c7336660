/*
 * Shows the name and age group of the current player and saves new ones. The two open methods wait
 * for the parental gate before they show a window; setStudentName and selectStudentAgeCatagory
 * then save, hide the window and call refresh, which fills both rows from the records. In a family
 * account the name is kept twice, in the player's data and in the group's member, so both are
 * written together.
 */
#include "accounts/profile/ProfilePlayer.h"

#include "accounts/profile/KelvaroProfile2.h"
#include "accounts/windows/Messages.h"
#include "app/outside/KelvaroAnalytics.h"
#include "playerdata/UserManagerScript.h"
#include "shared/PersonName.h"

namespace Kelvaro {

REGISTER(ProfilePlayer);

namespace {

std::string ageGroupText(int ageCatagory) {
    constexpr const char* groups[]{"5-6", "7-8", "9-10", "11+"};
    // Categories count from 1 and the array from 0: 2 gives groups[1], "7-8". A value such as 0 or
    // 5 gives an empty text, which refresh takes as "no age yet" and answers with the prompt.
    return ageCatagory >= 1 && ageCatagory <= std::ssize(groups) ? groups[ageCatagory - 1] : "";
}

}  // namespace

void ProfilePlayer::refresh() {
    if (!UserManagerScript::instance) return;
    const UserManagerScript& user = userManager();
    const bool isFamilysGuest = user.IsFamilyAccount() && user.IsGuestPlayer();
    childName->text = isFamilysGuest ? worded("groups_guest", "Guest") : user.pdata().studentsName;
    age->text = ageGroupText(user.pdata().studentsAge);
    enterStudentName->setActive(childName->text.empty());
    enterStudentAge->setActive(age->text.empty());
    // A student's name is the teacher's to say.
    enterStudentNameButton->setActive(!user.IsCurrentUserSkolonUser() && !isFamilysGuest &&
                                      (user.IsFamilyAccount() || !user.HasCurrentPlayerId()));
    enterStudentAgeButton->setActive(!user.IsCurrentUserSkolonUser());
}

void ProfilePlayer::openKelvaroStudentWindow() {
    object().getAbove<KelvaroProfile2>()->asParent([this] {
        kelvaroStudentWindow->show();
        studentNameInputField->text = childName->text;
        studentNameInputField->select();
        studentNameInputField->selectAll();
    });
}

void ProfilePlayer::openKelvaroStudentAgeWindow() {
    object().getAbove<KelvaroProfile2>()->asParent([this] { kelvaroStudentAgeWindow->show(); });
}

PlayerGroup* ProfilePlayer::family() const {
    UserManagerScript& user = userManager();
    return user.IsFamilyAccount() ? user.groups.TryGetMemberFirstPlayerGroup(user.GetCurrentPlayerId())
                                  : nullptr;
}

/// In a family no two children go by one name, and each has one.
std::string ProfilePlayer::objectionTo(const std::string& name) const {
    // The length is checked for everybody; the rules below apply within a family. Outside one, an
    // empty name is accepted.
    if (isTooLong(name)) return nameTooLongText();
    const PlayerGroup* siblings = family();
    if (!siblings) return {};
    if (name.empty()) return worded("groups_user_name_empty", "User name cannot be empty");
    // The current player is passed over, so saving one's own name unchanged, or respelt in a way
    // isSameName treats as equal, is no clash.
    for (const auto& [id, member] : siblings->members)
        if (!userManager().IsCurrentPlayerId(id) && isSameName(member.name, name))
            return worded("groups_user_name_exists", "User with same name already exists");
    return {};
}

/// There the group says what each child is called.
void ProfilePlayer::nameInFamily(const std::string& name) {
    PlayerGroup* siblings = family();
    if (!siblings) return;
    UserManagerScript& user = userManager();
    const std::string id = user.GetCurrentPlayerId();
    // family() has found this group by the same player id, so this is the member's own entry. The
    // local copy is changed along with the update that is sent, and both must carry the same name.
    siblings->members[id].name = name;
    user.groups.UpdatePlayerGroupMember(siblings->groupId, id, {{"name", name}});
}

void ProfilePlayer::setStudentName() {
    const std::string name = cleanName(studentNameInputField->text);
    // An objection ends it here: nothing is saved and the window stays open for another try.
    if (const std::string objection = objectionTo(name); !objection.empty()) return tell(objection);
    userManager().SavePlayerData([&](PData& player) { player.SetStudentsName(name); }, {"studentsName"},
                                 false);
    nameInFamily(name);
    userManager().RefreshUser();
    KelvaroAnalytics::KAmplitude::setUserProperty("studentName", name);
    kelvaroStudentWindow->hide();
    // Comes last, since it reads the name back from the records that were just written.
    refresh();
}

void ProfilePlayer::selectStudentAgeCatagory(int ageCatagory) {
    userManager().SavePlayerData([&](PData& player) { player.SetStudentsAge(ageCatagory); }, {"studentsAge"},
                                 false);
    KelvaroAnalytics::KAmplitude::setUserProperty("studentAgeCatagory", ageCatagory);
    kelvaroStudentAgeWindow->hide();
    refresh();
}

}  // namespace Kelvaro
