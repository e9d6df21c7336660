#pragma once

namespace Kelvaro {

/// The first-run screens, as far as what stands on them has to know.
class IOnboarding {
public:
    enum class KelvaroUserType { family, teacher, student };

    virtual ~IOnboarding() = default;
    /// Who the person has said they are.
    virtual KelvaroUserType userType() const = 0;
};

}  // namespace Kelvaro
