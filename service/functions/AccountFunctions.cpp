// Making an account a family's or a school's, changing its details, and deleting it.

#include "engine/core/Secure.h"
#include "service/LocalCloud.h"
#include "service/Mail.h"
#include "service/functions/KelvaroProject.h"
#include "service/functions/Student.h"
#include "shared/CloudNodes.h"

namespace Kelvaro::Backend {

namespace {

constexpr const char* firstColor = "#2F7FD6";
// By user. No app can read it: whoever had the hash of four digits would have the digits.
constexpr const char* pinCodes = "pinCodes";
constexpr std::size_t longestPinCode = 100;  // bytes
// Since when, by a hash of the user: nothing of the account itself stays.
constexpr const char* deletedAccounts = "deletedAccounts";

/// Those of the keys that `from` has a value for.
Json pick(const Json& from, std::initializer_list<const char*> keys) {
    Json picked = Json::object();
    for (const char* key : keys)
        if (from.contains(key) && !from.at(key).is_null()) picked[key] = from.at(key);
    return picked;
}

bool hasFlag(Request& request, const char* flag) {
    return request.tree.get({CloudNodes::users, request.userId, flag}) == true;
}

/// What is the account's, in the record that it shares with what was played with it.
Json withoutPlayer(const Json& record) {
    return pick(record, {"userEmail", "userLocaleSetting", "useDoReMi", "sendKelvaroEmailAllowed",
                         "sendKelvaroNewsAllowed", "openingScreenShown", "userIsDebugger", "userIsTester",
                         "lastSaveTime", "lastRemoteSaveTime"});
}

/// The group "Family" with its first player, who goes on with what the account has played so far. The name is
/// the child's, where that is known.
void foundFamily(Request& request, const std::string& playerName) {
    const std::string& owner = request.userId;
    const std::string groupId = engine::createUuid(), playerId = engine::createUuid();
    const engine::CloudPath record{CloudNodes::users, owner, CloudNodes::userData};
    const Json played = request.tree.get(record);
    const std::string known = played.is_object() ? played.value("studentsName", "") : "";
    request.tree.set({CloudNodes::groups, owner, groupId}, {{"groupId", groupId},
                                                            {"name", "Family"},
                                                            {"ownerId", owner},
                                                            {"iconColor", firstColor},
                                                            {"status", "active"}});
    putMember(request, groupId, playerId,
              {{"name", known.empty() ? playerName : known},
               {"status", "active"},
               {"iconColor", firstColor},
               {"creationDate", request.date.shortText()},
               {"totalStars_fablink", played.is_object() ? played.value("userTotalStars", 0) : 0}});
    request.tree.set({CloudNodes::players, owner, playerId}, played);
    if (played.is_object()) request.tree.set(record, withoutPlayer(played));
}

/// Asking twice for the same kind does no harm.
Json becomeKind(Request& request, const std::string& accountType, const Json& details) {
    const std::string& id = demandAdult(request);
    const bool isFamily = accountType == "family", isSchool = accountType == "school";
    if (!isFamily && !isSchool) return refusal("Unknown account type");
    if (hasFlag(request, isFamily ? "isSchoolAccount" : "isFamilyAccount"))
        return refusal("The account is of another kind");
    if (hasFlag(request, isFamily ? "isFamilyAccount" : "isSchoolAccount")) return success();
    request.tree.update({CloudNodes::users, id}, details);
    request.tree.update({CloudNodes::users, id}, {{"accountType", accountType},
                                                  {"isFamilyAccount", isFamily},
                                                  {"isSchoolAccount", isSchool},
                                                  {"isSchoolRemoteEnabled", isSchool},
                                                  {"ownerId", id}});
    if (isFamily) foundFamily(request, details.value("name", unnamedChild));
    return success();
}

Json createAccount(Request& request, const Json& data) {
    const Json& account = data.at("accountData");
    return becomeKind(request, account.at("accountType"),
                      pick(account, {"name", "email", "created", "provider", "providerUID",
                                     "newsletterSubscription", "school", "country"}));
}

Json convertToFamilyAccount(Request& request, const Json&) {
    return becomeKind(request, "family", Json::object());
}

Json updateUserData(Request& request, const Json& data) {
    const std::string& id = demandAdult(request);
    const Json& account = data.at("accountData");
    for (const Json& pinCode : pick(account, {"pinCode"})) {
        if (pinCode.get<std::string>().size() > longestPinCode) return refusal("The passcode is too long");
        request.tree.set({pinCodes, id}, pinCode == "" ? Json() : Json(request.hash(pinCode)));
    }
    request.tree.update({CloudNodes::users, id},
                        pick(account, {"school", "country", "city", "name", "email"}));
    return success();
}

Json hasPinCode(Request& request, const Json&) {
    return {{"hasPinCode", !request.tree.get({pinCodes, demandAdult(request)}).is_null()}};
}

Json checkPinCode(Request& request, const Json& data) {
    const Json hash = request.tree.get({pinCodes, demandAdult(request)});
    const bool isRight = !hash.is_null() && request.isRightGuess(subjectOf("pin", request.userId, hash), hash,
                                                                 data.at("pinCode"));
    return {{"hasPinCode", !hash.is_null()}, {"valid", isRight}};
}

Json deleteUserData(Request& request, const Json&) {
    forgetUser(request);
    request.accounts.remove(request.userId);
    return success();
}

/// Anybody may ask who knows the id, as a device does whose session has ended with the account.
Json isAccountDeleted(Request& request, const Json& data) {
    const std::string userId = data.at("userId");
    return {{"deleted", !request.tree.get({deletedAccounts, engine::sha256(userId)}).is_null()}};
}

}  // namespace

void noteAccountDeletion(Request& request, const std::string& userId) {
    const LocalTree::Boundless boundless(request.tree);  // nobody has to stay for want of room
    request.tree.set({deletedAccounts, engine::sha256(userId)}, request.date.shortText());
}

void forgetUser(Request& request) {
    const std::string& id = demandAdult(request);
    const LocalTree::Boundless boundless(request.tree);  // however many students there are
    for (const Student& student : Student::ofOwner(request, id)) student.remove(request);
    for (const char* node : CloudNodes::ofAccount) request.tree.remove({node, id});
    request.tree.remove({pinCodes, id});
    forgetBeats(request);
    noteAccountDeletion(request, id);
}

void deleteAccount(const std::filesystem::path& file, const std::string& email) {
    const engine::DateTime now(std::chrono::system_clock::now());
    std::string session;
    {
        Sqlite data(file);
        LocalAccounts accounts(data);
        data.transact([&] {
            const auto login = accounts.findLogin(email);
            if (!login) throw std::invalid_argument("no account has that e-mail address");
            session = accounts.issueToken(LocalAccounts::sessionToken, login->id, now.plus(60));
        });
    }
    LocalCloud(file, kelvaroProject(), {.removeMails = mailRemover(file)})
        .deleteUser({.session = session, .date = now});
    Sqlite(file).emptyLog(std::chrono::seconds(5));  // a server that is using it doesn't know of this
}

Functions accountFunctions() {
    return {{"createAccount", createAccount},      {"convertToFamilyAccount", convertToFamilyAccount},
            {"updateUserData", updateUserData},    {"hasPinCode", hasPinCode},
            {"checkPinCode", checkPinCode},        {"deleteUserData", deleteUserData},
            {"isAccountDeleted", isAccountDeleted}};
}

}  // namespace Kelvaro::Backend
