#pragma once

#include "engine/scene/Component.h"
#include "shared/IDJDockManager.h"

namespace Kelvaro::SharedInterfaces {

/// What a dock component is derived from, so that others can hold it without knowing its class.
class ADJDockManager : public engine::Component, public IDJDockManager {};

}  // namespace Kelvaro::SharedInterfaces
