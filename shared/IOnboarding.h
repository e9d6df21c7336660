#pragma once

namespace Kelvaro {

/// The first-run screens, as far as what stands on them has to know.
class IOnboarding {
public:
    enum class KelvaroUserType { family, teacher, student };

    virtual ~IOnboarding() = default;
    /// Who the person has said they are.
    virtual KelvaroUserType userType() const = 0;
    /// Asks them, and goes on to the sign-in from there.
    virtual void askWhoIsSettingUp() = 0;

    /// Unless it is forced, the steps that are left come first.
    virtual void call_ShowStartScene(bool useLoadingScene, bool force_showStartScene) = 0;
    /// Moves on after a sign-in.
    virtual void goToLastScreen() = 0;
    virtual void ShowSpinner() = 0;
    virtual void DismissSpinner() = 0;

    bool accountCreated = false;                    // somebody has signed in on the way
    bool hasSaidWho = false;                        // till then it is taken for a family
    static inline bool isNewAccountWished = false;  // by somebody who has to say first whom it is for
};

}  // namespace Kelvaro
