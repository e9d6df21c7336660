#pragma once

#include <memory>
#include <unordered_map>

#include "engine/graphics/Texture.h"

typedef struct _cairo_font_face cairo_font_face_t;

namespace engine {

/// Which picture of a letter is wanted.
struct GlyphKey {
    cairo_font_face_t* face = nullptr;
    unsigned glyph = 0;  // its number in the font
    float size = 0;      // of an em, in pixels
    float shift = 0;     // how far right of a whole pixel it stands
    float outline = 0;   // how much thicker it is all round, in pixels
    float blur = 0;      // how far its edge is smeared, in pixels

    bool operator==(const GlyphKey&) const = default;
};

/// White, to be tinted.
struct GlyphPicture {
    TexturePart part;  // without a texture: there is nothing to be seen, as with a blank
    Vec2 corner{0};    // of its upper left, from where the letter stands, in pixels, y down
    Vec2 size{0};      // in pixels
};

/// Draws each letter once in each size in which it is shown, onto the textures that all pictures share.
class GlyphStore {
public:
    /// Stays where it is until `generation` changes.
    const GlyphPicture& at(const GlyphKey& key);
    /// Between two screens: lets go of everything, where the shared textures have become many.
    void rest();
    /// Grows when everything was let go to make room. Whoever shows letters then asks for them anew.
    int generation() const { return generation_; }

private:
    struct Hash {
        std::size_t operator()(const GlyphKey& key) const;
    };

    void letGo();

    std::unordered_map<GlyphKey, std::unique_ptr<GlyphPicture>, Hash> pictures_;
    std::size_t pixels_ = 0;
    int generation_ = 0;
};

}  // namespace engine
