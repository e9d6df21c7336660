#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/animation/AnimatedTarget.h"
#include "engine/animation/AnimationSet.h"
#include "engine/scene/Component.h"

namespace engine {

/// Moves its object and what is below it as an animation file says; AnimationSet.h shows one.
///
///     animator.play("wave");            // by name, on whichever layer has that state
///     animator.trigger("greet");        // lets a transition happen, once
///     animator.setFlag("On", true);     // … as long as this holds
///
/// Enabling it starts the first state of each layer. Disabled, it stays where it is, and goes on
/// from there; it starts anew when its object was switched off, unless `keepsState`.
class Animator : public Component {
public:
    static constexpr int ORDER_EXECUTION = -10000;  // moves before any other onLateFrame looks

    Ref<AnimationSet> animations;
    float speed = 1;
    float unit = 1;           // how long 1 of the file's positions is here, read once
    std::string startState;   // in place of the first one of the layer that has it
    float startAt = 0;        // seconds into the first states, so that several don't move in step
    bool inRealTime = false;  // goes on while the game is paused
    bool keepsState = false;

    /// Does nothing to a state that is playing already.
    void play(const std::string& state);
    void playFromStart(const std::string& state);
    bool has(std::string_view state) const;

    /// Waits for a transition that asks for it.
    void trigger(const std::string& name);
    void setFlag(const std::string& name, bool isOn) { setNumber(name, isOn ? 1 : 0); }
    void setNumber(const std::string& name, float number);

    const std::string& current(int layer = 0) const;
    /// A state that does not loop has come to its end.
    bool hasEnded(int layer = 0) const;

    void onEnable() override;
    void onDisable() override;
    void onLateFrame() override;

    FIELDS(animations, speed, unit, startState, startAt, inRealTime, keepsState)
    OPERATIONS(play, playFromStart, trigger)

private:
    struct PlayingLayer {
        const AnimationLayer* layer;
        std::vector<std::vector<int>> targets;  // for each state that of each of its tracks
        int state = 0;
        float time = 0;  // within the state
        bool hasEnded = false;
        int timesEntered = 0;  // tells whether an event has brought another state
    };

    void prepare();
    int targetOf(const AnimationTrack& track);
    void start(const std::string& state, bool fromStart);
    void enter(PlayingLayer& layer, int state);
    void followTransitions(PlayingLayer& layer);
    bool holds(const AnimationConditions& conditions) const;
    bool isTriggered(const AnimationConditions& conditions) const;
    void useUp(const AnimationConditions& conditions);
    void advance(PlayingLayer& layer, float delta);
    /// False when one of them has brought another state.
    bool callEvents(PlayingLayer& layer, float from, float to);
    void show(float delta);
    bool isAskedFor(const std::string& name) const;

    std::vector<PlayingLayer> layers_;
    std::vector<AnimatedTarget> targets_;
    float fade_ = 0;                     // of the state that was entered last
    std::map<std::string, float> told_;  // flags are 1 or 0
    std::vector<std::string> triggers_;  // those of them that one transition uses up
    bool startsAnew_ = true;
    long enabledInFrame_ = 0;
};

}  // namespace engine
