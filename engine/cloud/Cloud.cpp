/*
 * Joins accounts, database and functions over one shared line to a backend. An empty server
 * address means that the service runs on this device, and several answers here hang on that.
 * Requests go through the line and come back as tasks. `step` moves the database and the line on,
 * once a frame.
 */
#include "engine/cloud/Cloud.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/files/Files.h"

namespace engine {

Cloud::Cloud(std::filesystem::path file, std::string address, bool holdsFrames)
    : localFile(std::move(file)), givenAddress(std::move(address)) {
    line_.holdsFrames = holdsFrames;
}

DateTime Cloud::now() const { return Time::date.plus(database.clockOffset()); }

Task<Cloud::DependencyStatus> Cloud::checkDependencies() {
    if (!isOnThisDevice()) return line_.tell([] { return DependencyStatus::Available; });
    return line_.ask(
        {}, [](CloudBackend& backend, auto&) { backend.check(); },
        [this](auto& done) {
            try {
                done.result();
            } catch (const CloudError& error) {
                // With a backend in place, being offline doesn't count as a missing service. Any
                // other `CloudError` does, and so does being offline without a backend.
                if (line_.hasBackend() && error.code == CloudError::Code::Offline)
                    return DependencyStatus::Available;
                logError("The outside services can't be used: {0}", error.what());
                return DependencyStatus::Unavailable;
            }
            return DependencyStatus::Available;
        });
}

Task<Json> Cloud::call(std::string function, Json data) {
    return line_.ask(
        {}, [function = std::move(function), data = std::move(data)](CloudBackend& backend, auto& caller) {
            return backend.call(caller, function, data);
        });
}

std::string Cloud::functionsAddress() const {
    return isOnThisDevice() ? "" : line_.address() + "/functions/";
}

std::string Cloud::serverName() const {
    const std::string& address = line_.address();
    const std::size_t scheme = address.find("://");
    // Skips the three characters of the separator. An address without one is given whole, so an
    // empty one stays empty.
    return scheme == address.npos ? address : address.substr(scheme + 3);
}

bool Cloud::isOnlyHere() const {
    return line_.address().empty() && localFile.parent_path() == files().folder().parent_path();
}

void Cloud::step() {
    database.step();
    line_.step();
}

}  // namespace engine
