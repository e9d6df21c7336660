#pragma once

#include "engine/core/Type.h"

namespace engine {

/// A table by name that keeps the order in which its members were added, as records are written.
/// What it holds may move when another member is added or removed.
template <class T>
class OrderedMap : public nlohmann::ordered_map<std::string, T> {
public:
    using nlohmann::ordered_map<std::string, T>::ordered_map;
    OrderedMap() = default;
    OrderedMap(const OrderedMap&) = default;
    OrderedMap(OrderedMap&&) noexcept = default;
    OrderedMap& operator=(OrderedMap other) noexcept {
        this->swap(other);
        return *this;
    }

    /// None where there is no such member.
    T* get(const std::string& name) { return const_cast<T*>(std::as_const(*this).get(name)); }
    const T* get(const std::string& name) const {
        const auto found = this->find(name);
        return found == this->end() ? nullptr : &found->second;
    }
    T getOr(const std::string& name, T fallback) const {
        const T* found = get(name);
        return found ? *found : fallback;
    }
};

}  // namespace engine
