/*
 * Brings typed names into one form for keeping and a stricter one for comparing, which is built
 * from the first.
 */
#include "shared/PersonName.h"

#include <glib.h>

#include <memory>

#include "engine/text/Characters.h"

namespace Kelvaro {

// Counts characters, not bytes, so 40 accented letters still pass.
bool isTooLong(const std::string& name) { return g_utf8_strlen(name.c_str(), -1) > longestName; }

std::string cleanName(const std::string& typed) {
    // Putting accents together takes four times as long for twice as many; no name comes near this.
    constexpr std::size_t mostBytes = 4096;
    std::string clean;
    bool isBetweenWords = false;
    for (const char32_t character :
         engine::charactersOf(engine::composed(std::string_view(typed).substr(0, mostBytes)))) {
        // Blanks and control characters only set a flag; the blank is written before the next
        // visible character. So " Ann \t Lee " gives "Ann Lee".
        if (g_unichar_isspace(character) || g_unichar_iscntrl(character)) {
            isBetweenWords = !clean.empty();
            continue;
        }
        if (std::exchange(isBetweenWords, false)) clean += ' ';
        clean += engine::toText(character);
    }
    return engine::withoutOuterBlanks(clean);
}

std::string nameKey(const std::string& name) {
    // GLib allocates the folded text, so it has to be released with `g_free`.
    const std::unique_ptr<char, decltype(&g_free)> folded(g_utf8_casefold(cleanName(name).c_str(), -1),
                                                          g_free);
    // Folding case can take accents apart, so they are put together again.
    return engine::composed(folded.get());
}

}  // namespace Kelvaro
