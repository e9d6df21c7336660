/*
 * Reads animation sets from JSON and checks them before they are played. parseTarget resolves the
 * name of a track to a path and a property or field; TrackReader then makes as many curves as the
 * value has numbers, or none, and fills them or the held keys. Once a layer's states are read, its
 * reader checks the names they lead to, works out missing lengths and sorts the events. Errors go
 * to the Reader, which is told the place of what is being read.
 */
#include "engine/animation/AnimationSet.h"

#include <algorithm>

namespace engine {

REGISTER(AnimationSet);

namespace {

using Target = AnimationTrack::Target;

/// How many numbers a field of that type consists of; 0 where it has none that could be mixed.
int numbersIn(const Type& type) {
    // The result is how many floats addKey takes from the start of the value, and AnimatedTarget
    // has room for four; a type added here must fit both.
    if (type.id == typeid(float)) return 1;
    if (type.id == typeid(Vec2)) return 2;
    if (type.id == typeid(Vec3)) return 3;
    if (type.id == typeid(Color)) return 4;
    return 0;
}

/// "body/eyes:Image.color"
AnimationTrack parseTarget(const std::string& text, Reader& reader) {
    static constexpr std::pair<std::string_view, Target> properties[] = {{"position", Target::Position},
                                                                         {"rotation", Target::Rotation},
                                                                         {"scale", Target::Scale},
                                                                         {"active", Target::Active}};
    AnimationTrack track;
    // For "body/eyes:Image.color" the owner is "body/eyes:Image" and the member "color"; the colon
    // then parts the path "body/eyes" from the class "Image". Without a dot, as in "rotation",
    // owner and path stay empty.
    const auto dot = text.rfind('.');
    const std::string owner = dot == text.npos ? std::string() : text.substr(0, dot);
    const std::string member = dot == text.npos ? text : text.substr(dot + 1);
    const auto colon = owner.find(':');
    track.path = owner.substr(0, colon);
    if (colon == owner.npos) {
        for (auto& [name, target] : properties)
            if (name == member) track.target = target;
        // Field is what a track starts with, so it still stands only when no name above matched.
        if (track.target == Target::Field)
            reader.fail("an object has nothing named " + member + " that could move");
    } else {
        const std::string className = owner.substr(colon + 1);
        track.component = ClassInfo::find(className);
        // fail must not return here: the lines below use the class.
        if (!track.component) reader.fail("there is no class " + className);
        track.field = track.component->field(member);
        if (!track.field) reader.fail(className + " has no field \"" + member + "\"");
    }
    return track;
}

// Fills one track from its JSON. The number of curves, settled in the constructor, decides where
// the values go: none means heldKeys.
class TrackReader {
public:
    TrackReader(AnimationTrack& track, Reader& reader) : track_(track), reader_(reader) {
        const int numbers = track.target == Target::Active     ? 0
                            : track.target == Target::Rotation ? 1
                            : track.target != Target::Field    ? 3
                                                               : numbersIn(*track.field->type);
        track.curves.resize(std::size_t(numbers));
    }

    void read(const Json& from) {
        auto shape = Curve::Shape::Smooth;
        if (from.is_object()) {
            // "values" decides the form: with it "every" is allowed and "keys" refused, without it
            // the other way round.
            const bool isSequence = from.contains("values");
            for (auto& [name, value] : from.items()) {
                Reader::Place place(reader_, name);
                if (name == "shape")
                    readField(value, shape, reader_);
                else if (name == "every" && isSequence)
                    readField(value, every_, reader_);
                else if (name != (isSequence ? "values" : "keys"))
                    reader_.fail("a track has no member of that name");
            }
            isSequence ? readSequence(from["values"])
                       : readKeys(from.contains("keys") ? from["keys"] : Json());
        } else {
            readKeys(from);
        }
        for (Curve& curve : track_.curves) curve.shape = shape;
    }

private:
    void readKeys(const Json& list) {
        if (!list.is_array() || list.empty()) reader_.fail("a list of keys is wanted");
        // Below zero, so that a first key at 0 passes; a second key at the same time doesn't.
        float last = -1;
        for (std::size_t i = 0; i < list.size(); ++i) {
            Reader::Place place(reader_, "[" + std::to_string(i) + "]");
            if (!list[i].is_array() || list[i].size() != 2) reader_.fail("a key is [seconds, value]");
            float time = 0;
            readField(list[i][0], time, reader_);
            if (time <= last) reader_.fail("keys follow one another in time");
            addKey(last = time, list[i][1]);
        }
    }

    void readSequence(const Json& list) {
        if (!list.is_array() || list.empty() || every_ <= 0)
            reader_.fail("\"every\" needs seconds and \"values\" a list");
        for (std::size_t i = 0; i < list.size(); ++i) {
            Reader::Place place(reader_, "[" + std::to_string(i) + "]");
            // Multiplied and not summed up, so that rounding doesn't build up: with 0.1 the third
            // value is at 0.2.
            addKey(float(i) * every_, list[i]);
        }
    }

    // Reads the value whole, as its own type, then either splits it into one key per curve or
    // keeps it as a held key.
    void addKey(float time, const Json& value) {
        const Type& type = typeOfValue();
        auto held = type.make();
        if (track_.target == Target::Scale) {
            readScale(value, *static_cast<Vec3*>(held.get()));
        } else {
            type.read(value, held.get(), reader_);
        }
        for (std::size_t i = 0; i < track_.curves.size(); ++i)
            track_.curves[i].add(time, static_cast<const float*>(held.get())[i]);
        if (track_.curves.empty()) track_.heldKeys.push_back({time, std::move(held)});
    }

    /// One number is for width and height.
    void readScale(const Json& value, Vec3& to) {
        // A single 2 gives (2, 2, 1): depth keeps its size.
        to = Vec3(1);
        if (value.is_number())
            to.x = to.y = value.get<float>();
        else
            readField(value, to, reader_);
    }

    const Type& typeOfValue() const {
        switch (track_.target) {
            case Target::Position:
            case Target::Scale:
                return typeOf<Vec3>();
            case Target::Rotation:
                return typeOf<float>();
            case Target::Active:
                return typeOf<bool>();
            case Target::Field:
                break;
        }
        return *track_.field->type;
    }

    AnimationTrack& track_;
    Reader& reader_;
    float every_ = 0;
};

float endOf(const AnimationState& state) {
    float end = 0;
    for (const AnimationTrack& track : state.tracks.all) {
        // Relies on a curve having a key, which readKeys and readSequence see to by refusing empty
        // lists.
        for (const Curve& curve : track.curves) end = std::max(end, curve.keys().back().time);
        if (!track.heldKeys.empty()) end = std::max(end, track.heldKeys.back().time);
    }
    for (const AnimationEvent& event : state.events) end = std::max(end, event.at);
    return end;
}

// "greet" keeps the defaults, above 0.5; "!On" turns that to below 0.5; "X > 2" has its sign right
// after the first space, and the rest, " 2", is the limit.
AnimationCondition parseCondition(const std::string& text, Reader& reader) {
    AnimationCondition condition;
    const auto space = text.find(' ');
    condition.name = text.substr(0, space);
    if (condition.name.starts_with('!')) {
        condition.name.erase(0, 1);
        condition.isAbove = false;
    } else if (space != text.npos) {
        // Both positions are held within the text, as it may end at the space: "X " gives a blank
        // for a sign and fails.
        const char sign = text[std::min(space + 1, text.size() - 1)];
        // With false, text that is no JSON gives a value that isn't a number, and no exception.
        const Json limit = Json::parse(text.substr(std::min(space + 2, text.size())), nullptr, false);
        if ((sign != '<' && sign != '>') || !limit.is_number())
            reader.fail("a condition is \"name\", \"!name\", \"name > 1\" or \"name < 1\", not \"" + text +
                        "\"");
        condition.isAbove = sign == '>';
        condition.limit = limit.get<float>();
    }
    return condition;
}

}  // namespace

std::shared_ptr<void> AnimationTrack::heldAt(float time) const {
    // Finds the first key later than `time`; the one before it is in force. With keys at 0 and
    // 0.5, a time of 0.5 gives the second.
    auto next = std::find_if(heldKeys.begin(), heldKeys.end(), [&](auto& key) { return key.time > time; });
    return next == heldKeys.begin() ? nullptr : (next - 1)->value;
}

void readField(const Json& from, AnimationTracks& to, Reader& reader) {
    if (!from.is_object()) reader.fail("a table of tracks is wanted");
    to.all.clear();
    for (auto& [target, keys] : from.items()) {
        Reader::Place place(reader, target);
        AnimationTrack& track = to.all.emplace_back(parseTarget(target, reader));
        TrackReader(track, reader).read(keys);
    }
}

void readField(const Json& from, AnimationConditions& to, Reader& reader) {
    // One empty text, for a lone string to be read into. An empty list leaves no conditions, and
    // Animator::holds then says yes.
    std::vector<std::string> texts(1);
    if (from.is_string())
        readField(from, texts[0], reader);
    else
        readField(from, texts, reader);
    to.all.clear();
    for (const std::string& text : texts) to.all.push_back(parseCondition(text, reader));
}

// Animations are written by people only.
void writeField(const AnimationTracks&, Json& to) { to = nullptr; }
void writeField(const AnimationConditions&, Json& to) { to = nullptr; }

int AnimationLayer::find(std::string_view state) const {
    for (std::size_t i = 0; i < states.size(); ++i)
        if (states[i].name == state) return int(i);
    return -1;
}

void readField(const Json& from, AnimationLayer& to, Reader& reader) {
    // The template argument picks the general reader; without it this function would call itself.
    readField<AnimationLayer>(from, to, reader);
    if (to.states.empty()) reader.fail("a layer needs a state to start in");
    const auto check = [&](const std::string& state) {
        if (!state.empty() && to.find(state) < 0) reader.fail("the layer has no state named " + state);
    };
    for (AnimationState& state : to.states) {
        check(state.next);
        if (state.seconds == 0) state.seconds = endOf(state);
        // Stable, so that events at the same time are called in the order they were written.
        std::stable_sort(state.events.begin(), state.events.end(),
                         [](auto& a, auto& b) { return a.at < b.at; });
    }
    for (const AnimationTransition& transition : to.transitions) {
        check(transition.from);
        if (transition.to.empty()) reader.fail("a transition needs a state to lead to");
        check(transition.to);
    }
}

}  // namespace engine
