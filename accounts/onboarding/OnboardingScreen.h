#pragma once

#include "engine/scene/Component.h"

namespace Kelvaro {

class OnboardingQuorvanManager;

/// On a screen of the pager that does more than stand there.
class OnboardingScreen : public engine::Component {
public:
    /// It has just been shown, beside the picture.
    virtual void slideIn() {}
    /// The person wants to go on. False: it has something to finish, and goes on by itself then.
    virtual bool leave() { return true; }
    /// The person wants to go back. False: it did so within itself.
    virtual bool goBack() { return true; }

protected:
    /// The one on an object above.
    OnboardingQuorvanManager& manager() const;
};

}  // namespace Kelvaro
