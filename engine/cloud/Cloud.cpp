#include "engine/cloud/Cloud.h"

#include "engine/core/Log.h"

namespace engine {

using Offline = CloudLine::Offline;

Task<Cloud::DependencyStatus> Cloud::checkDependencies() {
    return line_.ask(
        Offline::Fails, [](CloudBackend& backend, auto&) { backend.check(); },
        [this](auto& done) {
            try {
                done.result();
            } catch (const CloudError& error) {
                if (line_.backend && error.code == CloudError::Code::Offline)
                    return DependencyStatus::Available;
                logError("The outside services can't be used: {0}", error.what());
                return DependencyStatus::Unavailable;
            }
            return DependencyStatus::Available;
        });
}

Task<Json> Cloud::call(std::string function, Json data) {
    return line_.ask(Offline::Fails, [function = std::move(function), data = std::move(data)](
                                         CloudBackend& backend, auto& caller) {
        return backend.call(caller, function, data);
    });
}

void Cloud::step() {
    database.step();
    line_.step();
}

}  // namespace engine
