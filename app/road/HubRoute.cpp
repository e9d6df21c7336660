/*
 * Keeps one `HubRoute` on the game manager's object, added when first asked for.
 */
#include "app/road/HubRoute.h"

#include "app/GameManagerScript.h"

namespace Kelvaro {

REGISTER(HubRoute);

HubRoute& hubRoute() { return GameManagerScript::instance->object().getOrAdd<HubRoute>(); }

}  // namespace Kelvaro
