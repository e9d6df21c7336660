#pragma once

#include <memory>
#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/scene/Component.h"
#include "shared/LevelTypeEnum.h"
#include "skillgames/answers/MusicOptionsPanel.h"

// The small things on the screens of the listening games.

namespace Kelvaro {

/// Says what the chosen game asks of the child: as it begins, and whenever it is asked to.
class SpokenTask : public engine::Component {
public:
    struct Line {
        SharedUtil::LevelTypeEnum levelType{};
        std::shared_ptr<engine::AudioClip> clip, clipForSeveral;  // where several musicians are to be found
        FIELDS(levelType, clip, clipForSeveral)
    };
    std::vector<Line> lines;

    void say();
    void onStart() override { say(); }

    FIELDS(lines)
    OPERATIONS(say)
};

/// Two rows of answers don't fit below the theatre, so for those it steps aside.
class TheatreLayout : public engine::Component {
public:
    engine::Ref<SkillGame::MusicOptionsPanel> panel;
    engine::Vec2 asidePosition{0}, panelPosition{0}, panelSize{0};
    float asideScale = 1;

    void onStart() override;

    FIELDS(panel, asidePosition, asideScale, panelPosition, panelSize)
};

/// A hand that taps again and again, to invite a press. It rests on its parent's origin.
class HandPointing : public engine::Component {
public:
    bool startHandTap = false;     // set it to have the tapping begin
    float tapDistance = 0.5f;      // upwards
    float rotateDistance = 0.25f;  // in full turns
    float handTapSpeed = 0.25f;    // seconds for each half of a tap
    float handTapDelay = 0.5f;     // seconds between two

    void handTapDown();
    /// The move that is under way ends by itself.
    void stopHandPointing() { cancelCalls(); }

    void onFrame() override;

    FIELDS(startHandTap, tapDistance, rotateDistance, handTapSpeed, handTapDelay)
    OPERATIONS(stopHandPointing)

private:
    void handTapUp();
    void move(float share);
};

/// An instrument list. Where the level names its instruments, only those are offered.
class InstrumentSlider : public engine::Component {
public:
    void onStart() override;
};

// These two only mark what they are on.
class InstrumentItem : public engine::Component {};
class SkillGameBackgroundScaler : public engine::Component {};

}  // namespace Kelvaro
