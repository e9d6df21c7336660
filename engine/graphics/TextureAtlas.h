#pragma once

#include <memory>
#include <vector>

#include "engine/graphics/Texture.h"

namespace engine {

/// Puts small pictures side by side on a few large textures, so that they are drawn in one go.
class TextureAtlas {
public:
    /// Larger ones get a texture of their own. The place is given back when the last copy of the
    /// part is gone. Neighbours shine in at the very edge: keep a margin of one pixel in the bitmap.
    TexturePart add(const Bitmap& bitmap);
    /// What was given back in the frame before is free from now on.
    void beginFrame();
    /// A few that stay can hold on to many pages. Then, between two screens, all let go of their pictures.
    bool isScattered() const { return pages_.size() > 3; }

private:
    struct Area {
        int x, y, width, height;
    };
    /// A row of pictures of about the same height.
    struct Shelf {
        int y, height;
        std::vector<Area> free;  // stretches, from left to right
    };
    struct Page {
        Texture texture;
        std::vector<Shelf> shelves;  // from the top down, without gaps
        std::vector<Area> returned;

        Page();
        bool take(int width, int height, Area& area);
        void giveBack(const Area& area);

    private:
        bool takeFrom(Shelf& shelf, int width, Area& area);
        bool addShelf(int height);
    };
    struct Slice;

    std::vector<std::shared_ptr<Page>> pages_;
};

}  // namespace engine
