#pragma once

#include <optional>
#include <string>

#include "engine/scene/Component.h"

namespace Kelvaro {

/// A patch of colour with initials that can be read on it: a group's or a player's picture.
class Monogram : public engine::Component {
public:
    /// No colour: the app's own violet.
    void show(const std::string& initials, std::optional<engine::Color> color);
};

}  // namespace Kelvaro
