#pragma once

#include <filesystem>
#include <string>

#include "service/LocalProject.h"

namespace Kelvaro::Backend {

/// Below the assets: the `CloudSettings` of the app and of the server.
constexpr const char* settingsFile = "Settings/KelvaroCloud.json";

/// The app's side of the service: its rights of access and its functions. All of it runs off the
/// main thread, and trusts nothing that a caller sends.
LocalProject kelvaroProject();

/// Deletes the account that has this address, for whoever runs the service.
void deleteAccount(const std::filesystem::path& file, const std::string& email);

/// Lets the account that has this address now review the gallery, or no longer. `file` is the service's data.
/// Only an address that a mail or a provider has proven will do, as anybody may sign up with any.
void setModerator(const std::filesystem::path& file, const std::string& email, bool moderates);

}  // namespace Kelvaro::Backend
