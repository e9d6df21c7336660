#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "playerdata/LPData.h"
#include "playerdata/MainThreadTasks.h"
#include "playerdata/PData.h"
#include "playerdata/UData.h"

namespace Kelvaro {

/// Keeps what is known of the account and its players. It lives as long as the app runs.
class UserManagerScript : public engine::Component, public MainThreadTasks {
public:
    static inline engine::Ref<UserManagerScript> instance;
    /// The first-run screens lead to an account.
    static inline bool onboardingThroughSignIn = false;

    static bool TryGetInstance(engine::Ref<UserManagerScript>& userManager);

    /// From now on the records can be used.
    bool IsInitialized() const { return _isInitialized; }
    /// Ends when the records can be used, or after that many seconds.
    engine::Routine WaitforInit(float seconds);

    /// Whether a device that never showed the first-run screens is sent there.
    bool RequireOpeningScreenShown() const { return false; }
    /// To this account, or on this device.
    bool OpeningScreenShown() const { return _udata.openingScreenShown || lpdata.isOpeningScreenShown; }

    LPData lpdata;
    const UData& udata() const { return _udata; }
    const PData& pdata() const { return _pdata; }
    /// The language that was chosen, or "Automatic".
    std::string GetLocalization() const;
    /// Applies the change and saves it. `keys` names the members that it touches.
    void SaveUserData(const std::function<void(UData&)>& changes, const std::vector<std::string>& keys,
                      bool refresh);

    /// With the outside services, and then without them: what is on the device always serves.
    void setupUserManagerFirebase();
    void setupUserManagerNonFirebase();

    void onCreate() override;

private:
    UData _udata;
    PData _pdata;
    bool _isInitialized = false;
};

}  // namespace Kelvaro
