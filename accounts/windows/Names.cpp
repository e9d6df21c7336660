/*
 * Derives initials, login names and a sort order from typed names by pattern replacement. The
 * patterns replace only what they match, and anything between matches stays in the result.
 */
#include "accounts/windows/Names.h"

#include "engine/core/Pattern.h"
#include "engine/text/Characters.h"
#include "shared/PersonName.h"

namespace Kelvaro {

using engine::Pattern;

namespace {

std::string withoutMatches(const Pattern& pattern, const std::string& text) {
    return pattern.replaceAll(text, [](const Pattern::Match&) { return std::string(); });
}

std::string withFirstGroups(const Pattern& pattern, const std::string& text) {
    return pattern.replaceAll(text, [](const Pattern::Match& match) { return match[1]; });
}

std::string firstCharacters(const std::string& text, int count) {
    // `end` is a byte offset that moves a whole character at a time, so a letter of several bytes
    // is never cut.
    std::size_t end = 0;
    while (count-- > 0 && end < text.size()) engine::nextCharacter(text, end);
    return text.substr(0, end);
}

std::string allInitials(const std::string& names) {
    // A suffix counts only at the very end, where the last name's match swallows it: "Tom-Erik
    // Berg jr." gives "TEB", which the callers then shorten.
    static const Pattern part(
        R"((?i)(?:^|\s|-)+([^\s-])[^\s-]*(?:(?:\s+)(?:the\s+)?(?:jr|sr|II|2nd|III|3rd|IV|4th)\.?$)?)");
    return withFirstGroups(part, cleanName(names));
}

}  // namespace

std::string createInitials(const std::string& names) {
    return firstCharacters(engine::upperCase(allInitials(names)), 2);
}

std::string createTileInitials(const std::string& names) { return firstCharacters(allInitials(names), 3); }

std::string createGroupInitials(const std::string& name) {
    // In "class 4b" the "b" follows a digit, so no word starts there and "4b" stays whole.
    static const Pattern word(R"((\b\p{L})\p{L}* ?)");
    constexpr int roomOnTile = 4;
    return firstCharacters(withFirstGroups(word, name), roomOnTile);
}

std::string createSafeRemoteUserName(const std::string& userName) {
    // `\w` includes the underscore, so the prefix reaches to the last one in a word: "a_b_c" gives
    // "c".
    static const Pattern prefixOrBlank(R"(\w+_|\s+)");
    return withoutMatches(prefixOrBlank, cleanName(userName));
}

bool comesBefore(const std::string& name, const std::string& other) {
    const auto place = [](const std::string& typed) {
        const std::string each = cleanName(typed);
        // Accents decide only between names that are otherwise equal. Names that differ in
        // capitals alone tie, and neither comes first.
        return std::pair(engine::lowerCase(engine::withoutAccents(each)), engine::lowerCase(each));
    };
    return place(name) < place(other);
}

}  // namespace Kelvaro
