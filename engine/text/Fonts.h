#pragma once

#include <filesystem>
#include <string>

#include "engine/core/Service.h"
#include "engine/text/GlyphStore.h"

typedef struct _PangoContext PangoContext;
typedef struct _PangoFont PangoFont;

namespace engine {

/// The fonts that assets/fonts/fonts.conf lists and no others, so that every machine draws alike.
class Fonts : public Service<Fonts> {
public:
    explicit Fonts(const std::filesystem::path& configuration);

    /// What texts are laid out with; one for those that a label turns from right to left.
    PangoContext* context(bool isRightToLeft = false) const;
    /// A tag such as "ja". Some Chinese characters look different in Japanese and Korean.
    void setLanguage(const std::string& tag);

    /// What its letters are drawn with, the same for all sizes of a font.
    cairo_font_face_t* faceOf(PangoFont* font) const;

    GlyphStore glyphs;
};

inline Fonts& fonts() { return Fonts::current(); }

}  // namespace engine
