#include "accounts/profile/ProfilePlayer.h"

#include "accounts/profile/KelvaroProfile2.h"
#include "app/outside/KelvaroAnalytics.h"
#include "playerdata/UserManagerScript.h"
#include "shared/PersonName.h"

namespace Kelvaro {

REGISTER(ProfilePlayer);

namespace {

std::string ageGroupText(int ageCatagory) {
    constexpr const char* groups[]{"5-6", "7-8", "9-10", "11+"};
    return ageCatagory >= 1 && ageCatagory <= std::ssize(groups) ? groups[ageCatagory - 1] : "";
}

}  // namespace

void ProfilePlayer::refresh() {
    if (!UserManagerScript::instance) return;
    const UserManagerScript& user = userManager();
    childName->text = user.pdata().studentsName;
    age->text = ageGroupText(user.pdata().studentsAge);
    enterStudentName->setActive(childName->text.empty());
    enterStudentAge->setActive(age->text.empty());
    // A member's name is the group's to say.
    enterStudentNameButton->setActive(!user.IsCurrentUserSkolonUser() && !user.HasCurrentPlayerId());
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

void ProfilePlayer::setStudentName() {
    const std::string name = cleanName(studentNameInputField->text);
    userManager().SavePlayerData([&](PData& player) { player.SetStudentsName(name); }, {"studentsName"},
                                 false);
    KelvaroAnalytics::KAmplitude::setUserProperty("studentName", name);
    kelvaroStudentWindow->hide();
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
