#pragma once

#include <stop_token>
#include <vector>

#include "engine/cloud/CloudSettings.h"
#include "service/LocalProject.h"

namespace Kelvaro::Backend {

/// Believes an ID token that one of these providers has signed for this app, while it lasts. The providers'
/// keys are fetched when they are first needed.
LocalOutside::Vouch tokenCheck(const std::vector<engine::SignInProvider>& providers,
                               const std::stop_token& givenUp = {});

}  // namespace Kelvaro::Backend
