#pragma once

#include "engine/core/Event.h"
#include "engine/core/TextOrNone.h"
#include "playerdata/cloud/CloudRequests.h"

namespace Kelvaro {

class PlayerRecords;
class Session;

struct QRCodeResult {
    std::string dataURL;

    /// The SVG text in it.
    std::string drawing() const;

    FIELDS(dataURL)
};

struct LoginLinkResult {
    std::string url;
    std::optional<QRCodeResult> qrcode;

    FIELDS(url, qrcode)
};

/// The login with which a student plays at home.
struct FIBRemoteAccessData {
    std::string playerId, groupId, userName;
    std::string password;  // told only when it is made
    std::string ownerId, teacherUiD;
    bool disabled = false;
    bool needsPassword = false;  // the one that it had has ended, or was lost on its way here
    std::string wish;            // the request that its password was made for

    FIELDS(playerId, groupId, userName, password, ownerId, teacherUiD, disabled, needsPassword, wish)
};

/// Who has shown a student's name and password.
struct RemoteLogin {
    std::string uid, pid, gid;  // login, player and group

    FIELDS(uid, pid, gid)
};

/// What is empty stays as it is.
struct AccountDetails {
    engine::TextOrNone school, country, city, name, email, pinCode;

    FIELDS(school, country, city, name, email, pinCode)
};

/// What the service does for an account. Every request ends, and none fails with an exception.
class AccountServices {
public:
    template <class T>
    using Answer = engine::Task<FIBGetResult<T>>;
    using Done = engine::Task<FIBSaveResult>;

    AccountServices(PlayerRecords& records, Session& session) : records_(records), session_(session) {}

    /// "family" or "school".
    Done FIBCreateAccount(const std::string& accountType, const std::string& accountName) const;
    Done FIBConvertToFamilyAccount() const;
    Done FIBUpdateSchoolUser(const AccountDetails& details) const;
    /// To the account, wherever that is kept.
    void allowNews(bool isAllowed);
    /// Has the service know the last answer, however many tries and runs of the app that takes.
    engine::Task<void> tellNews() const;
    /// Where it works, nobody is signed in afterwards, and the account's files are gone from this device. It
    /// may end with `CloudErrors::unanswered`.
    Done FIBDeleteUserAndData();
    /// Finds out about a deletion that wasn't answered, also after a restart. Then `onDeletionKnown` says
    /// whether it has been done.
    engine::Task<void> lookAfterDeletion();
    engine::Event<bool> onDeletionKnown;
    bool isLookingAfterDeletion() const;
    /// Finds out whether the account has lapsed because it was deleted elsewhere. Then the lock of this
    /// device goes, too, since nobody has its passcode any more.
    engine::Task<void> lookAfterLapse();
    bool isAccountGone() const;
    /// Signs out of it, and takes away what it has left on this device.
    void leaveGoneAccount();
    /// None where nobody answers.
    engine::Task<std::optional<bool>> isAccountDeleted(std::string userId) const;
    /// The result is whether a mail has gone out, if there is such an account. Else the service keeps its
    /// letters as files.
    Answer<bool> forgotPassword(std::string emailInput) const;

    // Tokens, and the links that carry them.

    Answer<QRCodeResult> FIBCreateQR(const std::string& url) const;
    Answer<LoginLinkResult> FIBCreateUserLoginLink(const std::string& userId, bool qrcode) const;
    Answer<QRCodeResult> CreateMyUserLoginQRcode() const;
    Answer<std::string> FIBCreateUserToken(std::string userId) const;
    /// A token that isn't good is an answer, not a failure.
    Answer<FIBVerifyTokenResult> FIBVerifyTokenAsync(std::string token) const;
    /// The same by a plain web request, for a service that has an address.
    Answer<FIBVerifyTokenResult> FIBVerifyTokenWebRequestAsync(std::string token) const;

    // Students' logins, by their teacher.

    /// The name is a wish; the answer has the one that was free, and the password.
    Answer<FIBRemoteAccessData> FIBCreateRemoteAccess(const std::string& playerId, const std::string& groupId,
                                                      const std::string& userName) const;
    Answer<FIBRemoteAccessData> FIBResetRemotePassword(const std::string& playerId,
                                                       const std::string& groupId) const;
    Answer<QRCodeResult> FIBCreateRemoteLoginQRcode(const std::string& playerId,
                                                    const std::string& groupId) const;
    /// It succeeds with none for a player without a login.
    Answer<std::optional<FIBRemoteAccessData>> FIBFindRemoteAccess(std::string playerId,
                                                                   std::string groupId) const;
    Done FIBChangeRemoteAccess(const std::string& playerId, const std::string& groupId, bool enabled) const;
    Done FIBDeleteRemoteAccess(const std::string& playerId, const std::string& groupId) const;
    Answer<RemoteLogin> FIBValidateRemoteLoginAndGetUserInformation(const std::string& userName,
                                                                    const std::string& password) const;

    // The teacher's passcode. Only the service knows it, as a hash, and only it compares.

    Answer<bool> HasUserPinCode() const;
    Answer<bool> ValidateUserPinCode(const std::string& pinCode) const;
    Done ChangeUserPinCode(const std::string& pinCode) const;
    /// Whether it is the account's own, which lets a teacher set a passcode anew.
    Answer<bool> ValidatePassword(std::string password) const;

private:
    engine::Json aboutStudent(const std::string& playerId, const std::string& groupId,
                              const engine::Json& more = engine::Json::object()) const;

    /// Only the answer has the new password. Who gets none needs another.
    Answer<FIBRemoteAccessData> askForPassword(const char* function, std::string playerId,
                                               engine::Json request, const char* failure) const;

    engine::Task<void> learnAllPlayers();
    void forgetAccount(const std::string& userId);
    void outliveAccount(const std::string& userId);

    PlayerRecords& records_;
    Session& session_;
    bool isLooking_ = false, isLookingAfterLapse_ = false;
    std::string outlived_;  // the id of the account that was deleted elsewhere
};

}  // namespace Kelvaro
