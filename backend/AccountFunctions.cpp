// Making an account a family's or a school's, changing its details, and deleting it.

#include "backend/Student.h"
#include "engine/core/Secure.h"
#include "shared/CloudNodes.h"

namespace Kelvaro::Backend {

namespace {

constexpr const char* firstColor = "#2F7FD6";
// By user. No app can read it: whoever had the hash of four digits would have the digits.
constexpr const char* pinCodes = "pinCodes";

/// Those of the keys that `from` has a value for.
Json pick(const Json& from, std::initializer_list<const char*> keys) {
    // Null values are left out like missing ones, so a default given to value() later also covers
    // a name sent as null.
    Json picked = Json::object();
    for (const char* key : keys)
        if (from.contains(key) && !from.at(key).is_null()) picked[key] = from.at(key);
    return picked;
}

bool hasFlag(Request& request, const char* flag) {
    return request.tree.get({CloudNodes::users, request.userId, flag}) == true;
}

/// The group "Family" with its first player, who goes on with what the account has played so far.
void foundFamily(Request& request, const std::string& playerName) {
    const std::string& owner = request.userId;
    const std::string groupId = engine::createUuid(), playerId = engine::createUuid();
    // Null if the account has no progress yet, and the player then starts with 0 stars; a
    // userTotalStars of 12 starts the member's line at 12. The progress is copied, and the
    // account's own node stays as it was.
    const Json played = request.tree.get({CloudNodes::users, owner, CloudNodes::userData});
    request.tree.set({CloudNodes::groups, owner, groupId}, {{"groupId", groupId},
                                                            {"name", "Family"},
                                                            {"ownerId", owner},
                                                            {"iconColor", firstColor},
                                                            {"status", "active"}});
    putMember(request, groupId, playerId,
              {{"name", playerName},
               {"status", "active"},
               {"iconColor", firstColor},
               {"creationDate", request.date.shortText()},
               {"totalStars_fablink", played.is_object() ? played.value("userTotalStars", 0) : 0}});
    request.tree.set({CloudNodes::players, owner, playerId}, played);
}

/// Asking twice for the same kind does no harm.
Json becomeKind(Request& request, const std::string& accountType, const Json& details) {
    const std::string& id = demandAdult(request);
    const bool isFamily = accountType == "family", isSchool = accountType == "school";
    if (!isFamily && !isSchool) return refusal("Unknown account type");
    // Looks for the flag of the opposite kind. An account with neither flag may become either, but
    // one that has a kind can't change it here.
    if (hasFlag(request, isFamily ? "isSchoolAccount" : "isFamilyAccount"))
        return refusal("The account is of another kind");
    // Must come before the writes. A second request for a family would otherwise found another
    // group and another player under new ids.
    if (hasFlag(request, isFamily ? "isFamilyAccount" : "isSchoolAccount")) return success();
    // These details are either empty or went through pick in createAccount, so they don't carry
    // the flags or the ownerId that are set next.
    request.tree.update({CloudNodes::users, id}, details);
    request.tree.update({CloudNodes::users, id}, {{"accountType", accountType},
                                                  {"isFamilyAccount", isFamily},
                                                  {"isSchoolAccount", isSchool},
                                                  {"isSchoolRemoteEnabled", isSchool},
                                                  {"ownerId", id}});
    // A conversion passes no details, so its first player is called "Player".
    if (isFamily) foundFamily(request, details.value("name", "Player"));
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
    // Runs once if a PIN was sent and not at all otherwise, so changing only the city keeps the
    // stored hash. Where null is stored, hasPinCode answers false.
    for (const Json& pinCode : pick(account, {"pinCode"}))
        request.tree.set({pinCodes, id}, pinCode == "" ? Json() : Json(request.hash(pinCode)));
    // The account type and its flags aren't among these keys, so the kind of an account can't be
    // changed here.
    request.tree.update({CloudNodes::users, id},
                        pick(account, {"school", "country", "city", "name", "email"}));
    return success();
}

Json hasPinCode(Request& request, const Json&) {
    return {{"hasPinCode", !request.tree.get({pinCodes, demandAdult(request)}).is_null()}};
}

Json checkPinCode(Request& request, const Json& data) {
    const Json hash = request.tree.get({pinCodes, demandAdult(request)});
    // Without a stored hash no guess is made. The answer carries hasPinCode as well, because valid
    // is false both for a wrong PIN and for none.
    const bool isRight =
        !hash.is_null() && request.isRightGuess("pin " + request.userId, hash, data.at("pinCode"));
    return {{"hasPinCode", !hash.is_null()}, {"valid", isRight}};
}

Json deleteUserData(Request& request, const Json&) {
    // Goes first because it also checks the caller: for a student, demandAdult throws in there
    // before any data or the account is removed.
    forgetUser(request);
    request.accounts.remove(request.userId);
    return success();
}

}  // namespace

void forgetUser(Request& request) {
    const std::string& id = demandAdult(request);
    // Students have accounts under user ids of their own, so they are found by their owner and
    // removed one by one. The loop runs over a separate list, which the removals don't disturb.
    for (const Student& student : Student::all(request))
        if (student.ownerId == id) student.remove(request);
    for (const char* node : CloudNodes::ofAccount) request.tree.remove({node, id});
    // Removed by name because it is kept apart from the nodes of ofAccount, which allows() opens
    // to their user.
    request.tree.remove({pinCodes, id});
    forgetBeats(request);
}

Functions accountFunctions() {
    return {{"createAccount", createAccount},   {"convertToFamilyAccount", convertToFamilyAccount},
            {"updateUserData", updateUserData}, {"hasPinCode", hasPinCode},
            {"checkPinCode", checkPinCode},     {"deleteUserData", deleteUserData}};
}

}  // namespace Kelvaro::Backend
