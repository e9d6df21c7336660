#pragma once

#include <map>
#include <tuple>

#include "engine/graphics/Texture.h"

namespace engine {

class TextureAtlas;

/// The upper left corner of a box with round corners, as white on clear. Everything is in pixels.
/// The other corners are the same turned over, and the sides go on as the corner ends.
struct CornerTexture {
    TexturePart part;
    float outside = 0;  // how far it reaches beyond the box
    float inside = 0;   // and into it; from there on it doesn't change any more
};

/// Draws corners when they are first needed. Sizes that are almost the same share one. What it gives
/// is good until it is asked again.
class CornerStore {
public:
    explicit CornerStore(TextureAtlas& atlas) : atlas_(atlas) {}

    /// Filled, or only a border that is so wide. Give it by how much it is to be stretched.
    const CornerTexture& corner(float radius, float border, float& stretch);
    /// Its shadow, which fades over twice `blur`.
    const CornerTexture& shadow(float radius, float blur, float& stretch);
    void letGo();

private:
    const CornerTexture& find(int radius, int border, int blur);

    TextureAtlas& atlas_;
    std::map<std::tuple<int, int, int>, CornerTexture> corners_;
    int pixels_ = 0;  // of all of them
};

}  // namespace engine
