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
/// Runs a listener; an error from it is logged and does not keep the next ones from running.
void callListener(const std::function<void()>& call);

/// Something that others may want to hear of. Listeners may add and remove listeners, themselves
/// included, while it is being told.
template <class... Arguments>
class Event {
public:
    using Listener = std::function<void(Arguments...)>;

    Event() = default;
    /// A copy keeps what the scene file bound; listeners added in code stay with the original.
    Event(const Event& other) : bindings(other.bindings) {}
    Event& operator=(const Event& other) {
        bindings = other.bindings;
        return *this;
    }

    /// Gives a number to take the listener away by.
    int connect(Listener listener) { return add({}, false, std::move(listener)); }
    /// The listener goes when `owner` is destroyed.
    int connect(const Object& owner, Listener listener) {
        return add(owner.handle(), true, std::move(listener));
    }
    void disconnect(int connection) {
        for (auto& entry : entries_)
            if (entry->id == connection) entry->isGone = true;
        if (depth_ == 0) sweep();
    }
    void disconnect(const Object& owner) {
        for (auto& entry : entries_)
            if (entry->hasOwner && entry->owner == owner.handle()) entry->isGone = true;
        if (depth_ == 0) sweep();
    }
    void clear() {
        for (auto& entry : entries_) entry->isGone = true;
        if (depth_ == 0) sweep();
    }
    bool hasListeners() const { return !bindings.empty() || !entries_.empty(); }

    void operator()(Arguments... arguments) {
        ++depth_;
        if (!bindings.empty()) {
            Value value;
            if constexpr (sizeof...(Arguments) > 0) value = firstValue(arguments...);
            for (std::size_t i = 0; i < bindings.size(); ++i)
                callListener([&, i] { bindings[i].call(value); });
        }
        const std::size_t count = entries_.size();
        for (std::size_t i = 0; i < count; ++i) {
            Entry& entry = *entries_[i];
            if (entry.hasOwner && !entry.owner.isAlive()) entry.isGone = true;
            if (!entry.isGone) callListener([&] { entry.listener(arguments...); });
        }
        if (--depth_ == 0) sweep();
    }

    std::vector<Binding> bindings;

private:
    struct Entry {
        int id;
        ObjectHandle owner;
        bool hasOwner;
        Listener listener;
        bool isGone = false;
    };

    template <class First, class... Rest>
    static Value firstValue(const First& first, const Rest&...) {
        return toValue(first);
    }
    int add(ObjectHandle owner, bool hasOwner, Listener listener) {
        entries_.push_back(std::make_unique<Entry>(Entry{++lastId_, owner, hasOwner, std::move(listener)}));
        return lastId_;
    }
    void sweep() {
        std::erase_if(entries_, [](auto& entry) { return entry->isGone; });
    }

    std::vector<std::unique_ptr<Entry>> entries_;  // each stays where it is while it runs
    int lastId_ = 0;
    int depth_ = 0;
};

/// One binding, or a list of them that are called in order.
template <class... Arguments>
void readField(const Json& from, Event<Arguments...>& to, Reader& reader) {
    if (from.is_string()) {
        to.bindings.resize(1);
        readField(from, to.bindings[0], reader);
    } else {
        readField(from, to.bindings, reader);
    }
}

template <class... Arguments>
void writeField(const Event<Arguments...>& from, Json& to) {
    writeField(from.bindings, to);
}

template <class... Arguments>
void relinkField(Event<Arguments...>& event, Copier& copier) {
    for (Binding& binding : event.bindings) relinkField(binding, copier);
}

}  // namespace engine
