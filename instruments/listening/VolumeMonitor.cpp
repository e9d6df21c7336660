#include "instruments/listening/VolumeMonitor.h"

#include <algorithm>

namespace Kelvaro::SoundDetection {

REGISTER(VolumeMonitor);

VolumeMonitor& VolumeMonitor::Initialize(int totalVolumes, double clap, double silence,
                                         int risingEdgeMilliSeconds, int consecutiveMilliSeconds) {
    silenceThreshold = silence;
    SetClapThreshold(clap);
    risingEdgeThresholdInMilliSeconds = risingEdgeMilliSeconds;
    maximumDelayBetweenConsecutiveClapsInMilliSeconds = consecutiveMilliSeconds;
    volumes_.resize(std::size_t(std::max(totalVolumes, 1)));
    Flush();
    return *this;
}

void VolumeMonitor::SetClapThreshold(double clap) {
    highClapThreshold_ = clap;
    lowClapThreshold_ = (clap + silenceThreshold) / 8;
}

void VolumeMonitor::Flush() {
    std::ranges::fill(volumes_, 0);
    claps_.assign(volumes_.size(), false);
    volumeIndex_ = 0;
    lastSilence_ = -risingEdgeThresholdInMilliSeconds;
    lastClap_ = -maximumDelayBetweenConsecutiveClapsInMilliSeconds;
    numConsecutiveClaps_ = 1;
    lastStatus_ = VolumeStatus::Silence;
}

VolumeMonitor::VolumeStatus VolumeMonitor::GetVolumeStatus(double volume) const {
    using enum VolumeStatus;
    if (volume <= silenceThreshold) return Silence;
    if (volume >= highClapThreshold_) return useLowAndHighClap ? Clap_High : Clap;
    if (volume >= lowClapThreshold_) return useLowAndHighClap ? Clap_Low : Clap;
    return InBetween;
}

void VolumeMonitor::SetCurrentVolume(double volume, std::int64_t elapsedMilliSeconds) {
    const VolumeStatus status = GetVolumeStatus(volume);
    if (status == VolumeStatus::Silence) lastSilence_ = elapsedMilliSeconds;
    const bool wasJustSilent =
        lastSilence_ > 0 && elapsedMilliSeconds - lastSilence_ < risingEdgeThresholdInMilliSeconds;
    const bool beginsClap = IsClap(status) && !IsClap(lastStatus_) && wasJustSilent;
    lastStatus_ = status;

    volumeIndex_ = (volumeIndex_ + 1) % volumes_.size();
    volumes_[volumeIndex_] = volume;
    claps_[volumeIndex_] = beginsClap;
    if (beginsClap) reportClap(elapsedMilliSeconds);
}

void VolumeMonitor::reportClap(std::int64_t milliSeconds) {
    const bool followsQuickly = milliSeconds - lastClap_ < maximumDelayBetweenConsecutiveClapsInMilliSeconds;
    numConsecutiveClaps_ = followsQuickly ? numConsecutiveClaps_ + 1 : 1;
    lastClap_ = milliSeconds;
    ClapHandle({milliSeconds, numConsecutiveClaps_});
}

}  // namespace Kelvaro::SoundDetection
