#pragma once

#include "engine/scene/Component.h"

namespace Kelvaro {

/// Leads new people through their first steps.
class OnboardingQuorvanManager : public engine::Component {
public:
    enum class KelvaroUserType { family, teacher, student };

    KelvaroUserType kelvaroUserType = KelvaroUserType::family;

    FIELDS(kelvaroUserType)
};

}  // namespace Kelvaro
