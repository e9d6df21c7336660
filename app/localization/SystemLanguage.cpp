/*
 * Reads the language out of a device's tag and gives the matching enum value. systemLanguageOf
 * takes the part before the first separator and looks it up in a table; only "zh" goes on to
 * chineseOf, which needs the whole tag, since script and region follow the separator.
 */
#include "app/localization/SystemLanguage.h"

#include <unordered_map>

namespace Kelvaro {

namespace {

SystemLanguage chineseOf(const std::string& tag) {
    auto has = [&](const char* part) { return tag.find(part) != tag.npos; };
    if (has("Hant") || has("TW") || has("HK") || has("MO")) return SystemLanguage::ChineseTraditional;
    if (has("Hans") || has("CN") || has("SG")) return SystemLanguage::ChineseSimplified;
    // Reached by a bare "zh", which names neither script nor region.
    return SystemLanguage::Chinese;
}

}  // namespace

SystemLanguage systemLanguageOf(const std::string& tag) {
    using enum SystemLanguage;
    // Several codes may share a language: "in" and "iw" are the former codes of Indonesian and
    // Hebrew. The lookup minds the case, so "EN" gives Unknown.
    static const std::unordered_map<std::string, SystemLanguage> languages = {
        {"eu", Basque},        {"be", Belarusian},    {"ca", Catalan},       {"cs", Czech},
        {"da", Danish},        {"nl", Dutch},         {"en", English},       {"fi", Finnish},
        {"fr", French},        {"de", German},        {"el", Greek},         {"hu", Hungarian},
        {"is", Icelandic},     {"id", Indonesian},    {"in", Indonesian},    {"it", Italian},
        {"ja", Japanese},      {"ko", Korean},        {"no", Norwegian},     {"nb", Norwegian},
        {"nn", Norwegian},     {"pl", Polish},        {"pt", Portuguese},    {"ro", Romanian},
        {"ru", Russian},       {"sh", SerboCroatian}, {"sr", SerboCroatian}, {"hr", SerboCroatian},
        {"bs", SerboCroatian}, {"sk", Slovak},        {"es", Spanish},       {"sv", Swedish},
        {"tr", Turkish},       {"he", Hebrew},        {"iw", Hebrew},        {"uk", Ukrainian}};
    // "pt_BR.UTF-8" is cut at index 2 to "pt". A tag without a separator stays whole, since
    // find_first_of then gives npos.
    const std::string language = tag.substr(0, tag.find_first_of("-_."));
    if (language == "zh") return chineseOf(tag);
    const auto found = languages.find(language);
    return found == languages.end() ? Unknown : found->second;
}

}  // namespace Kelvaro
