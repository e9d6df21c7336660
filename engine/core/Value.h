#pragma once

#include <string>
#include <variant>

#include "engine/core/Geometry.h"
#include "engine/core/Object.h"

namespace engine {

/// The one argument of an operation that is called by name.
using Value = std::variant<std::monostate, bool, double, std::string, Vec3, Ref<Object>>;

/// Thrown where a value can't be what an operation takes.
struct ValueMismatch : std::invalid_argument {
    using std::invalid_argument::invalid_argument;
};

double valueAsNumber(const Value& value);
bool valueAsFlag(const Value& value);
const std::string& valueAsText(const Value& value);
Vec3 valueAsVector(const Value& value);
Object* valueAsObject(const Value& value);

template <class T>
Value toValue(const T& from) {
    if constexpr (std::is_same_v<T, bool>)
        return from;
    else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>)
        return double(from);
    else if constexpr (std::is_convertible_v<T, std::string>)
        return std::string(from);
    else if constexpr (std::is_same_v<T, Vec2>)
        return Vec3(from, 0);
    else if constexpr (std::is_same_v<T, Vec3>)
        return from;
    else if constexpr (requires { Ref<Object>(from); })
        return Ref<Object>(from);
    else
        return std::monostate();
}

}  // namespace engine
