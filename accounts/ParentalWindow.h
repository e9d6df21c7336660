#pragma once

#include <string>

#include "app/road/IParentalGate.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

/// The window of the gate that keeps children from what is for parents.
class ParentalWindow : public engine::Component, public IParentalGate {
public:
    std::string screenToOpen;
    bool isStartScreen = true;  // off while a menu of levels is shown

    void setScreenToOpen(const std::string& screen) override { screenToOpen = screen; }

    FIELDS(screenToOpen)
};

}  // namespace Kelvaro
