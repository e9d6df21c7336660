/*
 * Strips what can't be seen from an address as typed or pasted, and compares two by their lower
 * case.
 */
#include "engine/text/TypedAddress.h"

#include <glib.h>

#include "engine/text/Characters.h"

namespace engine {

std::string typedAddress(const std::string& text) {
    std::string address;
    for (const char32_t c : charactersOf(text)) {
        const bool isHidden =
            g_unichar_isspace(c) || g_unichar_iscntrl(c) || g_unichar_type(c) == G_UNICODE_FORMAT;
        // A plain space counts as hidden too, so it is let in by name.
        if (c == ' ' || !isHidden) address += toText(c);
    }
    return withoutOuterBlanks(address);
}

bool isSameAddress(const std::string& address, const std::string& other) {
    return lowerCase(address) == lowerCase(other);
}

}  // namespace engine
