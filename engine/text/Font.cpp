/*
 * Reads a list of font families from JSON and finds the characters of a text that they lack. load
 * goes through the shared assets under the file's path, while missingCharacters asks Pango anew at
 * each call, through the context of fonts(), so a Fonts must exist by then.
 */
#include "engine/text/Font.h"

#include <pango/pangocairo.h>

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/core/GObjectPointer.h"
#include "engine/text/Characters.h"
#include "engine/text/Fonts.h"

namespace engine {

namespace {

using Coverage = GObjectPointer<PangoCoverage>;

// Pango may find no font for the name; the pointer is then empty and missingCharacters skips the
// family. The description belongs to this function and is freed once the font is loaded.
Coverage coverageOf(const std::string& family) {
    PangoFontDescription* description = pango_font_description_from_string(family.c_str());
    const GObjectPointer<PangoFont> font(pango_context_load_font(fonts().context(), description));
    pango_font_description_free(description);
    return Coverage(font ? pango_font_get_coverage(font.get(), pango_language_get_default()) : nullptr);
}

}  // namespace

std::shared_ptr<Font> Font::load(const std::string& path) {
    return assets().shared<Font>(path, [&]() -> std::shared_ptr<Font> {
        if (!assets().find(path)) return nullptr;
        auto font = std::make_shared<Font>();
        font->path_ = path;
        const Json file = assets().json(path);
        Reader reader(path);
        if (!file.is_object() || !file.contains("families")) reader.fail("a list of families is wanted");
        Reader::Place place(reader, "families");
        readField(file["families"], font->families_, reader);
        return font;
    });
}

std::vector<char32_t> Font::missingCharacters(const std::string& text) const {
    std::vector<Coverage> coverages;
    for (auto& family : families_)
        if (auto coverage = coverageOf(family)) coverages.push_back(std::move(coverage));
    std::vector<char32_t> missing;
    for (std::size_t place = 0; place < text.size();) {
        const char32_t character = nextCharacter(text, place);
        const bool isDrawn = g_unichar_isgraph(character) && !g_unichar_iszerowidth(character);
        auto has = [&](auto& coverage) {
            // Anything less than exact coverage counts as missing. If no family could be loaded,
            // so does every visible character.
            return pango_coverage_get(coverage.get(), int(character)) == PANGO_COVERAGE_EXACT;
        };
        // The search through `missing` drops repeats and keeps the order: of "abca", with nothing
        // covered, a, b and c remain.
        if (isDrawn && std::none_of(coverages.begin(), coverages.end(), has) &&
            std::find(missing.begin(), missing.end(), character) == missing.end())
            missing.push_back(character);
    }
    return missing;
}

}  // namespace engine
