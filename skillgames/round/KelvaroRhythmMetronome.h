#pragma once

#include <memory>
#include <vector>

#include "engine/ui/Image.h"

namespace Kelvaro {

/// A row of dots that fills with the beats of the bar.
class KelvaroRhythmMetronome : public engine::Component {
public:
    engine::Ref<engine::SceneObject> metronomeCircleObject;  // what the dots are copied from
    std::vector<engine::Ref<engine::Image>> metronomeCircle;
    std::shared_ptr<engine::Picture> circleFull, circleEmpty;

    void setupMetronome(int timeSignatureNumerator);
    /// `tick` is the beat, from 1.
    void updateStatus(int tick);

    FIELDS(metronomeCircleObject, circleFull, circleEmpty)
};

/// Makes the time keeper's beats heard: those of a count-in, and of a song that has its metronome on.
class BeatClick : public engine::Component {
public:
    float loudness = 1;  // 0 to 1

    void onCreate() override;

    FIELDS(loudness)
};

}  // namespace Kelvaro
