#pragma once

#include "engine/core/Service.h"
#include "engine/tasks/Tasks.h"

namespace engine {

/// The outside services that accounts and records live with. What answers here is on this device;
/// like one far away it answers later, never inside the call.
class Cloud : public Service<Cloud> {
public:
    enum class DependencyStatus { Available, Unavailable };

    /// Whether everything that the services need is there.
    Task<DependencyStatus> checkDependencies() const;

    // How it behaves; for tests.

    DependencyStatus dependencies = DependencyStatus::Available;
    double answersAfter = 0;  // seconds; a negative number: never
};

inline Cloud& cloud() { return Cloud::current(); }

}  // namespace engine
