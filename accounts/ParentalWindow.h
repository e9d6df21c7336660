#pragma once

#include <string>

#include "engine/scene/Component.h"

namespace Kelvaro {

/// The window of the gate that keeps children from what is for parents.
class ParentalWindow : public engine::Component {
public:
    /// After a right answer; `SceneHelper::parentalGateWasAnsweredCorrectly` knows the names.
    std::string screenToOpen;

    FIELDS(screenToOpen)
};

}  // namespace Kelvaro
