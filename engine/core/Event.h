#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/core/Describe.h"

namespace engine {

/// A call that a scene file binds to an event: "SpellingGameManager.NextChallenge" or, where
/// several objects have that component, "panel/close:HideSelf.hideSelf". An argument may stand
/// in brackets: "ScreenManager.openSection(2)".
struct Binding {
    Ref<Object> target;
    const OperationInfo* operation = nullptr;
    std::optional<Value> argument;

    void call(const Value& fromEvent) const;
};

void readField(const Json& from, Binding& to, Reader& reader);
void writeField(const Binding& from, Json& to);
void relinkField(Binding& binding, Copier& copier);
/// What all events have in common.
class EventBase {
public:
    std::vector<Binding> bindings;  // what the scene file bound

    void disconnect(int connection);
    void disconnect(const Object& owner);
    void clear();
    bool hasListeners() const { return !bindings.empty() || !entries_.empty(); }

protected:
    struct Entry {
        virtual ~Entry() = default;
        int id = 0;
        ObjectHandle owner;
        bool hasOwner = false;
        bool isGone = false;
    };

    EventBase() = default;
    EventBase(const EventBase& other) : bindings(other.bindings) {}
    EventBase& operator=(const EventBase& other);
    ~EventBase() = default;

    int add(std::unique_ptr<Entry> entry, const Object* owner);
    void callBindings(const Value& value);
    static void report(const std::exception& error);
    /// Tells every listener that was there at the start and still is.
    template <class Tell>
    void tellAll(Tell&& tell) {
        ++depth_;
        const std::size_t count = entries_.size();
        for (std::size_t i = 0; i < count; ++i) {
            Entry& entry = *entries_[i];
            if (entry.hasOwner && !entry.owner.isAlive()) entry.isGone = true;
            if (entry.isGone) continue;
            try {
                tell(entry);
            } catch (const std::exception& error) {
                report(error);
            }
        }
        --depth_;
        sweep();
    }

private:
    void sweep();

    std::vector<std::unique_ptr<Entry>> entries_;  // each stays where it is while it runs
    int lastId_ = 0;
    int depth_ = 0;
};

/// Something that others may want to hear of. Listeners may add and remove listeners, themselves
/// included, while it is being told. An error from one is logged; the next ones run all the same.
/// A copy keeps what the scene file bound; listeners added in code stay with the original.
template <class... Arguments>
class Event : public EventBase {
public:
    using Listener = std::function<void(Arguments...)>;

    /// Gives a number to take the listener away by.
    int connect(Listener listener) { return add(std::make_unique<Told>(std::move(listener)), nullptr); }
    /// The listener goes when `owner` is destroyed.
    int connect(const Object& owner, Listener listener) {
        return add(std::make_unique<Told>(std::move(listener)), &owner);
    }

    void operator()(Arguments... arguments) {
        if (!bindings.empty()) callBindings(firstValue(arguments...));
        tellAll([&](Entry& entry) { static_cast<Told&>(entry).listener(arguments...); });
    }

private:
    struct Told : Entry {
        explicit Told(Listener call) : listener(std::move(call)) {}
        Listener listener;
    };

    static Value firstValue() { return {}; }
    template <class First, class... Rest>
    static Value firstValue(const First& first, const Rest&...) {
        return toValue(first);
    }
};

void readField(const Json& from, EventBase& to, Reader& reader);
void writeField(const EventBase& from, Json& to);
void relinkField(EventBase& event, Copier& copier);

// One binding, or a list of them that are called in order.

template <class... Arguments>
void readField(const Json& from, Event<Arguments...>& to, Reader& reader) {
    readField(from, static_cast<EventBase&>(to), reader);
}
template <class... Arguments>
void writeField(const Event<Arguments...>& from, Json& to) {
    writeField(static_cast<const EventBase&>(from), to);
}
template <class... Arguments>
void relinkField(Event<Arguments...>& event, Copier& copier) {
    relinkField(static_cast<EventBase&>(event), copier);
}

}  // namespace engine
