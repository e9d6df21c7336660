#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/animation/Curve.h"
#include "engine/assets/ContentAsset.h"
#include "engine/core/Describe.h"

namespace engine {

// What an `Animator` can play, as people write it in assets/animations:
//
//     {"AnimationSet": {"layers": [{
//         "name": "body",
//         "states": [
//             {"name": "idle", "seconds": 3, "loops": true,
//              "tracks": {"body.scale": [[0, 1], [1.5, [1.02, 0.97]], [3, 1]]}},
//             {"name": "wave", "seconds": 1.2, "fade": 0.2, "next": "idle",
//              "tracks": {"body/armRight.rotation": [[0, 0], [0.3, 130], [0.6, 90], [1.2, 0]]},
//              "events": [{"at": 0.3, "call": "playAudioFile"}]}],
//         "transitions": [{"from": "idle", "when": "greet", "to": "wave"}]}]}}
//
// The first state is where the layer starts. A track says what moves, an object below the
// animator and one of
//     position, rotation, scale    added to where the object rests: an offset in its parent,
//                                  degrees, a factor
//     active                       shown or not
//     Class.field                  of a component there, as in "body/eyes:Image.color"
// and its keys, each a time in seconds and a value. The animator's own object goes without a
// path: "rotation", ":Image.color". Numbers, vectors and colours go smoothly from key to key;
// all else changes at the key. Instead of a list of keys there may be
//     {"shape": "Linear", "keys": [[0, 0], [1, 360]]}
//     {"every": 0.1, "values": ["pictures/a.svg", "pictures/b.svg"]}

/// One thing that a state moves.
struct AnimationTrack {
    enum class Target { Position, Rotation, Scale, Active, Field };

    /// A value that can't lie between two others.
    struct HeldKey {
        float time;
        std::shared_ptr<void> value;
    };

    std::string path;  // of the object, from the animator's own; that one when empty
    Target target = Target::Field;
    const ClassInfo* component = nullptr;
    const FieldInfo* field = nullptr;
    std::vector<Curve> curves;      // one for each number of the value
    std::vector<HeldKey> heldKeys;  // or these

    bool isSameTarget(const AnimationTrack& other) const {
        return path == other.path && target == other.target && component == other.component &&
               field == other.field;
    }
    /// None before the first key.
    std::shared_ptr<void> heldAt(float time) const;
};

struct AnimationTracks {
    std::vector<AnimationTrack> all;
};
void readField(const Json& from, AnimationTracks& to, Reader& reader);
void writeField(const AnimationTracks& from, Json& to);

/// Calls an operation of a component beside the animator.
struct AnimationEvent {
    float at = 0;  // seconds
    std::string call;
    Json value;  // a number, a text or true or false; may be left out

    FIELDS(at, call, value)
};

struct AnimationState {
    std::string name;
    float seconds = 0;  // 0: until its last key or event
    bool loops = false;
    float speed = 1;
    float fade = 0;    // seconds that it takes from the state before
    std::string next;  // what follows when it has ended; else it stays at its end
    AnimationTracks tracks;
    std::vector<AnimationEvent> events;

    FIELDS(name, seconds, loops, speed, fade, next, tracks, events)
};

/// "greet", "!On" or "X > 0.5": what an animator has been told by that name.
struct AnimationCondition {
    std::string name;
    float limit = 0.5f;
    bool isAbove = true;  // else below
};

/// One, or a list of which all have to hold.
struct AnimationConditions {
    std::vector<AnimationCondition> all;
};
void readField(const Json& from, AnimationConditions& to, Reader& reader);
void writeField(const AnimationConditions& from, Json& to);

struct AnimationTransition {
    std::string from;  // from any other state when empty
    std::string to;
    AnimationConditions when;

    FIELDS(from, to, when)
};

/// One part of the body, so to speak: it is always in one state, whatever the other layers do.
struct AnimationLayer {
    std::string name;
    std::vector<AnimationState> states;
    std::vector<AnimationTransition> transitions;

    /// -1 where there is none.
    int find(std::string_view state) const;

    FIELDS(name, states, transitions)
};
void readField(const Json& from, AnimationLayer& to, Reader& reader);

class AnimationSet : public ContentAsset {
public:
    /// Where two move the same thing, the later one does.
    std::vector<AnimationLayer> layers;

    FIELDS(layers)
};

}  // namespace engine
