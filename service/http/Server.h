#pragma once

#include "engine/cloud/CloudSettings.h"
#include "service/LocalCloud.h"
#include "service/http/HttpServer.h"
#include "service/http/WaitingRoom.h"
#include "service/http/Workers.h"

namespace Kelvaro::Backend {

/// The service that also runs inside the app, for devices that reach it over the network.
class Server {
public:
    /// The links in mails begin with `settings.address`, or with the address that it listens at.
    Server(const std::filesystem::path& file, LocalProject project, const engine::CloudSettings& settings,
           HttpServer::Options options);
    /// Answers what it has begun, and sends the rest away.
    ~Server();

    std::string address() const { return http_->address(); }
    /// About once a second.
    void step();

private:
    void take(const HttpRequest& request, Respond respond);
    void answerOrKeep(const HttpRequest& request, const Respond& respond);

    std::stop_source ending_;  // for what waits for somebody else
    WaitingRoom room_;
    LocalCloud service_;
    // Queues of their own, so that a class that signs in holds up no save, and a silent mail server neither.
    Workers quick_{8, 10'000}, slow_{8, 200}, mails_{8, 200};
    std::optional<HttpServer> http_;
};

}  // namespace Kelvaro::Backend
