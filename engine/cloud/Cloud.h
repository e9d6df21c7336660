#pragma once

#include <filesystem>

#include "engine/cloud/CloudAuth.h"
#include "engine/cloud/CloudDatabase.h"
#include "engine/core/Service.h"

namespace engine {

/// The one door to the outside services that accounts and records live with: who is signed in, a
/// database, and functions that run there. Whatever stands behind it, answers come later and in order.
class Cloud : public Service<Cloud> {
    CloudLine line_;

public:
    enum class DependencyStatus { Available, Unavailable };

    explicit Cloud(std::filesystem::path file) : localFile(std::move(file)) {}

    /// Where a backend on this device keeps its data.
    const std::filesystem::path localFile;
    CloudConditions& conditions = line_.conditions;
    CloudAuth auth{line_};
    CloudDatabase database{line_};

    void connect(std::shared_ptr<CloudBackend> backend) { line_.backend = std::move(backend); }
    /// Whether everything that the services need is there. That doesn't take a connection.
    Task<DependencyStatus> checkDependencies();
    /// Runs a function as the user who is signed in. Fails with a `CloudError`, also when offline.
    Task<Json> call(std::string function, Json data = nullptr);

    /// Once a frame.
    void step();
};

inline Cloud& cloud() { return Cloud::current(); }

}  // namespace engine
