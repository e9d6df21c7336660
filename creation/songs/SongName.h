#pragma once

#include <algorithm>
#include <cstring>
#include <numeric>
#include <string>
#include <vector>

#include "engine/text/Characters.h"

namespace Kelvaro {

/// Whether what somebody has typed can name a file: one that is seen, and in the folder that is meant.
inline bool isSongName(const std::string& name) {
    constexpr std::size_t longest = 200;  // bytes; a file's name has 255, endings included
    const auto isForbidden = [](unsigned char sign) { return sign < ' ' || sign == '/' || sign == '\\'; };
    return !engine::withoutOuterBlanks(name).empty() && name.size() <= longest && name[0] != '.' &&
           std::ranges::none_of(name, isForbidden);
}

/// "Song 9" comes before "Song 10".
struct BySongName {
    bool operator()(const std::string& one, const std::string& other) const {
        return strverscmp(one.c_str(), other.c_str()) < 0;
    }
};

/// The same one every time, so that a child who can't read knows a song again. "Song 1", "Song 2" and so on
/// use them all before one comes again.
template <class Picture>
const Picture& coverOf(std::string_view name, const std::vector<Picture>& covers) {
    const std::size_t stem = name.find_last_not_of("0123456789") + 1;
    std::size_t number = 0;
    for (const char digit : name.substr(stem))
        number = 10 * number % covers.size() + std::size_t(digit - '0');
    if (stem < name.size()) number += '0';  // so the first nine have the pictures that they have always had
    const std::string_view words = name.substr(0, stem);
    return covers.at(std::accumulate(words.begin(), words.end(), number) % covers.size());
}

}  // namespace Kelvaro
