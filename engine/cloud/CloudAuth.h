#pragma once

#include "engine/cloud/CloudLine.h"
#include "engine/core/Event.h"

namespace engine {

/// Who is signed in. That lasts from one run to the next, and is known without a connection.
class CloudAuth {
public:
    explicit CloudAuth(CloudLine& line);

    /// None where nobody is.
    const CloudUserRef& currentUser() const { return user_; }
    /// Listeners hear how things stand after one is added, and after every sign-in and sign-out.
    int listen(const Object& owner, std::function<void()> listener);
    void stopListening(int listening) { stateChanged_.disconnect(listening); }

    /// The service no longer knows this device's session, as after a new password or when the account was
    /// deleted elsewhere. The device is signed out by then.
    Event<> onSessionEnded;

    // Each of these fails with a `CloudError`. Until one has worked, who was signed in stays so. Nobody is
    // signed in by an answer that comes after its token was cancelled.

    Task<CloudUserRef> signIn(CloudCredential credential, CancelToken wish = {});
    /// And signs them in.
    Task<CloudUserRef> createUser(std::string email, std::string password, CancelToken wish = {});
    /// The one who is signed in.
    Task<void> deleteUser();
    /// Whether a mail has gone out, if there is such an account. Else the service has no mail server, and
    /// keeps its letters as files.
    Task<bool> sendPasswordReset(std::string email);
    /// Works if it is the password of the one who is signed in, who stays so either way.
    Task<void> confirmPassword(std::string password);

    /// At once; the service hears of it when it can be reached.
    void signOut();

private:
    CloudUserRef begin(const CloudSession& session, const CancelToken& wish);
    void forgetSession();
    void reportState();

    CloudLine& line_;
    CloudUserRef user_;
    Event<> stateChanged_;
    bool isReportDue_ = false;
};

}  // namespace engine
