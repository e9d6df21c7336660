#pragma once

#include "engine/ui/Image.h"

namespace Kelvaro {

/// Covers the map while a key that was just found whirls from its node to the middle of the screen.
class KeyFlight : public engine::Component {
public:
    engine::Ref<engine::SceneObject> flight;  // the key and its shine
    engine::Ref<engine::Image> key;

    /// Without a picture or a colour the key keeps its own.
    void fly(const engine::SceneObject& from, const std::shared_ptr<engine::Picture>& picture,
             engine::Color color);

    FIELDS(flight, key)
};

}  // namespace Kelvaro
