#pragma once

namespace Kelvaro {

/// What is remembered of this device, in its settings.
struct LPData {
    bool isOpeningScreenShown = false;

    void LoadLocalData();
    void SaveLocalData() const;
};

}  // namespace Kelvaro
