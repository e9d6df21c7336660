#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

#include "engine/core/Contains.h"
#include "engine/core/Log.h"

namespace Kelvaro::SharedUtil {

/// Hands out objects and takes them back, so that the same few are used again and again. The pool
/// owns all it has made.
template <class T>
class ObjectPool {
public:
    using Action = std::function<void(T&)>;

    explicit ObjectPool(Action onGet = {}, Action onRelease = {})
        : onGet_(std::move(onGet)), onRelease_(std::move(onRelease)) {}

    T& Get() {
        if (idle_.empty()) idle_.push_back(all_.emplace_back(std::make_unique<T>()).get());
        T& element = *idle_.back();
        idle_.pop_back();
        if (onGet_) onGet_(element);
        return element;
    }

    void Release(T& element) {
        if (engine::contains(idle_, &element)) {
            // Kept twice, it would be handed to two at once.
            engine::logError("Internal error. Trying to destroy object that is already released to pool.");
            return;
        }
        if (onRelease_) onRelease_(element);
        idle_.push_back(&element);
    }

    int countAll() const { return int(all_.size()); }
    int countInactive() const { return int(idle_.size()); }
    int countActive() const { return countAll() - countInactive(); }

private:
    Action onGet_, onRelease_;
    std::vector<std::unique_ptr<T>> all_;
    std::vector<T*> idle_;  // the latest released last
};

}  // namespace Kelvaro::SharedUtil
