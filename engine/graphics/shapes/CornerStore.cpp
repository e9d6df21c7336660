#include "engine/graphics/shapes/CornerStore.h"

#include <algorithm>
#include <cmath>

#include "engine/graphics/TextureAtlas.h"

namespace engine {

namespace {

// Measures are known by the number of a step on a scale on which each is 5 % larger than the one
// before, so that growing boxes need few corners.

constexpr float ratio = 1.05f;

constexpr int mostPixels = 1'000'000;  // when there are more, all are drawn anew as they are needed

int stepOf(float pixels) {
    return pixels <= 0 ? 0 : 1 + int(std::lround(std::log(pixels + 1) / std::log(ratio)));
}
float pixelsOf(int step) { return step == 0 ? 0 : std::pow(ratio, float(step - 1)) - 1; }

/// How far a point is outside a box that goes on forever to the right and down; negative: inside.
float distance(Vec2 point, float inset, float radius) {
    const Vec2 beyond = Vec2(inset + radius) - point;
    return glm::length(glm::max(beyond, Vec2(0))) + std::min(std::max(beyond.x, beyond.y), 0.f) - radius;
}

float cover(float distanceOutside) { return glm::clamp(0.5f - distanceOutside, 0.f, 1.f); }

}  // namespace

const CornerTexture& CornerStore::corner(float radius, float border, float& stretch) {
    const int radiusStep = stepOf(radius);
    stretch = radiusStep == 0 ? 1 : radius / std::max(pixelsOf(radiusStep), 0.01f);
    return find(radiusStep, stepOf(border / stretch), 0);
}

const CornerTexture& CornerStore::shadow(float radius, float blur, float& stretch) {
    // What is blurred needs few pixels.
    constexpr float enough = 12;
    const float shrink = std::min(1.f, enough / std::max(blur, 1.f));
    const int blurStep = stepOf(std::max(blur * shrink, 0.5f));
    stretch = blur / pixelsOf(blurStep);
    return find(stepOf(radius / stretch), 0, blurStep);
}

const CornerTexture& CornerStore::find(int radiusStep, int borderStep, int blurStep) {
    const std::tuple key{radiusStep, borderStep, blurStep};
    if (auto found = corners_.find(key); found != corners_.end()) return found->second;
    if (pixels_ > mostPixels) letGo();
    CornerTexture& corner = corners_[key];
    const float radius = pixelsOf(radiusStep), border = pixelsOf(borderStep), blur = pixelsOf(blurStep);
    const float outside = std::ceil(blur) + 1;
    corner.inside = std::max({radius, border, blur}) + blur + 1;
    corner.outside = outside - 0.5f;  // up to the middle of the last pixel, which is clear
    const int size = int(std::ceil(outside + corner.inside + 1));
    pixels_ += size * size;
    Bitmap bitmap(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            const Vec2 point = Vec2(x, y) + 0.5f - outside;
            float share;
            if (blur > 0)
                share = 1 - glm::smoothstep(-blur, blur, distance(point, 0, std::max(radius, blur)));
            else
                share = cover(distance(point, 0, radius));
            if (border > 0) share -= cover(distance(point, border, std::max(radius - border, 0.f)));
            std::fill_n(bitmap.at(x, y), 4, colorByte(share));
        }
    corner.part = atlas_.add(bitmap);
    const Vec2 pixel = corner.part.uv.size / float(size);
    corner.part.uv = {corner.part.uv.min + 0.5f * pixel, (corner.outside + corner.inside) * pixel};
    return corner;
}

void CornerStore::letGo() {
    corners_.clear();
    pixels_ = 0;
}

}  // namespace engine
