#pragma once

#include "app/outside/KelvaroBranchLinkData.h"
#include "engine/outside/Links.h"

namespace Kelvaro {

class GameManagerScript;

/// Follows the links to the app: to a screen, or to a sign-in.
class AppLinks {
public:
    explicit AppLinks(GameManagerScript& game) : game_(game) {}

    KelvaroBranchLinkData kelvaroBranchLinkData;  // of the last one
    bool signInSkolonUserDeeplink = false;        // it asks for the school platform's sign-in

    /// From now on; also to the one that has started the app.
    void listen();

private:
    void CallbackWithBranchUniversalObject(const engine::DeepLink& link);
    void followSkolonLink();
    void followActionLink();

    GameManagerScript& game_;
};

}  // namespace Kelvaro
