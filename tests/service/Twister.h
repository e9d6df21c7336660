#pragma once

#include <random>

#include "engine/core/JsonText.h"

/// Spoils sound JSON a little, so that most of it still gets past the first checks.
class Twister {
public:
    explicit Twister(std::uint64_t seed) : random_(seed) {}

    int below(std::size_t count) { return int(random_() % count); }
    template <class T>
    T oneOf(const std::vector<T>& choices) {
        return choices[below(choices.size())];
    }

    /// Puts something odd in the place of one value.
    void twist(engine::Json& value, const std::vector<engine::Json>& moreOddities = {}) {
        using engine::Json;
        if (value.is_structured() && !value.empty() && below(6) != 0)
            return twist(*std::next(value.begin(), below(value.size())), moreOddities);
        std::vector<Json> oddities{nullptr,
                                   true,
                                   -1,
                                   1e308,
                                   UINT64_MAX,
                                   "",
                                   "/",
                                   "..",
                                   "0",
                                   "a/b",
                                   "' OR 1=1 --",
                                   "{0}%s",
                                   "é\r\nBcc: x@y.z",
                                   std::string("a\0b", 3),
                                   std::string(3000, 'x'),
                                   Json::array(),
                                   Json::object(),
                                   Json::array({Json::array()}),
                                   {{"", 1}},
                                   {{"0", 1}, {"99999999999", 2}}};
        oddities.insert(oddities.end(), moreOddities.begin(), moreOddities.end());
        value = oneOf(oddities);
    }

    /// Cuts it, changes a byte, or swells it.
    void garble(std::string& bytes) {
        const std::size_t place = below(bytes.size());
        switch (below(3)) {
            case 0:
                bytes.resize(place + 1);
                break;
            case 1:
                bytes[place] = char(random_());
                break;
            default:
                bytes.insert(place, std::size_t(below(40'000)), char(random_()));
        }
    }

private:
    std::mt19937_64 random_;
};
