#pragma once

#include <type_traits>

namespace engine::detail {

/// GCC 12 destroys a lambda twice that stands inside a `co_await` expression and holds a text, a
/// list or anything else with a destructor. What such a lambda was made into can't be awaited in
/// place. Name the lambda first, then await:
///
///     auto reading = [path] { return read(path); };
///     auto text = co_await inBackground(reading);
template <class Awaitable>
struct NameTheLambdaFirst : Awaitable {
    NameTheLambdaFirst(Awaitable awaitable) : Awaitable(std::move(awaitable)) {}
    bool await_ready() const = delete;
};

template <class Lambda, class Awaitable>
using Guarded =
    std::conditional_t<std::is_lvalue_reference_v<Lambda> || std::is_trivially_destructible_v<Lambda>,
                       Awaitable, NameTheLambdaFirst<Awaitable>>;

}  // namespace engine::detail
