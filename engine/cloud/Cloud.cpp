#include "engine/cloud/Cloud.h"

namespace engine {

Task<Cloud::DependencyStatus> Cloud::checkDependencies() const {
    const DependencyStatus status = dependencies;
    co_await tasks().delay(answersAfter);
    co_return status;
}

}  // namespace engine
