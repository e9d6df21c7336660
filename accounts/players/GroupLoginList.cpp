/*
 * Turns on the remote logins of a group's listed students, shows them in rows, and writes them as
 * an HTML page for printing. The requests run one by one and give one outcome per student; show
 * then sorts students and outcomes together, new passwords first, and stores them for the page.
 * Once the page is written isKept_ is set, and until then closing a list with new passwords brings
 * it back with a question. The two stored lists must stay equal in length and order, as rows and
 * page pair them by index.
 */
#include <glib.h>

#include "accounts/players/MultiUsersManagerScript.h"
#include "accounts/players/StudentLogin.h"
#include "accounts/windows/Messages.h"
#include "engine/core/Contains.h"
#include "engine/files/Files.h"
#include "engine/outside/ShareSheet.h"
#include "playerdata/UserManagerScript.h"
#include "playerdata/cloud/CloudRequests.h"

namespace Kelvaro {

/// Turns on the logins of a whole group, and lists them for the teacher to hand out: on the screen, or as a
/// page to print, with the codes. New passwords are told only this once, so it doesn't just close over them.
class GroupLoginList : public engine::Component {
public:
    engine::Ref<MultiUsersManagerScript> players;
    std::shared_ptr<engine::Template> row;  // labels for the student, the user name and the password
    engine::Ref<engine::ScrollView> list;
    engine::Ref<engine::SceneObject> once;  // that the passwords are shown only now

    void enableRemoteAccessForAllMembersOfSelectedGroup() {
        MultipleAccountManagerScript& manager = *players->manager;
        manager.whenAllowedToEdit([this, &manager] {
            const auto students = players->listedPlayers();
            // Also keeps an empty list from enableAll, which reads the last outcome and so needs
            // at least one student.
            if (students.empty()) return tell(worded("logins_no_students", "Add a student first."));
            // The same copy of the students goes to the requests and to show, so an index means
            // the same student in both, even if the group's list changes meanwhile.
            manager.waiting->until(enableAll(students, manager.selectedGroupId, manager.waiting),
                                   [this, students](const Logins& logins) { show(students, logins); });
        });
    }

    void keepAsFile() {
        const MultipleAccountManagerScript& manager = *players->manager;
        const std::string groupName =
            manager.selectedGroup() ? std::string(manager.selectedGroup()->name) : "";
        manager.waiting->until(
            pageOf(groupName, manager.selectedGroupId, students_, logins_),
            [=, this](const std::string& page) {
                const std::string file = freeFile(groupName);
                const engine::Outcome written = engine::files().write(file, page);
                // Returns before isKept_ is set, so after a failed write closing the list still
                // asks.
                if (!written)
                    return tell(worded("logins_not_kept", "The list can’t be written. Is the disk full?"));
                isKept_ = true;
                tell(worded(
                    "logins_kept",
                    "The list is ready to be printed: {0}. Delete it once you have handed the logins out.",
                    (engine::files().folder() / file).string()));
                engine::shareFile(file);
            });
    }

    void closed() {
        // Nothing would be lost if there are no new passwords or the page has been written, so the
        // list may stay closed.
        if (!hasNewPasswords() || isKept_) return;
        // Shown again before asking, so the passwords can still be read after a no; only a yes
        // hides the list.
        object().show();
        askFirst(
            worded("logins_close", "The passwords are shown only now. Close the list without keeping it?"),
            [self = engine::Ref(this)] {
                if (self) self->object().hide();
            });
    }

    FIELDS(players, row, list, once)
    OPERATIONS(enableRemoteAccessForAllMembersOfSelectedGroup, keepAsFile, closed)

private:
    using Students = std::vector<PlayerGroupMember>;
    using Logins = std::vector<StudentLogin>;

    /// One after another. A service that doesn't answer isn't waited for again for each of the rest.
    static engine::Task<Logins> enableAll(Students students, std::string groupId,
                                          engine::Ref<Waiting> waiting) {
        // The parameters are copies because this coroutine goes on after its caller has returned,
        // when references to the caller's variables would no longer hold.
        Logins logins;
        for (const PlayerGroupMember& student : students) {
            logins.push_back(co_await enableRemoteAccessAsyncForGroupMember(student, groupId));
            // The waiting window may have gone during the request, and its note is written next.
            // Of the failures only a missing connection ends the loop; after another refusal the
            // next student is still tried.
            if (!waiting || logins.back().ErrorText() == CloudErrors::noConnection) break;
            waiting->note->text = std::to_string(logins.size()) + " / " + std::to_string(students.size());
        }
        // Gives the students who weren't reached the last outcome. With five students and no
        // connection at the third, the fourth and fifth get the third's error, so there is still
        // one outcome for each. After a full run this changes nothing.
        logins.resize(students.size(), logins.back());
        co_return logins;
    }

    /// A page that was kept may have the only copy of its passwords, so no other takes its place.
    static std::string freeFile(std::string groupName) {
        // A slash would be read as a folder in the path, so a group named Choir 3/4 gets a file
        // named Choir 3_4.html.
        std::ranges::replace(groupName, '/', '_');
        const auto kept = engine::files().list("Logins", ".html");
        std::string name = groupName + ".html";
        // Counts up until a name is free: with Choir.html and Choir 2.html already there, the page
        // becomes Choir 3.html.
        for (int number = 2; engine::contains(kept, name); ++number)
            name = fmt::format("{} {}.html", groupName, number);
        return "Logins/" + name;
    }

    static std::string escaped(const std::string& text) {
        // GLib allocates the text and wants it back through g_free, which the pointer does after
        // the return has copied it into a string. The -1 says that the text ends at its null
        // character.
        const std::unique_ptr<char, decltype(&g_free)> markup(g_markup_escape_text(text.c_str(), -1), g_free);
        return markup.get();
    }

    /// In an image no browser runs a script, whoever has made the drawing.
    static std::string asImage(const std::string& drawing) {
        const std::unique_ptr<char, decltype(&g_free)> text(
            g_base64_encode(reinterpret_cast<const guchar*>(drawing.data()), drawing.size()), g_free);
        return fmt::format("<img src=\"data:image/svg+xml;base64,{}\">", text.get());
    }

    /// For any browser. A code that the service doesn't give is left out.
    static engine::Task<std::string> pageOf(std::string groupName, std::string groupId, Students students,
                                            Logins logins) {
        // Doubled braces come out as single ones, since fmt reads a single brace as a placeholder.
        // The group's name is used twice, as title and as heading, and break-inside keeps each
        // student's section on one sheet.
        std::string page = fmt::format(
            "<!DOCTYPE html><meta charset=\"utf-8\"><title>{0}</title><style>body{{font:13px sans-serif;"
            "orphans:1;widows:1}}section{{display:inline-block;width:18em;margin:.5em;padding:1em;"
            "border:1px dashed #888;break-inside:avoid;overflow-wrap:anywhere}}h2{{margin:0}}"
            "img{{width:176px}}b{{font:bold 16px monospace}}</style><h1>{0}</h1>\n",
            escaped(groupName));
        for (std::size_t i = 0; i < students.size(); ++i) {
            // A failed login has no value to read, so that student gets no section on the page.
            if (!logins[i].Success()) continue;
            const FIBRemoteAccessData& login = logins[i].Value();
            const auto code =
                co_await userManager().services.FIBCreateRemoteLoginQRcode(students[i].playerId, groupId);
            // Names, user names and passwords are escaped because they may hold characters that
            // HTML would read as markup; the drawing goes in as base64 instead.
            page += fmt::format("<section><h2>{}</h2><p>{}<br><b>{}</b><p>{}<br><b>{}</b><p>{}</section>\n",
                                escaped(students[i].name), worded("signin_user_name", "User name"),
                                escaped(login.userName), worded("profile_password", "Password"),
                                escaped(passwordOf(login)),
                                code.Success() ? codeText() + "<p>" + asImage(code.Value().drawing()) : "");
        }
        co_return page;
    }

    static std::string codeText() {
        return worded("logins_code_how",
                      "For 30 days this code signs in as this student, if a program on the device with "
                      "Kelvaro scans it; a phone can’t. Show it to nobody else.");
    }

    static std::string passwordOf(const FIBRemoteAccessData& login) {
        // An empty password means that none was newly given, so the list says so instead of
        // showing a blank.
        return login.password.empty() ? worded("logins_as_before", "As before") : login.password;
    }

    static bool hasNewPassword(const StudentLogin& login) {
        // Success has to be asked first, as only a successful login has a value.
        return login.Success() && !login.Value().password.empty();
    }
    bool hasNewPasswords() const { return std::ranges::any_of(logins_, hasNewPassword); }

    /// What has to be noted down comes first.
    void show(const Students& students, const Logins& logins) {
        students_.clear();
        logins_.clear();
        // Two passes, first for new passwords and then for the rest, each in the group's order. If
        // only the second and fourth of four students have new ones, the rows show 2, 4, 1, 3.
        for (const bool isNew : {true, false})
            for (std::size_t i = 0; i < students.size(); ++i) {
                if (hasNewPassword(logins[i]) != isNew) continue;
                students_.push_back(students[i]);
                logins_.push_back(logins[i]);
            }
        // These passwords have not been written yet, even if an earlier list was, so closing has
        // to ask again.
        isKept_ = false;
        once->setActive(hasNewPasswords());
        engine::SceneObject& rows = list->content->object();
        rows.clear();
        for (std::size_t i = 0; i < students_.size(); ++i) fill(row->make(&rows), students_[i], logins_[i]);
        list->setVerticalPosition(1);
        // With no successful login there is nothing to hand out, so the list stays closed and only
        // the reason below is told.
        if (std::ranges::any_of(logins, &StudentLogin::Success)) object().show();
        // Only the first failure is told, so a lost connection doesn't bring one message per
        // student. The rows show which students are without a login.
        if (const auto failed = std::ranges::find(logins, false, &StudentLogin::Success);
            failed != logins.end())
            tell(reasonFor(failed->ErrorText(), worded("logins_error", "Error creating remote user")));
    }

    static void fill(engine::SceneObject& line, const PlayerGroupMember& student, const StudentLogin& login) {
        // The labels are found by position, hidden ones included, so hiding one in the template
        // doesn't shift the others. The template needs at least three, or at throws.
        const auto cells = line.getAll<engine::Label>(/*inactiveToo=*/true);
        cells.at(0)->text = student.name;
        cells.at(1)->text =
            login.Success() ? login.Value().userName : worded("logins_not_on", "Not turned on");
        if (login.Success()) cells.at(2)->text = passwordOf(login.Value());
    }

    // Always filled together by show, so that the student and the outcome at one index belong
    // together.
    Students students_;
    Logins logins_;
    bool isKept_ = false;
};

REGISTER(GroupLoginList);

}  // namespace Kelvaro
