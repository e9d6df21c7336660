/*
 * Each level is sorted into silence, clap or in between, and kept in a ring. A loud level that
 * follows a silent one soon enough is reported at once; a soft one only when a later level shows
 * how fast it fell. Both ways end in `reportClap`, which counts claps in a row. Times must not run
 * backwards, since everything is judged by the distance between them.
 */
#include "instruments/listening/VolumeMonitor.h"

#include <algorithm>
#include <utility>

namespace Kelvaro::SoundDetection {

REGISTER(VolumeMonitor);

VolumeMonitor& VolumeMonitor::Initialize(int totalVolumes, double clap, double silence,
                                         int risingEdgeMilliSeconds, int consecutiveMilliSeconds) {
    silenceThreshold = silence;
    SetClapThreshold(clap);
    risingEdgeThresholdInMilliSeconds = risingEdgeMilliSeconds;
    maximumDelayBetweenConsecutiveClapsInMilliSeconds = consecutiveMilliSeconds;
    // At least one slot, as the index is taken modulo the size. `Flush` comes after, because it
    // fits `claps_` to this size and uses the delays set above.
    volumes_.resize(std::size_t(std::max(totalVolumes, 1)));
    Flush();
    return *this;
}

void VolumeMonitor::SetClapThreshold(double clap) { setBands(clapThreshold_ = clap); }

// Leaves `clapThreshold_` alone, so that `followSoftClaps` can lower the bands and later bring
// them back.
void VolumeMonitor::setBands(double clap) {
    highClapThreshold_ = clap;
    lowClapThreshold_ = (clap + silenceThreshold) / 8;
}

void VolumeMonitor::Flush() {
    std::ranges::fill(volumes_, 0);
    claps_.assign(volumes_.size(), false);
    volumeIndex_ = 0;
    lastLevel_ = 0;
    lastSilence_ = -risingEdgeThresholdInMilliSeconds;
    // Far enough back that the first clap, at 0 or later, starts a new row.
    lastClap_ = -maximumDelayBetweenConsecutiveClapsInMilliSeconds;
    numConsecutiveClaps_ = 1;
    lastStatus_ = VolumeStatus::Silence;
}

VolumeMonitor::VolumeStatus VolumeMonitor::GetVolumeStatus(double volume) const {
    using enum VolumeStatus;
    // Tested first, so silence wins where the bands overlap.
    if (volume <= silenceThreshold) return Silence;
    if (volume >= highClapThreshold_) return useLowAndHighClap ? Clap_High : Clap;
    if (volume >= lowClapThreshold_) return useLowAndHighClap ? Clap_Low : Clap;
    return InBetween;
}

void VolumeMonitor::SetCurrentVolume(double volume, std::int64_t elapsedMilliSeconds) {
    const VolumeStatus status = GetVolumeStatus(volume);
    if (status == VolumeStatus::Silence) lastSilence_ = elapsedMilliSeconds;
    // With 100 ms, silence at 1000 allows a clap at 1099 but not at 1100. Until some silence has
    // been heard after time 0, there is no clap.
    const bool wasJustSilent =
        lastSilence_ > 0 && elapsedMilliSeconds - lastSilence_ < risingEdgeThresholdInMilliSeconds;
    // Of several loud levels in a row only the first counts.
    const bool beginsClap = IsClap(status) && !IsClap(lastStatus_) && wasJustSilent;
    lastStatus_ = status;

    volumeIndex_ = (volumeIndex_ + 1) % volumes_.size();
    volumes_[volumeIndex_] = volume;
    claps_[volumeIndex_] = beginsClap;
    const std::int64_t window = elapsedMilliSeconds - std::exchange(lastLevel_, elapsedMilliSeconds);
    if (beginsClap) reportClap(elapsedMilliSeconds);
    // Comes after the ring is filled, since it reads the newest level from there.
    if (softestClap < 0) followSoftClaps(elapsedMilliSeconds, window);
}

/// They come out of silence and are over at once, within one level or two. Talk lasts, and takes the
/// threshold back up.
void VolumeMonitor::followSoftClaps(std::int64_t elapsedMilliSeconds, std::int64_t window) {
    constexpr double rise = 15, fallAtOnce = 8, fallInTwo = 15, room = 3;  // dB
    const auto levelBefore = [this](int levels) { return volumes_[indexBefore(levels)]; };
    // Three levels in a row above silence are no clap, so the bands return to where they were set.
    if (std::min({levelBefore(2), levelBefore(1), levelBefore(0)}) > silenceThreshold)
        setBands(clapThreshold_);
    // -60, -30, -39 passes one level back, with a rise of 30 and a fall of 9. -60, -30, -36, -46
    // passes only two back, with a fall of 16.
    for (const auto& [ago, fall] : {std::pair(1, fallAtOnce), {2, fallInTwo}}) {
        const double clap = levelBefore(ago);
        if (clap < softestClap || clap >= highClapThreshold_ || clap - levelBefore(ago + 1) < rise ||
            clap - levelBefore(0) < fall)
            continue;
        // The band now begins at or below this clap, so the look two levels back won't report it
        // again while the band stays there.
        setBands(std::max(softestClap, clap - room));
        claps_[indexBefore(ago)] = true;
        // Dates the clap back to its own level: found two back at 1000 ms with windows of 50, it
        // is reported at 900.
        return reportClap(elapsedMilliSeconds - ago * window);
    }
}

void VolumeMonitor::reportClap(std::int64_t milliSeconds) {
    // With a delay of 500 ms, claps at 1000, 1400 and 2000 count 1, 2, 1.
    const bool followsQuickly = milliSeconds - lastClap_ < maximumDelayBetweenConsecutiveClapsInMilliSeconds;
    numConsecutiveClaps_ = followsQuickly ? numConsecutiveClaps_ + 1 : 1;
    lastClap_ = milliSeconds;
    ClapHandle({milliSeconds, numConsecutiveClaps_});
}

}  // namespace Kelvaro::SoundDetection
