#pragma once

#include "engine/scene/Component.h"

namespace Kelvaro {

/// What the start hub hands from one scene to the next. It stands beside the game manager.
class HubRoute : public engine::Component {
public:
    bool shopSelected = false;  // the hub is to open its token store
};

/// Only while there is a game manager.
HubRoute& hubRoute();

}  // namespace Kelvaro
