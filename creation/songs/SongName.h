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

/// The same one every time, so that a child who can't read knows a song again.
template <class Picture>
const Picture& coverOf(std::string_view name, const std::vector<Picture>& covers) {
    return covers.at(std::accumulate(name.begin(), name.end(), std::size_t(0)) % covers.size());
}

}  // namespace Kelvaro
