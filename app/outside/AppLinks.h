#pragma once

#include "app/outside/KelvaroBranchLinkData.h"
#include "engine/outside/Links.h"
#include "engine/scene/Routine.h"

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
    void beginSignIn();
    engine::Routine askBeforeSignIn(KelvaroBranchLinkData link);
    void signIn(const KelvaroBranchLinkData& link);

    GameManagerScript& game_;
    // One at a time: the next link takes the place of a question, but not of a sign-in.
    engine::RoutineHandle following_;
    bool isSigningIn_ = false;
};

}  // namespace Kelvaro
