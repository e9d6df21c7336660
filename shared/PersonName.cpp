#include "shared/PersonName.h"

#include <glib.h>

#include <memory>

#include "engine/text/Characters.h"

namespace Kelvaro {

bool isTooLong(const std::string& name) { return g_utf8_strlen(name.c_str(), -1) > longestName; }

std::string cleanName(const std::string& typed) {
    std::string clean;
    bool isBetweenWords = false;
    for (const char32_t character : engine::charactersOf(engine::composed(typed))) {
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
    const std::unique_ptr<char, decltype(&g_free)> folded(g_utf8_casefold(cleanName(name).c_str(), -1),
                                                          g_free);
    return engine::composed(folded.get());
}

}  // namespace Kelvaro
