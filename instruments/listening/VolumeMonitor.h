#pragma once

#include <cstdint>
#include <vector>

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace Kelvaro::SoundDetection {

struct ClapEvent {
    std::int64_t elapsedMilliSeconds = 0;  // by the recorder's clock
    int numConsecutiveClaps = 1;           // counts up while claps follow each other quickly
};

/// Hears claps in a row of levels: a loud one that comes soon after a silent one. Levels are in dB
/// below full scale. It goes by loudness alone, so a shout out of silence is a clap too; but of soft sounds
/// only those that are over at once.
class VolumeMonitor : public engine::Component {
public:
    enum class VolumeStatus { Silence, InBetween, Clap, Clap_High, Clap_Low };

    engine::Event<const ClapEvent&> ClapHandle;

    bool useLowAndHighClap = true;              // else both bands are a plain `Clap`
    double silenceThreshold = 0;                // a level at or below it is silence
    int risingEdgeThresholdInMilliSeconds = 0;  // a clap comes sooner than this after silence
    int maximumDelayBetweenConsecutiveClapsInMilliSeconds = 0;
    /// Down to this level soft claps count too, and those that follow need be no louder. By default none
    /// does.
    double softestClap = 0;

    /// `totalVolumes` is how many levels it remembers.
    VolumeMonitor& Initialize(int totalVolumes, double clap, double silence, int risingEdgeMilliSeconds,
                              int consecutiveMilliSeconds);
    /// Sets the bands: the high one begins here, the low one at an eighth of the sum of this and
    /// the silence threshold, which therefore is set first.
    void SetClapThreshold(double clap);
    /// Forgets all levels and claps.
    void Flush();

    void SetCurrentVolume(double volume, std::int64_t elapsedMilliSeconds);
    double GetCurrentVolume() const { return volumes_[volumeIndex_]; }
    VolumeStatus GetVolumeStatus(double volume) const;

    /// The last levels as a ring, with the newest at `volumeIndex`, and which of them began a clap.
    const std::vector<double>& volumes() const { return volumes_; }
    const std::vector<bool>& claps() const { return claps_; }
    std::size_t volumeIndex() const { return volumeIndex_; }

private:
    /// Of the level that came so many before the newest.
    std::size_t indexBefore(int levels) const {
        return (volumeIndex_ + volumes_.size() - std::size_t(levels) % volumes_.size()) % volumes_.size();
    }
    void setBands(double clap);
    void followSoftClaps(std::int64_t elapsedMilliSeconds, std::int64_t window);
    void reportClap(std::int64_t milliSeconds);

    double clapThreshold_ = 0;  // as it was set; the bands lie lower for a child that claps softly
    double highClapThreshold_ = 0, lowClapThreshold_ = 0;
    std::vector<double> volumes_{0};
    std::vector<bool> claps_{false};
    std::size_t volumeIndex_ = 0;
    std::int64_t lastLevel_ = 0, lastSilence_ = 0, lastClap_ = 0;  // milliseconds
    int numConsecutiveClaps_ = 1;
    VolumeStatus lastStatus_ = VolumeStatus::Silence;
};

inline bool IsClap(VolumeMonitor::VolumeStatus status) {
    using enum VolumeMonitor::VolumeStatus;
    return status == Clap || status == Clap_High || status == Clap_Low;
}

}  // namespace Kelvaro::SoundDetection
