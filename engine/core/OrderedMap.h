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

template <class T>
void readField(const Json& from, OrderedMap<T>& to, Reader& reader) {
    std::map<std::string, T> table;
    readField(from, table, reader);
    to.clear();
    for (auto& [name, value] : from.items()) to.emplace_back(name, std::move(table.at(name)));
}

template <class T>
void writeField(const OrderedMap<T>& from, Json& to) {
    Json::object_t table;
    table.reserve(from.size());
    for (auto& [name, value] : from) typeOf<T>().write(&value, table.emplace_back(name, Json()).second);
    to = std::move(table);
}

}  // namespace engine
