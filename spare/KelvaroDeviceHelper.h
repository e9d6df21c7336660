#pragma once

#include <string>

#include "engine/scene/Component.h"

namespace Kelvaro::Util::DeviceHelper {

struct KelvaroDeviceInfo;

/// Where the app runs and where it came from. The stores that would know have no say in this build:
/// every question about them is answered with no.
struct KelvaroDeviceHelper {
    enum class DeviceTypeEnum { Unknown = 0, iOS = 1, Android = 2, Editor = 16 };

    static constexpr DeviceTypeEnum DeviceType = DeviceTypeEnum::Android;
    static constexpr DeviceTypeEnum GetDeviceType() { return DeviceType; }
    static constexpr bool IsIos() { return DeviceType == DeviceTypeEnum::iOS; }
    static constexpr bool IsAndroid() { return DeviceType == DeviceTypeEnum::Android; }

    static constexpr bool IsRunningInTestEnvironment() { return false; }
    static constexpr bool IsRunningInStoreEnvironment() { return false; }
    static constexpr bool IsSimulator() { return false; }
    static constexpr bool IsiOSAppOnMac() { return false; }
    static constexpr bool HasEmbeddedMobileProvision() { return false; }

    static KelvaroDeviceInfo GetKelvaroDeviceInfo();
    /// Made when first asked for.
    static const KelvaroDeviceInfo& GetCachedKelvaroDeviceInfo();
    static void ResetCachedKelvaroDeviceInfo();
    static void LogIosDeviceDetails();
};

struct KelvaroDeviceInfo {
    KelvaroDeviceHelper::DeviceTypeEnum DeviceType{};
    bool IsRunningInTestEnvironment = false;
    bool IsRunningInStoreEnvironment = false;
    bool IsSimulator = false;
    std::string AppBuildDate, AppInstallDate, AppUpdateDate, AppVersion, AppBuild;

    bool IsIos() const { return DeviceType == KelvaroDeviceHelper::DeviceTypeEnum::iOS; }
    bool IsAndroid() const { return DeviceType == KelvaroDeviceHelper::DeviceTypeEnum::Android; }
    static KelvaroDeviceInfo CreateInfo(KelvaroDeviceHelper::DeviceTypeEnum type) { return {type}; }
};

/// Writes all of it to the log, every frame; for developers.
class KelvaroDeviceHelperInfo : public engine::Component {
public:
    void onFrame() override { KelvaroDeviceHelper::LogIosDeviceDetails(); }
};

}  // namespace Kelvaro::Util::DeviceHelper
