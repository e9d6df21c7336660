#pragma once

#include <memory>

#include "engine/graphics/Picture.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

/// How a button of a group looks when it is the chosen one, and when another is.
class ButtonLayoutScript : public engine::Component {
public:
    std::shared_ptr<engine::Picture> buttonSelected, buttonUnselected;
    engine::Color textColorSelected, textColorUnselected;

    FIELDS(buttonSelected, buttonUnselected, textColorSelected, textColorUnselected)
};

}  // namespace Kelvaro
