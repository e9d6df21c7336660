#pragma once

#include <cassert>

namespace engine {

/// One of a kind while an engine runs, and found from anywhere through `current()`.
template <class T>
class Service {
public:
    static T& current() {
        assert(current_ && "no engine is running");
        return *current_;
    }
    static bool exists() { return current_ != nullptr; }

protected:
    Service() {
        assert(!current_ && "one engine at a time");
        current_ = static_cast<T*>(this);
    }
    ~Service() { current_ = nullptr; }
    Service(const Service&) = delete;

private:
    static inline T* current_ = nullptr;
};

}  // namespace engine
