#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/cloud/CloudBackend.h"

namespace engine {

/// What has to reach the service, in this run of the app or in a later one.
struct CloudLetter {
    std::string session;
    std::optional<CloudChanges> changes;  // none: the session is over
};

/// The file in which letters wait for the next run. Like all of the app's files, only its owner can read it.
class CloudOutbox {
public:
    using Letters = std::vector<std::shared_ptr<const CloudLetter>>;

    const Letters& load();
    /// These and no others. It costs nothing while they are the same.
    void keep(Letters letters);

private:
    Letters kept_;
};

}  // namespace engine
