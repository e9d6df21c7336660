#pragma once

#include <string>

namespace Kelvaro {

/// The gate that keeps children from what is for parents.
class IParentalGate {
public:
    virtual ~IParentalGate() = default;
    /// Where a right answer leads; `SceneHelper::parentalGateWasAnsweredCorrectly` knows the names.
    virtual void setScreenToOpen(const std::string& screen) = 0;
};

}  // namespace Kelvaro
