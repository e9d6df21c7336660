/*
 * Asks the cloud service to do what an account needs and hands back result objects, so that a
 * caller looks at an error text and catches nothing. Plain requests go through askFor or
 * callToChange, which both rest on callFunction; where a negative reply is an answer and not a
 * failure, the method calls the service itself. Deletion, lapse and the choice about news outlast
 * a single request, so loops in the background ask again. The loops for deletion and news go on
 * from notes in the records and settings, and after a wait they check that the same account is
 * still in use.
 */
#include "playerdata/cloud/AccountServices.h"

#include <glib.h>

#include "engine/cloud/web/WebRequest.h"
#include "engine/core/JsonText.h"
#include "engine/core/Log.h"
#include "engine/core/Secure.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/files/Settings.h"
#include "playerdata/PlayerRecords.h"
#include "playerdata/cloud/CloudJson.h"
#include "playerdata/cloud/Session.h"
#include "shared/CloudNodes.h"
#include "shared/Product.h"

namespace Kelvaro {

using engine::cloud;
using engine::CloudError;
using engine::Json;
using Done = AccountServices::Done;
template <class T>
using Answer = AccountServices::Answer<T>;

namespace {

constexpr const char* tokenUnchecked = "Could not verify the token";

// The details are left out only where they are null. An empty object is still sent as accountData.
Json clientEnvelope(const Json& accountData = nullptr) {
    const engine::Device& device = engine::device();
    Json data{{"platform", "app"},
              {"bundleID", device.app.bundleId},
              {"appVersion", device.app.version},
              {"appType", Product::appType},
              {"deviceUniqueID", device.id}};
    if (!accountData.is_null()) data["accountData"] = accountData;
    return data;
}

/// The reply as a record. It fails where that lacks the member `needed`.
template <class T>
Answer<T> askFor(const char* function, Json data, const char* needed, const char* failure) {
    // The two texts are bare pointers that are read again after the wait, so callers must pass
    // ones that outlive the request, such as literals.
    const auto reply = co_await callFunction(function, std::move(data), failure);
    if (!reply.Success()) co_return FIBGetResult<T>::Create(reply.ErrorText(), {});
    // A reply that counts as a success but lacks its main member ends with the caller's own error
    // text, and no half-empty record gets out.
    if (!reply.Value().contains(needed)) co_return FIBGetResult<T>::Create(failure, {});
    // A type with described fields is filled from the whole reply, anything else from the one
    // member. For hasPinCode, {"hasPinCode": true} gives the bool true.
    if constexpr (engine::Described<T>)
        co_return FIBGetResult<T>::Create("", fromCloud<T>(reply.Value()));
    else
        co_return FIBGetResult<T>::Create("", fromCloud<T>(reply.Value().at(needed)));
}

/// Holds the account whose newest answer to the news the service may lack.
constexpr const char* newsUntoldOf = "newsUntoldOf";
/// Holds the wish that was answered with it.
std::string lostPasswordKey(const std::string& playerId) { return "lostPassword-" + playerId; }

FIBGetResult<FIBVerifyTokenResult> verdictOf(const Json& reply) {
    using Result = FIBGetResult<FIBVerifyTokenResult>;
    // Nothing, or text that was no JSON, says nothing about the token, so it is a failure and not
    // an invalid token.
    if (!reply.is_object()) return Result::Create(tokenUnchecked, {});
    // Comparing as Json makes a missing member, or one of another type, count as false. Asking for
    // a bool directly would throw on a wrong type.
    return Result::Create("", {reply.value("valid", Json()) == true, reply.value("tokenData", Json()),
                               reply.value("error", Json()), engine::textIn(reply, "name"),
                               reply.value("isStudent", Json()) == true});
}

}  // namespace

std::string QRCodeResult::drawing() const {
    // The drawing begins after the first comma: in "data:image/svg+xml,%3Csvg%3E" that is at 18,
    // so reading starts at 19 and gives "<svg>". Without a comma, npos + 1 wraps round to 0 and
    // the whole text is taken. GLib allocates the result, hence g_free.
    const std::unique_ptr<char, void (*)(void*)> text(
        g_uri_unescape_string(dataURL.c_str() + (dataURL.find(',') + 1), nullptr), g_free);
    // GLib gives null for a broken escape, which becomes an empty drawing here.
    return text ? text.get() : "";
}

// The account

Done AccountServices::FIBCreateAccount(const std::string& accountType, const std::string& accountName) const {
    // Both flags follow from an exact comparison: "family" gives true and false, "school" false
    // and true, and other text leaves both false.
    const Json account{{"accountType", accountType},
                       {"isFamilyAccount", accountType == "family"},
                       {"isSchoolAccount", accountType == "school"},
                       {"name", accountName},
                       {"email", nullptr},
                       {"created", engine::Time::date.text()},
                       {"newsletterSubscription", records_.udata().sendKelvaroNewsAllowed}};
    return callToChange("createAccount", clientEnvelope(account), "FIBCreateAccount");
}

Done AccountServices::FIBConvertToFamilyAccount() const {
    return callToChange("convertToFamilyAccount", clientEnvelope(), "FIBConvertToFamilyAccount");
}

Done AccountServices::FIBUpdateSchoolUser(const AccountDetails& details) const {
    // It starts as an object, not as null, so clientEnvelope sends accountData even if no detail
    // was filled in.
    Json given = Json::object();
    // Only filled-in details travel. With just pinCode set to "1234", the request holds
    // {"pinCode": "1234"} and no other detail.
    AccountDetails::eachField(details, [&](std::string_view name, const std::string& value) {
        if (!value.empty()) given[std::string(name)] = value;
    });
    return callToChange("updateUserData", clientEnvelope(given), "FIBUpdateUser");
}

// The choice is saved and the note written before tellNews starts, because its loop runs only
// while the note names the signed-in user. Nobody waits for it here, so the caller goes on at
// once.
void AccountServices::allowNews(bool isAllowed) {
    records_.SaveUserData([=](UData& account) { account.SetKelvaroNotificationAllow({}, isAllowed); },
                          {"sendKelvaroNewsAllowed"}, false);
    engine::settings().setText(newsUntoldOf, records_.whoPlays().userId);
    tellNews();
}

engine::Task<void> AccountServices::tellNews() const {
    constexpr double betweenTries = 5;  // seconds
    const engine::CloudUserRef user = session_.fib_currentUser;
    // The note is read anew in each round, so the loop also ends when another run of it has
    // delivered the answer, or when the note names someone else.
    while (session_.isStill(user) && engine::settings().text(newsUntoldOf) == user->id) {
        // Read anew for each try, so that a retry sends the newest choice and not the one it began
        // with.
        const bool isAllowed = records_.udata().sendKelvaroNewsAllowed;
        try {
            co_await session_.GetCurrentUserReference().child("newsletterSubscription").set(isAllowed);
            // The choice may have changed while it was being sent. If true went out and the record
            // now says false, the note stays and the next round sends false.
            if (isAllowed == records_.udata().sendKelvaroNewsAllowed) {
                engine::settings().remove(newsUntoldOf);
                co_return;
            }
        } catch (const CloudError& error) {
            engine::logInfo("AccountServices.tellNews - failed: {0}", error.what());
        }
        co_await engine::tasks().delay(betweenTries);
    }
}

// The address is taken by value: this is a coroutine, and a reference could dangle once the caller
// has gone on.
Answer<bool> AccountServices::forgotPassword(std::string emailInput) const {
    try {
        const bool isMailed =
            co_await within(patience, cloud().auth.sendPasswordReset(std::move(emailInput)));
        co_return FIBGetResult<bool>::Create("", isMailed);
    } catch (const CloudError& error) {
        co_return FIBGetResult<bool>::Create(errorText(error, "Could not send the mail"), false);
    }
}

// Deleting it

Done AccountServices::FIBDeleteUserAndData() {
    // Checked before anything is noted: a request that was not sent leaves no deletion to look
    // after.
    if (!session_.FIBIsConnected()) co_return FIBSaveResult::Create(CloudErrors::noConnection, "");
    // Kept from before the waits, so that the account forgotten below is the one that the deletion
    // began with.
    const std::string userId = records_.GetCurrentUserId();
    const auto keepInMind = [this](const std::string& deleted) {
        records_.lpdata.accountToDelete = deleted;
        records_.SaveLPData();
    };
    // The players have to be known before the account is deleted, as the service is asked for them
    // under that account.
    co_await learnAllPlayers();
    // Noted before the request goes out, so that the deletion can still be looked into if the app
    // ends before the answer.
    keepInMind(records_.whoPlays().userId);
    const FIBSaveResult result =
        co_await callToChange("deleteUserData", nullptr, "Could not delete the account");
    // A request that ran out of time also carries this text, so the deletion may have been done.
    // The note stays, and the loop finds out.
    if (result.ErrorText() == CloudErrors::noConnection) {
        lookAfterDeletion();
        co_return FIBSaveResult::Create(CloudErrors::unanswered, "");
    }
    // A definite answer has come, good or bad, so there is nothing left to look into.
    keepInMind({});
    if (result.Success()) forgetAccount(userId);
    co_return result;
}

/// What they have made here goes, too, also where this device has had no file of theirs since another family
/// was signed in.
engine::Task<void> AccountServices::learnAllPlayers() {
    constexpr double shortly = 1;  // second; a slow service is given its time for the deletion
    // The list begins with the players known here, so they are kept even if the service doesn't
    // answer.
    std::vector<std::string> playerIds = records_.RecentPlayerIds();
    try {
        const engine::DataSnapshot groups =
            co_await within(shortly, session_.GetOwnerReference(CloudNodes::groupMembers).get());
        // The node is a table of groups, each a table with the player ids as its keys: {"g1":
        // {"p1": …, "p2": …}} adds p1 and p2. A player in two groups is added twice.
        for (const Json& members : groups.value)
            for (const auto& member : members.items()) playerIds.push_back(member.key());
    } catch (const CloudError& error) {
        engine::logInfo("AccountServices.learnAllPlayers - failed: {0}", error.what());
    }
    records_.KeepMembers(playerIds);
}

void AccountServices::forgetAccount(const std::string& userId) {
    // Someone else may have signed in since the deletion was asked for. Their players and session
    // are then left alone, and just the old id is removed.
    if (records_.GetCurrentUserId() == userId) {
        // The players go before the logout, while this account is still the current one.
        records_.forgetAllPlayers();
        session_.logout();
    }
    records_.RemoveUserId(userId);
    engine::saves().forgetEarlier();
}

// Both halves are needed. The note outlasts a loop that ended because another account came into
// use, and a repeated deletion that got its answer clears the note while the loop still runs.
bool AccountServices::isLookingAfterDeletion() const {
    return isLooking_ && !records_.lpdata.accountToDelete.empty();
}

/// A session that has ended proves nothing: any new password ends it.
engine::Task<void> AccountServices::lookAfterDeletion() {
    constexpr double betweenLooks = 2;  // seconds
    const std::string userId = records_.lpdata.accountToDelete;
    // The empty id is tested first, so that the flag isn't set when there is nothing to look for.
    // The exchange then tests and sets it in one go, which keeps a second loop from starting.
    if (userId.empty() || std::exchange(isLooking_, true)) co_return;
    const auto isCurrent = [&] { return records_.whoPlays().userId == userId; };
    std::optional<bool> isDeleted;
    // The wait comes first in each round. An empty isDeleted means that nobody has answered yet,
    // and the loop goes on while the same account is in use.
    do {
        co_await engine::tasks().delay(betweenLooks);
        if (session_.FIBIsConnected()) isDeleted = co_await isAccountDeleted(userId);
    } while (!isDeleted && isCurrent());
    isLooking_ = false;
    // The note is left in place here, so a later call can take up the question again.
    if (!isCurrent()) co_return;  // until its owner is back
    records_.lpdata.accountToDelete.clear();
    records_.SaveLPData();
    // Where the service still has the account, it stays signed in, and the listeners are told
    // false.
    if (*isDeleted) forgetAccount(records_.GetCurrentUserId());
    onDeletionKnown(*isDeleted);
}

engine::Task<void> AccountServices::lookAfterLapse() {
    constexpr double whenAway = 2, afterAnswer = 60;  // seconds until the next look
    // One loop at a time, and it runs for as long as the session counts as lapsed.
    if (!session_.hasLapsed() || std::exchange(isLookingAfterLapse_, true)) co_return;
    while (session_.hasLapsed()) {
        const std::string userId = records_.whoPlays().userId;
        std::optional<bool> isDeleted;
        if (session_.FIBIsConnected()) isDeleted = co_await isAccountDeleted(userId);
        // The session or the player may have changed during the request, so both are looked at
        // again before the answer is applied to this device.
        if (isDeleted == true && session_.hasLapsed() && records_.whoPlays().userId == userId)
            outliveAccount(userId);
        // Any answer, also that the account still exists, is followed by 60 seconds of rest.
        // Without one the next look comes after 2.
        co_await engine::tasks().delay(isDeleted ? afterAnswer : whenAway);
    }
    isLookingAfterLapse_ = false;
}

void AccountServices::outliveAccount(const std::string& userId) {
    // Where it was deleted on this device, all of it goes once that is known.
    if (records_.lpdata.accountToDelete == userId || std::exchange(outlived_, userId) == userId) return;
    records_.releaseTakenPlay();
    if (!records_.IsLockedPlayer()) return;
    records_.SetLockedPlayer(false);
    records_.RefreshUser();
}

// outlived_ keeps its id after the user has changed or signed in again, so it counts only together
// with a lapsed session of that same user.
bool AccountServices::isAccountGone() const {
    return session_.hasLapsed() && records_.whoPlays().userId == outlived_;
}

void AccountServices::leaveGoneAccount() { forgetAccount(records_.GetCurrentUserId()); }

// Empty stands for not knowing, be it a failed request or a reply without the member, and the
// loops above then ask again sooner. It must not be taken for false.
engine::Task<std::optional<bool>> AccountServices::isAccountDeleted(std::string userId) const {
    const auto reply =
        co_await callFunction("isAccountDeleted", {{"userId", userId}}, "Could not look for the account");
    if (!reply.Success() || !reply.Value().contains("deleted")) co_return std::nullopt;
    co_return reply.Value().at("deleted") == true;
}

// Tokens

Answer<QRCodeResult> AccountServices::FIBCreateQR(const std::string& url) const {
    return askFor<QRCodeResult>("createQRCode", {{"url", url}}, "dataURL", "Could not create the QR code");
}

Answer<LoginLinkResult> AccountServices::FIBCreateUserLoginLink(const std::string& userId,
                                                                bool qrcode) const {
    return askFor<LoginLinkResult>("createMyUserLoginLink", {{"userId", userId}, {"createQRCode", qrcode}},
                                   "url", "Could not create the link");
}

Answer<QRCodeResult> AccountServices::CreateMyUserLoginQRcode() const {
    return askFor<QRCodeResult>("createMyUserLoginQRcode", Json::object(), "dataURL",
                                "Could not create the QR code");
}

Answer<std::string> AccountServices::FIBCreateUserToken(std::string userId) const {
    return askFor<std::string>("createUserToken", {{"uid", userId}}, "token", "Empty token");
}

Answer<FIBVerifyTokenResult> AccountServices::FIBVerifyTokenAsync(std::string token) const {
    // The request is built before the first wait and lives in the coroutine, so it can be handed
    // on as a copy.
    const Json request{{"token", token}};
    try {
        // This bypasses callFunction, which would take a reply with an error member for a failure.
        // Here that member belongs to the verdict.
        co_return verdictOf(co_await askService("verifyToken", request));
    } catch (const CloudError& error) {
        co_return FIBGetResult<FIBVerifyTokenResult>::Create(errorText(error, tokenUnchecked), {});
    }
}

Answer<FIBVerifyTokenResult> AccountServices::FIBVerifyTokenWebRequestAsync(std::string token) const {
    const Json body{{"data", {{"token", token}}}};
    const engine::WebRequest request{
        .url = cloud().functionsAddress() + "verifyToken",
        .method = "POST",
        .headers = {{"Content-Type", "application/json"}, {"Authorization", "Bearer " + token}},
        .body = body.dump()};
    const engine::WebResponse response = co_await engine::sendWebRequest(request);
    const bool isAnswered = response.result == engine::WebResponse::Result::Success;
    // Without exceptions, broken JSON parses to a discarded value. Like the null used for a failed
    // request it is no object, so verdictOf reports both as unchecked.
    co_return verdictOf(isAnswered ? Json::parse(response.text, nullptr, /*allow_exceptions=*/false)
                                   : Json());
}

// Students' logins

Json AccountServices::aboutStudent(const std::string& playerId, const std::string& groupId,
                                   const Json& more) const {
    Json data{{"oid", session_.fib_currentOwnerId()},
              {"uid", session_.fib_currentUserId()},
              {"pid", playerId},
              {"gid", groupId}};
    // The additions are merged last, so one with the same name as an id would replace it.
    data.update(more);
    return data;
}

Answer<FIBRemoteAccessData> AccountServices::askForPassword(const char* function, std::string playerId,
                                                            Json request, const char* failure) const {
    // Read before the request, as the connection may be gone by the time it ends.
    const bool wasOnline = session_.FIBIsConnected();  // otherwise the service never heard of it
    // A fresh id marks this one request. The service's copy of it comes back in the login's wish,
    // which FIBFindRemoteAccess compares with the one kept here.
    const std::string wish = engine::createUuid(), key = lostPasswordKey(playerId);
    request["wish"] = wish;
    auto reply = co_await askFor<FIBRemoteAccessData>(function, std::move(request), "password", failure);
    // The password has arrived, so an earlier lost one no longer matters.
    if (reply.Success()) engine::settings().remove(key);
    // The service may have made a password whose answer never came. Other failures leave the
    // setting alone, so an earlier lost wish is still remembered.
    if (wasOnline && reply.ErrorText() == CloudErrors::noConnection) engine::settings().setText(key, wish);
    co_return reply;
}

Answer<FIBRemoteAccessData> AccountServices::FIBCreateRemoteAccess(const std::string& playerId,
                                                                   const std::string& groupId,
                                                                   const std::string& userName) const {
    return askForPassword("AddNewRemoteUser", playerId,
                          aboutStudent(playerId, groupId, {{"userName", userName}}),
                          "Could not create the login");
}

Answer<FIBRemoteAccessData> AccountServices::FIBResetRemotePassword(const std::string& playerId,
                                                                    const std::string& groupId) const {
    return askForPassword("resetRemotePassword", playerId, aboutStudent(playerId, groupId),
                          "Could not make a new password");
}

Answer<QRCodeResult> AccountServices::FIBCreateRemoteLoginQRcode(const std::string& playerId,
                                                                 const std::string& groupId) const {
    return askFor<QRCodeResult>("createRemoteLoginQRcode", aboutStudent(playerId, groupId), "dataURL",
                                "Could not create the QR code");
}

Answer<std::optional<FIBRemoteAccessData>> AccountServices::FIBFindRemoteAccess(std::string playerId,
                                                                                std::string groupId) const {
    using Result = FIBGetResult<std::optional<FIBRemoteAccessData>>;
    try {
        // Called directly, since a reply with an error, or without data, means here that there is
        // no login. That is a success with an empty value.
        const Json reply =
            co_await within(patience, cloud().call("findRemoteAccessData", aboutStudent(playerId, groupId)));
        if (reply.contains("error") || !reply.contains("data")) co_return Result::Create("", std::nullopt);
        auto login = fromCloud<FIBRemoteAccessData>(reply.at("data"));
        // Where a teacher is named, that id takes the place of the owner's.
        if (!login.teacherUiD.empty()) login.ownerId = login.teacherUiD;
        const std::string lost = engine::settings().text(lostPasswordKey(playerId));
        // If the kept wish equals the login's, its present password is the one that never arrived.
        // A request that didn't reach the service left an older wish there, so the two differ. The
        // test for empty keeps two missing wishes from matching.
        login.needsPassword |= !lost.empty() && lost == login.wish;
        co_return Result::Create("", login);
    } catch (const CloudError& error) {
        co_return Result::Create(errorText(error, "Could not look for the login"), std::nullopt);
    }
}

Done AccountServices::FIBChangeRemoteAccess(const std::string& playerId, const std::string& groupId,
                                            bool enabled) const {
    // The service stores the opposite of the parameter: enabled = false is sent as {"updates":
    // {"disabled": true}}.
    return callToChange("updateRemoteAccess",
                        aboutStudent(playerId, groupId, {{"updates", {{"disabled", !enabled}}}}),
                        "Could not change the login");
}

Done AccountServices::FIBDeleteRemoteAccess(const std::string& playerId, const std::string& groupId) const {
    return callToChange("deleteRemoteAccess", aboutStudent(playerId, groupId), "Could not delete the login");
}

Answer<RemoteLogin> AccountServices::FIBValidateRemoteLoginAndGetUserInformation(
    const std::string& userName, const std::string& password) const {
    return askFor<RemoteLogin>("getLoginInformationForUser", {{"userName", userName}, {"password", password}},
                               "uid", "Username and password do not match");
}

// The passcode

Answer<bool> AccountServices::HasUserPinCode() const {
    return askFor<bool>("hasPinCode", Json::object(), "hasPinCode", "Could not look for the passcode");
}

Answer<bool> AccountServices::ValidateUserPinCode(const std::string& pinCode) const {
    // An empty passcode can't be right, so it is answered with false and without a request.
    if (pinCode.empty()) return Answer<bool>::of(FIBGetResult<bool>::Create("", false));
    return askFor<bool>("checkPinCode", {{"pinCode", pinCode}}, "valid", "Could not check the passcode");
}

Done AccountServices::ChangeUserPinCode(const std::string& pinCode) const {
    // FIBUpdateSchoolUser leaves out empty details, so an empty passcode would change nothing and
    // could still be reported as a success.
    if (pinCode.empty()) return Done::of(FIBSaveResult::Create("The passcode is empty", ""));
    return FIBUpdateSchoolUser({.pinCode = pinCode});
}

Answer<bool> AccountServices::ValidatePassword(std::string password) const {
    try {
        co_await within(patience, cloud().auth.confirmPassword(std::move(password)));
        co_return FIBGetResult<bool>::Create("", true);
    } catch (const CloudError& error) {
        using enum CloudError::Code;
        // A wrong or missing password is a valid answer: false with no error text. Other errors
        // leave the question open and carry a text.
        const bool isAnswer = error.code == WrongPassword || error.code == MissingPassword;
        co_return FIBGetResult<bool>::Create(isAnswer ? "" : errorText(error, "Could not check the password"),
                                             false);
    }
}

}  // namespace Kelvaro
