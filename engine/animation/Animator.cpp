/*
 * Plays all layers of an animation set side by side, each in one state with its own clock. In a
 * late frame a layer first follows a transition, then advances, calling events and moving on to
 * further states; when all layers have done so, show hands the tracks of their states to the
 * shared targets. The layers point into the animation set and refer to targets by index, so
 * neither may be rearranged after prepare.
 */
#include "engine/animation/Animator.h"

#include <algorithm>

#include "engine/core/Contains.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"

namespace engine {

REGISTER(Animator);

namespace {

Value valueOf(const Json& json) {
    if (json.is_boolean()) return json.get<bool>();
    if (json.is_number()) return json.get<double>();
    if (json.is_string()) return json.get<std::string>();
    return {};
}

}  // namespace

// Getting ready

void Animator::onEnable() {
    if (!animations) throw std::logic_error("it has no animations");
    if (layers_.empty()) prepare();
    enabledInFrame_ = Time::frame;
    if (std::exchange(startsAnew_, false))
        for (PlayingLayer& layer : layers_) {
            const int first = std::max(layer.layer->find(startState), 0);
            enter(layer, first);
            layer.time = std::min(startAt, layer.layer->states[std::size_t(first)].seconds);
        }
    // enter has just set the fade of the first state, but there is nothing yet to fade from.
    fade_ = 0;
    show(0);  // so that nobody sees it as it was before
}

// Switching off the component alone, with its object still active, leaves the state as it is for
// the next time.
void Animator::onDisable() { startsAnew_ = !keepsState && !object().isActiveInTree(); }

/// Every track finds once what it moves. When one doesn't, nothing is ready.
void Animator::prepare() {
    // Filled aside and moved in last: after a throw layers_ is still empty, so the next attempt
    // prepares again, and finds the targets already made.
    std::vector<PlayingLayer> layers;
    for (const AnimationLayer& layer : animations->layers) {
        PlayingLayer& playing = layers.emplace_back(PlayingLayer{&layer});
        for (const AnimationState& state : layer.states) {
            auto& targets = playing.targets.emplace_back();
            for (const AnimationTrack& track : state.tracks.all) targets.push_back(targetOf(track));
        }
    }
    layers_ = std::move(layers);
}

int Animator::targetOf(const AnimationTrack& track) {
    for (std::size_t i = 0; i < targets_.size(); ++i)
        if (targets_[i].isSame(track)) return int(i);
    targets_.emplace_back(object(), track, unit);
    return int(targets_.size()) - 1;
}

// Choosing what to play

void Animator::play(const std::string& state) { start(state, false); }
void Animator::playFromStart(const std::string& state) { start(state, true); }

// Only the first layer that has the state enters it. play leaves a state alone that is still
// running there; one that has ended begins again.
void Animator::start(const std::string& name, bool fromStart) {
    if (layers_.empty()) prepare();
    for (PlayingLayer& layer : layers_) {
        const int state = layer.layer->find(name);
        if (state < 0) continue;
        if (fromStart || layer.state != state || layer.hasEnded) enter(layer, state);
        // Keeps onEnable from putting the start state over one that was asked for before.
        startsAnew_ = false;
        return;
    }
    logError("{0} has no state named {1}, asked for by {2}", animations->path(), name, object().path());
}

bool Animator::has(std::string_view state) const {
    return animations && std::any_of(animations->layers.begin(), animations->layers.end(),
                                     [&](auto& layer) { return layer.find(state) >= 0; });
}

const std::string& Animator::current(int layer) const {
    const PlayingLayer& playing = layers_.at(std::size_t(layer));
    return playing.layer->states[std::size_t(playing.state)].name;
}

bool Animator::hasEnded(int layer) const { return layers_.at(std::size_t(layer)).hasEnded; }

void Animator::enter(PlayingLayer& layer, int state) {
    layer.state = state;
    layer.time = 0;
    layer.hasEnded = false;
    // Tells callEvents that an event has led elsewhere, even back into the same state.
    ++layer.timesEntered;
    fade_ = layer.layer->states[std::size_t(state)].fade;
}

// Transitions

void Animator::trigger(const std::string& name) {
    // 1 passes the default limit of 0.5; being listed in triggers_ is what lets useUp set it back
    // to 0.
    setNumber(name, 1);
    if (std::find(triggers_.begin(), triggers_.end(), name) == triggers_.end()) triggers_.push_back(name);
}

void Animator::setNumber(const std::string& name, float number) {
    if (!isAskedFor(name)) logWarning("no transition of {0} asks for {1}", animations->path(), name);
    told_[name] = number;
}

bool Animator::isAskedFor(const std::string& name) const {
    for (const AnimationLayer& layer : animations->layers)
        for (const AnimationTransition& transition : layer.transitions)
            for (const AnimationCondition& condition : transition.when.all)
                if (condition.name == name) return true;
    return false;
}

bool Animator::holds(const AnimationConditions& conditions) const {
    return std::all_of(conditions.all.begin(), conditions.all.end(),
                       [&](const AnimationCondition& condition) {
                           // What was never told counts as 0, so "!On" holds from the start.
                           auto told = told_.find(condition.name);
                           const float number = told == told_.end() ? 0 : told->second;
                           return condition.isAbove ? number > condition.limit : number < condition.limit;
                       });
}

bool Animator::isTriggered(const AnimationConditions& conditions) const {
    return std::any_of(
        conditions.all.begin(), conditions.all.end(),
        [&](const AnimationCondition& condition) { return contains(triggers_, condition.name); });
}

// Numbers set by setNumber alone stay. A trigger falls back to 0, so it serves one transition, and
// a later layer in the same frame no longer sees it.
void Animator::useUp(const AnimationConditions& conditions) {
    for (const AnimationCondition& condition : conditions.all)
        if (std::erase(triggers_, condition.name) > 0) told_[condition.name] = 0;
}

void Animator::followTransitions(PlayingLayer& layer) {
    const std::string& now = layer.layer->states[std::size_t(layer.state)].name;
    for (const AnimationTransition& transition : layer.layer->transitions) {
        // Only a trigger brings a state in the place of itself.
        const bool fits = transition.from.empty() ? transition.to != now || isTriggered(transition.when)
                                                  : transition.from == now;
        // The first that fits in the order of the list wins, and one call follows no more than
        // one.
        if (!fits || !holds(transition.when)) continue;
        useUp(transition.when);
        return enter(layer, layer.layer->find(transition.to));
    }
}

// Playing

void Animator::onLateFrame() {
    float delta = (inRealTime ? Time::realDelta : Time::delta) * speed;
    if (enabledInFrame_ == Time::frame) delta = 0;  // this frame shows the start
    for (PlayingLayer& layer : layers_) {
        followTransitions(layer);
        advance(layer, delta);
    }
    show(delta);
}

void Animator::advance(PlayingLayer& layer, float delta) {
    while (!layer.hasEnded) {
        const AnimationState& state = layer.layer->states[std::size_t(layer.state)];
        const float end = state.seconds, wanted = layer.time + delta * state.speed;
        if (wanted < end) {
            // When an event entered another state, that state's time is already set and must not
            // be overwritten.
            if (callEvents(layer, layer.time, wanted)) layer.time = wanted;
            return;
        }
        // callEvents leaves out the end of its range; this bit more lets an event at exactly 1.2
        // be called in a state of 1.2 seconds.
        constexpr float afterEnd = 1e-3f;
        if (!callEvents(layer, layer.time, end + afterEnd)) return;
        if (!state.next.empty()) {
            enter(layer, layer.layer->find(state.next));
        } else if (state.loops) {
            layer.time = 0;
        } else {
            layer.time = end;
            layer.hasEnded = true;
        }
        if (end <= 0) return;  // what takes no time has one turn a frame
        // What is left goes into the next state or round, in seconds before the state's speed: at
        // speed 2, wanted 1.4 and end 1.2 leave 0.1.
        delta = state.speed > 0 ? (wanted - end) / state.speed : 0;
    }
}

bool Animator::callEvents(PlayingLayer& layer, float from, float to) {
    const int entered = layer.timesEntered;
    for (const AnimationEvent& event : layer.layer->states[std::size_t(layer.state)].events) {
        // The start counts and the end doesn't, so an event at 0.3 is called once when one frame
        // ends at 0.3 and the next begins there.
        if (event.at < from || event.at >= to) continue;
        object().send(event.call, valueOf(event.value));
        if (layer.timesEntered != entered) return false;
    }
    return true;
}

void Animator::show(float delta) {
    // All are released first, so that a target which no track moves now fades back to its rest.
    for (AnimatedTarget& target : targets_) target.release();
    for (const PlayingLayer& layer : layers_) {
        const auto& tracks = layer.layer->states[std::size_t(layer.state)].tracks.all;
        const auto& targets = layer.targets[std::size_t(layer.state)];
        for (std::size_t i = 0; i < tracks.size(); ++i)
            targets_[std::size_t(targets[i])].move(tracks[i], layer.time);
    }
    for (AnimatedTarget& target : targets_) target.show(delta, fade_);
}

}  // namespace engine
