/*
 * Decodes UTF-8 through GLib and builds the text helpers on that. nextCharacter is the step under
 * the loops here: it moves at least one byte whatever it meets, so a walk over damaged text ends.
 * Case, accents and reading direction are judged on decoded characters, so broken bytes count as
 * U+FFFD instead of failing.
 */
#include "engine/text/Characters.h"

#include <glib.h>

#include <algorithm>
#include <memory>

namespace engine {

namespace {
constexpr char32_t unreadable = 0xFFFD;
}

char32_t nextCharacter(std::string_view text, std::size_t& place) {
    const char* at = text.data() + place;
    const gunichar character = g_utf8_get_char_validated(at, gssize(text.size() - place));
    // GLib gives -1 for invalid bytes and -2 for a sequence that the end cuts short. Either way
    // one byte is passed: E2 82 at the end gives U+FFFD twice.
    if (character == gunichar(-1) || character == gunichar(-2)) {
        ++place;
        return unreadable;
    }
    place += std::size_t(std::max(g_unichar_to_utf8(character, nullptr), 1));
    return character;
}

std::string toText(char32_t character) {
    // GLib writes up to six bytes and no closing zero, hence the explicit length.
    char bytes[6];
    return {bytes, std::size_t(g_unichar_to_utf8(character, bytes))};
}

std::string validText(std::string_view text) {
    std::string valid;
    for (std::size_t place = 0; place < text.size();) valid += toText(nextCharacter(text, place));
    return valid;
}

std::string textFrom(std::string_view bytes) {
    if (g_utf8_validate(bytes.data(), gssize(bytes.size()), nullptr)) return std::string(bytes);
    // g_convert returns null when it can't convert a byte; validText then marks what is broken.
    const std::unique_ptr<char, decltype(&g_free)> converted(
        g_convert(bytes.data(), gssize(bytes.size()), "UTF-8", "WINDOWS-1252", nullptr, nullptr, nullptr),
        g_free);
    return converted ? converted.get() : validText(bytes);
}

std::u32string charactersOf(std::string_view text) {
    std::u32string characters;
    for (std::size_t place = 0; place < text.size();) characters += nextCharacter(text, place);
    return characters;
}

bool readsFromRight(std::string_view text) {
    const std::u32string letters = charactersOf(text);
    const auto first = std::ranges::find_if(letters, [](char32_t c) { return g_unichar_isalpha(c); });
    // Digits and signs are passed over; a text without a letter reads from the left.
    if (first == letters.end()) return false;
    const GUnicodeScript script = g_unichar_get_script(*first);
    return script == G_UNICODE_SCRIPT_HEBREW || script == G_UNICODE_SCRIPT_ARABIC;
}

namespace {

/// Nothing is drawn for it: a blank, a mark of direction, or a letter that only fills its place.
bool isUnseen(char32_t c) {
    constexpr std::u32string_view fillers = U"\u115f\u1160\u2800\u3164\uffa0";
    return g_unichar_isspace(c) || g_unichar_iscntrl(c) || g_unichar_iszerowidth(c) ||
           g_unichar_type(c) == G_UNICODE_FORMAT || fillers.find(c) != fillers.npos;
}

}  // namespace

std::string withoutOuterBlanks(const std::string& text) {
    const std::size_t first = text.find_first_not_of(' ');
    // Empty text ends here too, as does one of spaces alone, where `first` is npos. Below,
    // something other than a space is certain.
    if (std::ranges::all_of(charactersOf(text), isUnseen)) return {};
    return text.substr(first, text.find_last_not_of(' ') - first + 1);
}

namespace {

// g_utf8_normalize returns null for invalid UTF-8, and no string can be made from that, so
// validText goes first.
std::string normalized(std::string_view text, GNormalizeMode form) {
    const std::unique_ptr<char, decltype(&g_free)> normal(g_utf8_normalize(validText(text).c_str(), -1, form),
                                                          g_free);
    return normal.get();
}

}  // namespace

std::string composed(std::string_view text) { return normalized(text, G_NORMALIZE_NFC); }

std::string withoutAccents(std::string_view text) {
    std::string plain;
    // The decomposed form splits É into E and U+0301, and the mark is left out.
    for (const char32_t character : charactersOf(normalized(text, G_NORMALIZE_NFD)))
        if (!g_unichar_ismark(character)) plain += toText(character);
    return plain;
}

std::string lowerCase(std::string_view text) {
    std::string lower;
    for (const char32_t character : charactersOf(text)) lower += toText(g_unichar_tolower(character));
    return lower;
}

std::string upperCase(std::string_view text) {
    std::string upper;
    for (const char32_t character : charactersOf(text)) upper += toText(g_unichar_toupper(character));
    return upper;
}

}  // namespace engine
