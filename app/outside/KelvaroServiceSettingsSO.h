#pragma once

#include <string>

#include "engine/assets/ContentAsset.h"
#include "engine/core/Describe.h"

namespace Kelvaro {

/// What the outside services know this app by: "Settings/KelvaroServiceSettings.json".
class KelvaroServiceSettingsSO : public engine::ContentAsset {
public:
    std::string amplitudeKeyMusic, amplitudeKeyReading, amplitudeKeyKaraoke;
    std::string appsFlyerDevKey;    // empty: installs aren't attributed
    std::string accountMailDomain;  // of the addresses that the cloud makes up for accounts

    static const KelvaroServiceSettingsSO& get();
    /// Of this product.
    const std::string& amplitudeKey() const;

    FIELDS(amplitudeKeyMusic, amplitudeKeyReading, amplitudeKeyKaraoke, appsFlyerDevKey, accountMailDomain)
};

}  // namespace Kelvaro
