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

    // Each of these fails with a `CloudError`. Until one has worked, who was signed in stays so.

    Task<CloudUserRef> signIn(CloudCredential credential);
    /// And signs them in.
    Task<CloudUserRef> createUser(std::string email, std::string password);
    /// The one who is signed in.
    Task<void> deleteUser();
    Task<void> sendPasswordReset(std::string email);
    /// Works if it is the password of the one who is signed in, who stays so either way.
    Task<void> confirmPassword(std::string password);

    /// At once; the service hears of it when it can be reached.
    void signOut();

private:
    CloudUserRef begin(const CloudSession& session);
    void forgetSession();
    void reportState();

    CloudLine& line_;
    CloudUserRef user_;
    Event<> stateChanged_;
    bool isReportDue_ = false;
};

}  // namespace engine
