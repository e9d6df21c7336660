/*
 * Reads, runs and copies what hangs on an event. A binding starts as JSON text: `parseCall` splits
 * it, `ClassInfo` supplies the operation, and a callback handed to `Reader::resolve` fills in the
 * target. Listeners added in code live in `entries_`; disconnecting only marks them, and `sweep`
 * erases the marked ones once no telling is under way. `Event::operator()` calls the bindings
 * first, then the listeners.
 */
#include "engine/core/Event.h"

#include "engine/core/Log.h"

namespace engine {

// The listeners on the left side stay connected and keep their numbers; only the bindings are
// replaced.
EventBase& EventBase::operator=(const EventBase& other) {
    bindings = other.bindings;
    return *this;
}

// Numbers start at 1 and are not reused within one event, even after `clear`. `hasOwner` stands
// beside the handle so that `tellAll` can tell a listener without an owner from one whose owner is
// gone.
int EventBase::add(std::unique_ptr<Entry> entry, const Object* owner) {
    entry->id = ++lastId_;
    entry->hasOwner = owner != nullptr;
    if (owner) entry->owner = owner->handle();
    entries_.push_back(std::move(entry));
    return lastId_;
}

void EventBase::disconnect(int connection) {
    for (auto& entry : entries_)
        if (entry->id == connection) entry->isGone = true;
    sweep();
}

void EventBase::disconnect(const Object& owner) {
    for (auto& entry : entries_)
        if (entry->hasOwner && entry->owner == owner.handle()) entry->isGone = true;
    sweep();
}

void EventBase::clear() {
    for (auto& entry : entries_) entry->isGone = true;
    sweep();
}

// While `depth_` is above 0, `tellAll` walks `entries_` by index up to a count taken at its start,
// and a marked listener may be the very one running. Erasing has to wait for the outermost
// telling, which sweeps at its end.
void EventBase::sweep() {
    if (depth_ == 0) std::erase_if(entries_, [](auto& entry) { return entry->isGone; });
}

void EventBase::report(const std::exception& error) { logException("an event's listener", error); }

void EventBase::callBindings(const Value& value) {
    for (std::size_t i = 0; i < bindings.size(); ++i) {
        try {
            bindings[i].call(value);
        } catch (const std::exception& error) {
            report(error);
        }
    }
}

// Without a target this does nothing. An argument written in the scene file wins over the event's
// own value.
void Binding::call(const Value& fromEvent) const {
    if (target) operation->call(*target, argument ? *argument : fromEvent);
}

namespace {

/// "panel:ScreenManager.open(2)" as its three pieces.
struct Call {
    std::string target;  // as `Reader::resolve` takes it
    std::string className, operation;
    std::optional<std::string> argument;
};

Call parseCall(const std::string& text, Reader& reader) {
    Call call;
    std::string head = text;
    // The brackets come off before the search for the last dot, since an argument such as "2.5"
    // may hold a dot itself.
    if (auto open = text.find('('); open != text.npos) {
        if (!text.ends_with(')')) reader.fail("a closing bracket is missing in \"" + text + "\"");
        call.argument = text.substr(open + 1, text.size() - open - 2);
        head = text.substr(0, open);
    }
    const auto dot = head.rfind('.');
    if (dot == head.npos) reader.fail("\"" + text + "\" is not of the form Class.operation");
    call.operation = head.substr(dot + 1);
    call.target = head.substr(0, dot);
    // "panel:ScreenManager.open" gives the target "panel:ScreenManager" and the class
    // "ScreenManager"; "ScreenManager.open" gives the same class, but the target ":ScreenManager".
    const auto colon = call.target.rfind(':');
    call.className = colon == call.target.npos ? call.target : call.target.substr(colon + 1);
    if (colon == call.target.npos) call.target = ":" + call.target;
    return call;
}

void readArgument(const std::string& text, Binding& binding, Reader& reader) {
    switch (binding.operation->parameter) {
        case Parameter::None:
            reader.fail(std::string(binding.operation->name) + " takes no argument");
        case Parameter::Flag:
            if (text != "true" && text != "false") reader.fail("true or false is wanted, not " + text);
            binding.argument = text == "true";
            break;
        case Parameter::Number: {
            // With exceptions turned off, text that is no JSON gives a discarded value, which
            // fails the number test below like any other wrong kind.
            Json number = Json::parse(text, nullptr, false);
            if (!number.is_number()) reader.fail("a number is wanted, not " + text);
            binding.argument = number.get<double>();
            break;
        }
        case Parameter::Any:
        case Parameter::Text:
            binding.argument = text;
            break;
        case Parameter::Vector:
            reader.fail("a vector can't be written here");
        case Parameter::Object:
            // The callback holds a reference to the binding, so the binding must still be at the
            // same address when it runs.
            reader.resolve(text, [&binding](Object* found) {
                binding.argument = Ref<Object>(found);
                return true;
            });
            break;
    }
}

}  // namespace

void readField(const Json& from, Binding& to, Reader& reader) {
    std::string text;
    readField(from, text, reader);
    Call call = parseCall(text, reader);
    const ClassInfo* info = ClassInfo::find(call.className);
    if (!info) reader.fail("there is no class " + call.className);
    to.operation = info->operation(call.operation);
    if (!to.operation) reader.fail(call.className + " has no operation " + call.operation);
    if (call.argument) readArgument(*call.argument, to, reader);
    reader.resolve(call.target, [&to](Object* found) {
        to.target = found;
        return true;
    });
}

void writeField(const Binding& from, Json& to) {
    to = from.operation ? Json(std::string(from.operation->name)) : Json();
}

// Turns references to originals into references to what the copier gives for them, both in the
// target and in an argument that is an object. Other arguments need no change.
void relinkField(Binding& binding, Copier& copier) {
    if (binding.target) binding.target = copier.copyOf(binding.target.get());
    if (!binding.argument) return;
    if (auto* object = std::get_if<Ref<Object>>(&*binding.argument); object && *object)
        *object = copier.copyOf(object->get());
}

void readField(const Json& from, EventBase& to, Reader& reader) {
    if (from.is_string()) {
        // The list gets its final size before the binding is read, because the callbacks made
        // there refer to this element.
        to.bindings.resize(1);
        readField(from, to.bindings[0], reader);
    } else {
        readField(from, to.bindings, reader);
    }
}

void writeField(const EventBase& from, Json& to) { writeField(from.bindings, to); }

void relinkField(EventBase& event, Copier& copier) { relinkField(event.bindings, copier); }

}  // namespace engine
