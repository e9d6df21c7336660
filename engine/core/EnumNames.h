#pragma once

#include <array>
#include <optional>
#include <string_view>
#include <type_traits>
#include <utility>

namespace engine {

namespace detail {

/// The name of enumerator `value` as the compiler prints it, empty where none has that value.
template <auto value>
constexpr std::string_view enumeratorName() {
    std::string_view text = __PRETTY_FUNCTION__;
    text = text.substr(text.find("value = ") + 8);
    text = text.substr(0, text.find_first_of(";]"));
    if (text.empty() || text[0] == '(') return {};
    const auto colon = text.rfind(':');
    return colon == text.npos ? text : text.substr(colon + 1);
}

template <class E, int first, int... offset>
constexpr auto enumeratorNames(std::integer_sequence<int, offset...>) {
    return std::array<std::string_view, sizeof...(offset)>{enumeratorName<E(first + offset)>()...};
}

}  // namespace detail

/// Enumerators with values from -1 to 62 have a name; no list of them is kept by hand.
template <class E>
requires std::is_enum_v<E>
struct EnumNames {
    static constexpr int first = -1;
    static constexpr auto names = detail::enumeratorNames<E, first>(std::make_integer_sequence<int, 64>());

    static constexpr std::string_view of(E value) {
        const int index = int(value) - first;
        return index >= 0 && index < int(names.size()) ? names[index] : std::string_view();
    }

    static constexpr std::optional<E> find(std::string_view name) {
        for (std::size_t i = 0; i < names.size(); ++i)
            if (!name.empty() && names[i] == name) return E(first + int(i));
        return std::nullopt;
    }
};

}  // namespace engine
