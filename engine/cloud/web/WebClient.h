#pragma once

#include <memory>
#include <stop_token>
#include <string>

#include "engine/cloud/CloudSettings.h"
#include "engine/cloud/web/WebRequest.h"

namespace engine {

/// Makes one request at a time and waits for its answer, so it is not for the main thread. Its connection
/// stays open for the next one. The first client loads libcurl.
class WebClient {
public:
    /// With the file of a certificate, only servers that it vouches for are believed.
    explicit WebClient(std::string trustedCertificate = {});
    ~WebClient();

    WebResponse send(const WebRequest& request, const std::stop_token& givenUp = {});
    // By SMTP, encrypted unless the server is on loopback. They give why it didn't work, or nothing.

    /// Only sees whether the server would take a mail from this sender.
    std::string greetMailServer(const MailSettings& settings, const std::stop_token& givenUp);
    std::string sendMail(const MailSettings& settings, const std::string& to, const std::string& message,
                         const std::stop_token& givenUp);

private:
    struct Transfer;
    struct MailTransfer;

    const std::string trustedCertificate_;
    const std::shared_ptr<void> connections_;
};

}  // namespace engine
