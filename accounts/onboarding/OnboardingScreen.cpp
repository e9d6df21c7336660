/*
 * Finds the manager on an object above; one must be there, since the result is dereferenced.
 */
#include "accounts/onboarding/OnboardingScreen.h"

#include "accounts/onboarding/OnboardingQuorvanManager.h"

namespace Kelvaro {

OnboardingQuorvanManager& OnboardingScreen::manager() const {
    return *object().getAbove<OnboardingQuorvanManager>();
}

}  // namespace Kelvaro
