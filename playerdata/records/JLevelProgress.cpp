/*
 * Reads and writes a level's stars by type, ranks two results by stars or by save date, and gets a
 * level number back out of its key. Merging two copies of a player picks the better result through
 * these rankings.
 */
#include "playerdata/records/JLevelProgress.h"

#include <charconv>

namespace Kelvaro {

namespace {

/// None for a type that isn't one of the three.
int JLevelProgress::*starOf(JLevelProgress::StarType type) {
    constexpr std::array stars{&JLevelProgress::star1, &JLevelProgress::star2, &JLevelProgress::star3};
    // A negative type turns into a huge number here, so this one check covers both ends.
    return std::size_t(type) < stars.size() ? stars[std::size_t(type)] : nullptr;
}

template <class T>
int compare(const T& own, const T& other) {
    // An empty date sorts below any date, and two empty ones are equal.
    return int(own > other) - int(own < other);
}

}  // namespace

// A file may hold any number for a star.
int JLevelProgress::GetStarCount() const { return int(star1 > 0) + int(star2 > 0) + int(star3 > 0); }

int JLevelProgress::GetStarOfType(StarType type) const {
    const auto star = starOf(type);
    return star ? this->*star : 0;
}

void JLevelProgress::SetStarOfType(StarType type, int count) {
    if (const auto star = starOf(type)) this->*star = count;
}

int JLevelProgress::CompareToBetter(const JLevelProgress* other) const {
    return other ? compare(GetStarCount(), other->GetStarCount()) : -1;
}

int JLevelProgress::CompareToNewer(const JLevelProgress* other) const {
    return other ? compare(lastSaved, other->lastSaved) : -1;
}

std::optional<int> JLevelProgress::TryGetLevelNrFromKey(const std::string& key) {
    // For "l_12" the digits start at index 2, giving 12. A key of digits only finds nothing, and
    // npos + 1 wraps to 0, the start. No digits, or too many for an int, give none.
    const char* digits = key.data() + (key.find_last_not_of("0123456789") + 1);
    int number = 0;
    if (std::from_chars(digits, key.data() + key.size(), number).ec != std::errc()) return std::nullopt;
    return number;
}

}  // namespace Kelvaro
