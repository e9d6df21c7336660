// The logins with which students play at home.

#include <random>

#include "engine/core/Pattern.h"
#include "engine/core/Secure.h"
#include "engine/text/Characters.h"
#include "service/functions/Student.h"
#include "shared/CloudNodes.h"

namespace Kelvaro::Backend {

namespace {

/// For a child to type: no capitals, and no two characters that look alike. Nor three letters in a row, which
/// might spell something rude in some language.
std::string createPassword() {
    constexpr std::string_view characters = "abcdefghijkmnpqrstuvwxyz23456789";
    static_assert(256 % characters.size() == 0, "or some would be likelier than others");
    static const engine::Pattern word("[a-z]{3}");
    std::string password;
    do {
        password = engine::secureRandomBytes(9);
        for (char& c : password) c = characters[static_cast<unsigned char>(c) % characters.size()];
    } while (word.isFoundIn(password));
    return password;
}

/// Other schools may have used up the small numbers, so after a few it is any, from ever more.
std::string freeName(Request& request, const std::string& wish) {
    constexpr int fewTries = 20, mostTries = 200;
    static_assert(mostTries * mostTries * mostTries < 10'000'000);  // `longestNumber`
    const std::string clean = cleanName(wish);
    const std::string stem =
        clean.empty() || clean.size() > Student::longestName - Student::longestNumber ? "student" : clean;
    std::string name = stem;
    std::random_device random;
    for (int number = 2; Student::named(request, name); ++number) {
        if (number > mostTries)
            throw engine::CloudError(engine::CloudError::Code::Failure, "no name is free");
        name = stem + std::to_string(number <= fewTries ? number
                                                        : std::uniform_int_distribution(
                                                              2, number * number * number)(random));
    }
    return name;
}

/// So that a device whose answer was lost knows whether that password is still the one. Older ones send none.
std::string wishIn(const Json& data) { return data.value("wish", "").substr(0, 36); }

std::optional<Student> findOwnStudent(Request& request, const Json& data) {
    demandOwner(request, data, "uid");
    return Student::playing(request, data.at("pid"));
}

Json noSuchLogin() { return refusal("The player has no login"); }

/// The password is told this once; only its hash is kept.
Json AddNewRemoteUser(Request& request, const Json& data) {
    demandOwner(request, data, "uid");
    const std::string groupId = data.at("gid"), playerId = data.at("pid"),
                      password = request.remember("password", createPassword);
    const std::string passwordHash = request.hash(password);
    if (findOwnStudent(request, data)) return refusal("The player has a login already");
    // They end all at once, with the account, and everybody else waits for that.
    constexpr std::size_t most = 6'000;
    if (Student::count(request) >= most) return refusal("The account has given out too many logins");
    if (request.tree.get({CloudNodes::groupMembers, request.userId, groupId, playerId}).is_null())
        return refusal("The player is not in this group");
    const Student student{.userId = request.accounts.create("", request.date),
                          .userName = freeName(request, data.at("userName")),
                          .passwordHash = passwordHash,
                          .ownerId = request.userId,
                          .groupId = groupId,
                          .playerId = playerId,
                          .wish = wishIn(data)};
    student.store(request);
    request.tree.set({CloudNodes::users, student.userId},
                     {{"ownerId", student.ownerId}, {"accountType", "student"}, {"isSchoolAccount", true}});
    return {{"userName", student.userName}, {"password", password}};
}

/// For a password that was lost. Who came in with the old one is signed out; a login that is off stays so.
Json resetRemotePassword(Request& request, const Json& data) {
    demandOwner(request, data, "uid");
    const std::string password = request.remember("password", createPassword),
                      passwordHash = request.hash(password);
    auto student = findOwnStudent(request, data);
    if (!student) return noSuchLogin();
    student->passwordHash = passwordHash;
    student->wish = wishIn(data);
    student->store(request);
    request.accounts.revokeTokens(student->userId);
    return {{"userName", student->userName}, {"password", password}};
}

Json updateRemoteAccess(Request& request, const Json& data) {
    auto student = findOwnStudent(request, data);
    if (!student) return noSuchLogin();
    student->disabled = data.at("updates").value("disabled", student->disabled);
    student->store(request);
    if (student->disabled) request.accounts.revokeTokens(student->userId);
    return success();
}

Json deleteRemoteAccess(Request& request, const Json& data) {
    const auto student = findOwnStudent(request, data);
    if (!student) return noSuchLogin();
    student->remove(request);
    return success();
}

Json findRemoteAccessData(Request& request, const Json& data) {
    const auto student = findOwnStudent(request, data);
    if (!student) return noSuchLogin();
    return {{"success", true},
            {"data",
             {{"ownerId", student->ownerId},
              {"teacherUiD", student->ownerId},
              {"playerId", student->playerId},
              {"groupId", student->groupId},
              {"userName", student->userName},
              {"disabled", student->disabled},
              {"needsPassword", student->passwordHash.empty()},
              {"wish", student->wish}}}};
}

/// Who knows name and password may ask for a token next.
Json getLoginInformationForUser(Request& request, const Json& data) {
    const std::string name = data.at("userName"), typed = data.at("password");
    // Nobody learns here which names there are, so one that isn't is slowed down like one that is.
    const Student student =
        Student::named(request, name).value_or(Student{.userId = Student::sharedKey(name)});
    // No password has capitals, but many a keyboard has them locked.
    const std::string password = typed.size() > 100 ? typed : engine::lowerCase(typed);
    if (!request.isRightGuess(subjectOf("student", student.userId, student.passwordHash),
                              student.passwordHash, password, Guesses::Secret::MadeUp) ||
        student.disabled)
        return refusal("Wrong user name or password");
    request.noteProof(student.userId);
    return {{"uid", student.userId}, {"pid", student.playerId}, {"gid", student.groupId}};
}

}  // namespace

bool endStudentLogins(Request& request, const std::string& ownerId) {
    const LocalTree::Boundless boundless(request.tree);  // however many there are
    auto students = Student::ofOwner(request, ownerId);
    for (Student& student : students) {
        student.disabled = true;
        student.passwordHash.clear();
        student.store(request);
        request.accounts.revokeTokens(student.userId);
    }
    return !students.empty();
}

Functions remoteAccessFunctions() {
    return {{"AddNewRemoteUser", AddNewRemoteUser},
            {"resetRemotePassword", resetRemotePassword},
            {"updateRemoteAccess", updateRemoteAccess},
            {"deleteRemoteAccess", deleteRemoteAccess},
            {"findRemoteAccessData", findRemoteAccessData},
            {"getLoginInformationForUser", getLoginInformationForUser}};
}

}  // namespace Kelvaro::Backend
