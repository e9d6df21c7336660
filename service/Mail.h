#pragma once

#include <filesystem>
#include <functional>
#include <stop_token>

#include "engine/cloud/CloudSettings.h"
#include "service/LocalProject.h"

namespace Kelvaro::Backend {

/// Sends by SMTP where the settings name a server; else each mail becomes a file in the folder "mail"
/// beside the service's file, for a day. It throws a `CloudError` where it can't.
std::function<void(const Mail&)> mailSender(const engine::MailSettings& settings,
                                            const std::filesystem::path& serviceFile,
                                            const std::stop_token& givenUp = {});
/// Takes away the files of those to one address.
std::function<void(const std::string& to)> mailRemover(const std::filesystem::path& serviceFile);
/// Throws where the server can't be used just now. None where the settings name no server.
std::function<void()> mailServerCheck(const engine::MailSettings& settings,
                                      const std::stop_token& givenUp = {});

}  // namespace Kelvaro::Backend
