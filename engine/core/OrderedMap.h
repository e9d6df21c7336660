#pragma once

#include "engine/core/Type.h"

namespace engine {

/// A table by name that keeps the order in which its members were added, as records are written.
/// What it holds may move when another member is added.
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
};

template <class T>
void readField(const Json& from, OrderedMap<T>& to, Reader& reader) {
    using Table = OrderedMap<T>;
    static const TableType type{
        typeOf<T>(), [](void* table) { static_cast<Table*>(table)->clear(); },
        [](void* table, const std::string& name) -> void* { return &(*static_cast<Table*>(table))[name]; },
        nullptr, nullptr};
    readTable(from, &to, type, reader);
}

template <class T>
void writeField(const OrderedMap<T>& from, Json& to) {
    to = Json::object();
    for (auto& [name, value] : from) writeField(value, member(to, name));
}

}  // namespace engine
