/*
 * Gathers the build's constant answers about its device into one record, which callers can have
 * fresh or from a cache shared by the whole program. The cache is filled on first request and kept
 * until it is reset. Logging takes a fresh record and leaves the cache alone.
 */
#include "spare/KelvaroDeviceHelper.h"

#include <optional>

#include "engine/core/Log.h"

namespace Kelvaro::Util::DeviceHelper {

REGISTER(KelvaroDeviceHelperInfo);

namespace {
std::optional<KelvaroDeviceInfo> cachedInfo;
}

KelvaroDeviceInfo KelvaroDeviceHelper::GetKelvaroDeviceInfo() {
    // Sets the type only: the dates, version and build stay empty strings and are logged so.
    KelvaroDeviceInfo info = KelvaroDeviceInfo::CreateInfo(DeviceType);
    info.IsRunningInTestEnvironment = IsRunningInTestEnvironment();
    info.IsRunningInStoreEnvironment = IsRunningInStoreEnvironment();
    info.IsSimulator = IsSimulator();
    return info;
}

// The reference points into the cache, so don't hold it across a reset.
const KelvaroDeviceInfo& KelvaroDeviceHelper::GetCachedKelvaroDeviceInfo() {
    if (!cachedInfo) cachedInfo = GetKelvaroDeviceInfo();
    return *cachedInfo;
}

void KelvaroDeviceHelper::ResetCachedKelvaroDeviceInfo() { cachedInfo.reset(); }

void KelvaroDeviceHelper::LogIosDeviceDetails() {
    const KelvaroDeviceInfo info = GetKelvaroDeviceInfo();
    const auto log = [](const char* query, const std::string& answer) {
        engine::logInfo("KelvaroDeviceHelper_{0}: {1}", query, answer);
    };
    const auto yesOrNo = [](bool answer) { return answer ? " YES " : " NO "; };
    log("isRunningInTestFlightEnvironment", yesOrNo(info.IsRunningInTestEnvironment));
    log("isRunningInAppStoreEnvironment", yesOrNo(info.IsRunningInStoreEnvironment));
    log("isSimulator", yesOrNo(info.IsSimulator));
    log("appBuildDate", info.AppBuildDate);
    log("appInstallDate", info.AppInstallDate);
    log("appUpdateDate", info.AppUpdateDate);
    log("appVersion", info.AppVersion);
    log("appBuild", info.AppBuild);
}

}  // namespace Kelvaro::Util::DeviceHelper
