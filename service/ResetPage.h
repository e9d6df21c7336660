#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <thread>

#include "engine/cloud/web/LoopbackPort.h"
#include "service/LocalCloud.h"

// A forgotten password: the mail, and the page that its link opens.

namespace Kelvaro::Backend {

constexpr const char* resetPagePath = "/reset";

Mail resetMail(const std::string& appName, const std::string& to, const std::string& pagesAddress,
               const std::string& token);

/// Asks for the new password; given the filled form, sets it.
std::string resetPage(LocalCloud& service, const engine::CloudCaller& caller, const std::string& token,
                      const std::string& form);

/// Shows that page where the service runs inside the app: from the first mail on, until the app ends.
class ResetDesk {
public:
    LocalCloud* service = nullptr;

    /// Gives its address.
    std::string open();

private:
    std::mutex mutex_;
    std::unique_ptr<engine::LoopbackPort> port_;
    std::jthread thread_;
};

}  // namespace Kelvaro::Backend
