#include "accounts/players/MultiUsersManagerScript.h"
#include "accounts/players/StudentLogin.h"
#include "accounts/windows/Messages.h"
#include "engine/scene/World.h"
#include "playerdata/cloud/CloudRequests.h"

namespace Kelvaro {

/// Turns on the logins of a whole group, and lists them for the teacher to hand out.
class GroupLoginList : public engine::Component {
public:
    engine::Ref<MultiUsersManagerScript> players;
    std::shared_ptr<engine::Template> row;  // labels for the student, the user name and the password
    engine::Ref<engine::ScrollView> list;

    void enableRemoteAccessForAllMembersOfSelectedGroup() {
        MultipleAccountManagerScript& manager = *players->manager;
        manager.whenAllowedToEdit([this, &manager] {
            const auto students = players->listedPlayers();
            if (students.empty()) return showMessage(worded("logins_no_students", "Add a student first."));
            manager.waiting->until(enableAll(students, manager.selectedGroupId, manager.waiting),
                                   [this, students](const Logins& logins) { show(students, logins); });
        });
    }

    FIELDS(players, row, list)
    OPERATIONS(enableRemoteAccessForAllMembersOfSelectedGroup)

private:
    using Students = std::vector<PlayerGroupMember>;
    using Logins = std::vector<StudentLogin>;

    /// One after another. A service that doesn't answer isn't waited for again for each of the rest.
    static engine::Task<Logins> enableAll(Students students, std::string groupId,
                                          engine::Ref<Waiting> waiting) {
        Logins logins;
        for (const PlayerGroupMember& student : students) {
            logins.push_back(co_await enableRemoteAccessAsyncForGroupMember(student, groupId));
            if (!waiting || logins.back().ErrorText() == CloudErrors::noConnection) break;
            waiting->note->text = std::to_string(logins.size()) + " / " + std::to_string(students.size());
        }
        logins.resize(students.size(), logins.back());
        co_return logins;
    }

    void show(const Students& students, const Logins& logins) {
        engine::SceneObject& rows = list->content->object();
        while (rows.childCount() > 0) engine::world().destroy(*rows.child(0));
        for (std::size_t i = 0; i < students.size(); ++i) fill(row->make(&rows), students[i], logins[i]);
        list->setVerticalPosition(1);
        if (std::ranges::any_of(logins, &StudentLogin::Success)) object().show();
        if (const auto failed = std::ranges::find(logins, false, &StudentLogin::Success);
            failed != logins.end())
            showMessage(reasonFor(failed->ErrorText(), worded("logins_error", "Error creating remote user")));
    }

    static void fill(engine::SceneObject& line, const PlayerGroupMember& student, const StudentLogin& login) {
        const auto cells = line.getAll<engine::Label>(/*inactiveToo=*/true);
        const std::string& password = login.Value().password;
        cells.at(0)->text = student.name;
        cells.at(1)->text =
            login.Success() ? login.Value().userName : worded("logins_not_on", "Not turned on");
        if (login.Success())
            cells.at(2)->text = password.empty() ? worded("logins_as_before", "As before") : password;
    }
};

REGISTER(GroupLoginList);

}  // namespace Kelvaro
