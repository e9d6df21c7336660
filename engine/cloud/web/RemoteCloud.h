#pragma once

#include <memory>
#include <mutex>

#include "engine/cloud/CloudBackend.h"
#include "engine/cloud/web/WebClient.h"

namespace engine {

/// The outside services on a server. `service/http/Protocol.h` is the other end, and describes what is
/// spoken.
class RemoteCloud : public CloudBackend {
public:
    /// Throws for plain HTTP that would leave this machine.
    explicit RemoteCloud(std::string address, std::string trustedCertificate = {});

    double timeOut = 15;  // seconds; a question that the server may keep gets more

    std::string address() const override { return address_; }
    CloudSession signIn(const CloudCaller& caller, const CloudCredential& credential) override;
    CloudSession createUser(const CloudCaller& caller, const std::string& email,
                            const std::string& password) override;
    void signOut(const CloudCaller& caller) override;
    void deleteUser(const CloudCaller& caller) override;
    bool sendPasswordReset(const CloudCaller& caller, const std::string& email) override;
    Json read(const CloudCaller& caller, const CloudPath& path) override;
    void write(const CloudCaller& caller, const CloudChanges& changes) override;
    bool replace(const CloudCaller& caller, const CloudPath& path, const std::string& fingerprint,
                 const Json& value) override;
    CloudNews news(const CloudCaller& caller, const CloudQuestion& question) override;
    Json call(const CloudCaller& caller, const std::string& function, const Json& data) override;

    /// Seconds after which a server answers a question that it has kept, with or without news.
    static constexpr double longestWait = 25;
    /// Bytes that a server takes in one request.
    static constexpr std::size_t largestRequest = 2 << 20;

private:
    Json ask(const CloudCaller& caller, const std::string& operation, const Json& arguments, double wait = 0);
    WebResponse send(const WebRequest& request, const std::stop_token& givenUp);

    std::string address_;
    const std::string trustedCertificate_;
    std::mutex mutex_;
    std::vector<std::unique_ptr<WebClient>> idleClients_;
    std::string lastTrouble_;
};

}  // namespace engine
