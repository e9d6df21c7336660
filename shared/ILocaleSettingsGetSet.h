#pragma once

#include <string>

namespace Kelvaro::SharedInterfaces {

/// Who keeps the chosen language.
class ILocaleSettingsGetSet {
public:
    virtual ~ILocaleSettingsGetSet() = default;

    virtual std::string getLocaleSetting() = 0;
    virtual void setLocaleSetting(const std::string& newLocaleSetting) = 0;
};

}  // namespace Kelvaro::SharedInterfaces
