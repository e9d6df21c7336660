/*
 * Keeps who is signed in, in three places that change together: `user_`, the line's session token
 * and the saved file. `begin` sets them after a sign-in or a new account, and `forgetSession`
 * clears them; both then have the listeners told through `reportState`. At the start they are
 * filled from the file, without asking the service.
 */
#include "engine/cloud/CloudAuth.h"

#include "engine/core/Log.h"
#include "engine/files/Saves.h"

namespace engine {

namespace {
constexpr const char* sessionFile = "session.json";
}

CloudAuth::CloudAuth(CloudLine& line) : line_(line) {
    line_.onSessionEnded = [this] {
        logInfo("The service has ended this device's session");
        forgetSession();
        onSessionEnded();
    };
    const auto kept = saves().load<CloudSession>(sessionFile);
    if (!kept || kept->user.id.empty()) return;
    user_ = std::make_shared<CloudUser>(kept->user);
    line_.session = kept->token;
}

int CloudAuth::listen(const Object& owner, std::function<void()> listener) {
    reportState();
    return stateChanged_.connect(owner, std::move(listener));
}

void CloudAuth::reportState() {
    // Changes made before the report goes out share one. The flag is cleared before the listeners
    // run, so a change that one of them makes is reported anew.
    if (std::exchange(isReportDue_, true)) return;
    line_.tell([this] {
        isReportDue_ = false;
        stateChanged_();
    });
}

Task<CloudUserRef> CloudAuth::signIn(CloudCredential credential, CancelToken wish) {
    return line_.ask(
        {}, [=](CloudBackend& backend, auto& caller) { return backend.signIn(caller, credential); },
        [=, this](auto& done) { return begin(done.result(), wish); });
}

Task<CloudUserRef> CloudAuth::createUser(std::string email, std::string password, CancelToken wish) {
    return line_.ask(
        {}, [=](CloudBackend& backend, auto& caller) { return backend.createUser(caller, email, password); },
        [=, this](auto& done) { return begin(done.result(), wish); });
}

Task<void> CloudAuth::deleteUser() {
    return line_.ask(
        {}, [](CloudBackend& backend, auto& caller) { backend.deleteUser(caller); },
        [this, deleted = user_](auto& done) {
            done.result();
            // Someone may have signed in while the answer was on its way. That made another user
            // object, so they stay signed in.
            if (user_ == deleted) forgetSession();
        });
}

Task<bool> CloudAuth::sendPasswordReset(std::string email) {
    return line_.ask(
        {}, [=](CloudBackend& backend, auto& caller) { return backend.sendPasswordReset(caller, email); });
}

Task<void> CloudAuth::confirmPassword(std::string password) {
    const CloudCredential credential{CloudCredential::password, std::move(password),
                                     user_ ? user_->email : ""};
    return line_.ask({}, [=](CloudBackend& backend, const CloudCaller& caller) {
        CloudCaller proven = caller;
        // The password is proven by a second session, which is ended at once. Its token goes only
        // into a copy of the caller, so the device's own session stays as it was.
        proven.session = backend.signIn(caller, credential).token;
        backend.signOut(proven);
    });
}

CloudUserRef CloudAuth::begin(const CloudSession& session, const CancelToken& wish) {
    if (wish.isCancelled()) {
        // The service has already opened this session, so its token is posted to have it ended.
        line_.post({session.token});
        throw CloudError(CloudError::Code::Cancelled, "nobody waited for this sign-in any more");
    }
    // Has to come before the new token is set, else that one would be posted and cleared in place
    // of the old.
    signOut();
    user_ = std::make_shared<CloudUser>(session.user);
    line_.session = session.token;
    saves().save(sessionFile, session);
    reportState();
    return user_;
}

void CloudAuth::signOut() {
    if (!user_) return;
    line_.post({line_.session});
    forgetSession();
}

void CloudAuth::forgetSession() {
    line_.session.clear();
    user_ = nullptr;
    saves().remove(sessionFile);
    reportState();
}

}  // namespace engine
