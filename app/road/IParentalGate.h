#pragma once

#include <functional>
#include <string>

namespace Kelvaro {

/// The gate that keeps children from what is for parents.
class IParentalGate {
public:
    virtual ~IParentalGate() = default;
    /// Where a right answer leads; `SceneHelper::parentalGateWasAnsweredCorrectly` knows the names.
    virtual void setScreenToOpen(const std::string& screen) = 0;
    virtual void ask(std::function<void()> action) = 0;

    /// By the start screen's gate. Elsewhere nobody gets by.
    static void askBefore(std::function<void()> action);
};

}  // namespace Kelvaro
