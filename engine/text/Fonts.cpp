/*
 * Opens the listed fonts through fontconfig and Pango and hands out layout contexts and cairo
 * faces. The contexts are shared by the whole process: the first Fonts fills them from its
 * configuration, a later one reuses them whatever configuration it names, and a language set
 * through one holds for all.
 */
#include "engine/text/Fonts.h"

#include <fontconfig/fontconfig.h>
#include <pango/pangocairo.h>
#include <pango/pangofc-font.h>

#include <map>
#include <stdexcept>

namespace engine {

namespace {

// Fonts are opened once in a process and stay open, however many engines run in it.
PangoContext* contexts[2] = {};  // the second for right-to-left text

void openFonts(const std::filesystem::path& configuration) {
    FcConfig* config = FcConfigCreate();
    const auto* file = reinterpret_cast<const FcChar8*>(configuration.c_str());
    // Each step needs the one before. A failure throws while `contexts` is still empty, so the
    // next Fonts tries again.
    if (!FcConfigParseAndLoad(config, file, FcTrue) || !FcConfigBuildFonts(config) ||
        FcConfigGetFonts(config, FcSetSystem)->nfont == 0)
        throw std::runtime_error("the fonts are missing that " + configuration.string() +
                                 " lists. \"./run\" installs them");
    FcConfigSetCurrent(config);  // before Pango asks for the machine's own list

    PangoFontMap* fontMap = pango_cairo_font_map_new();
    cairo_font_options_t* options = cairo_font_options_create();
    cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
    // GlyphStore draws with the same settings, so letters are measured as they are drawn. Without
    // hinting, widths grow evenly with the size.
    cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
    cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
    for (PangoContext*& context : contexts) {
        context = pango_font_map_create_context(fontMap);
        pango_cairo_context_set_font_options(context, options);
        pango_context_set_round_glyph_positions(context, false);
    }
    pango_context_set_base_dir(contexts[0], PANGO_DIRECTION_WEAK_LTR);
    pango_context_set_base_dir(contexts[1], PANGO_DIRECTION_RTL);
    cairo_font_options_destroy(options);
}

}  // namespace

Fonts::Fonts(const std::filesystem::path& configuration) {
    if (!contexts[0]) openFonts(configuration);
    setLanguage("en");
}

PangoContext* Fonts::context(bool isRightToLeft) const { return contexts[isRightToLeft]; }

void Fonts::setLanguage(const std::string& tag) {
    for (PangoContext* context : contexts)
        pango_context_set_language(context, pango_language_from_string(tag.c_str()));
}

// Pango has one font object for each size, but the face is looked up by file and index, so sizes
// 20 and 40 of one file get the same pointer, which GlyphKey compares.
cairo_font_face_t* Fonts::faceOf(PangoFont* font) const {
    static const GQuark known = g_quark_from_static_string("engine-face");
    if (void* face = g_object_get_qdata(G_OBJECT(font), known)) return static_cast<cairo_font_face_t*>(face);

    FcPattern* pattern = pango_fc_font_get_pattern(PANGO_FC_FONT(font));
    FcChar8* file = nullptr;
    int index = 0;
    // The string stays the pattern's own: it is copied into the key and not freed here.
    FcPatternGetString(pattern, FC_FILE, 0, &file);
    FcPatternGetInteger(pattern, FC_INDEX, 0, &index);
    static std::map<std::pair<std::string, int>, cairo_font_face_t*> faces;
    auto& face = faces[{file ? reinterpret_cast<const char*>(file) : "", index}];
    // The reference is held for as long as the process runs. That is why the font can keep a bare
    // pointer, without a function to release it.
    if (!face)
        face = cairo_font_face_reference(
            cairo_scaled_font_get_font_face(pango_cairo_font_get_scaled_font(PANGO_CAIRO_FONT(font))));
    g_object_set_qdata(G_OBJECT(font), known, face);
    return face;
}

}  // namespace engine
