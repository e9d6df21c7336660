#pragma once

#include <string>

#include "engine/scene/Component.h"

namespace Kelvaro {

/// What the start hub and its maps hand from one scene to the next. It stands beside the game manager.
class HubRoute : public engine::Component {
public:
    std::string mapScene;  // of the map without a course whose level is played; empty where there is none
    bool shopSelected = false;  // the hub is to open its token store
};

/// Only while there is a game manager.
HubRoute& hubRoute();

}  // namespace Kelvaro
