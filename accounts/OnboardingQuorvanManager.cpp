/*
 * Registers the onboarding component, so that the engine knows it.
 */
#include "accounts/OnboardingQuorvanManager.h"

namespace Kelvaro {

REGISTER(OnboardingQuorvanManager);

}  // namespace Kelvaro
