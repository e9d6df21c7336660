/*
 * Renders a picture at the size of its box and answers questions about points of the stage. The
 * bitmap is made once, on construction; at() finds the pixel under a point, and the other queries
 * build on it. Alpha above one half counts as drawn, so the see-through corners of a box don't.
 */
#pragma once

#include "engine/graphics/Picture.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Box.h"
#include "engine/ui/Image.h"

/// What is to be seen of a picture in a part of the stage.
struct Drawn {
    engine::Rect area;
    engine::Bitmap pixels;

    Drawn(const engine::Picture& picture, engine::Vec2 middle, engine::Vec2 size)
        : area{middle - size / 2.f, size}, pixels(picture.pixels(int(size.x), int(size.y))) {}
    explicit Drawn(const engine::SceneObject& thing)
        : Drawn(*thing.get<engine::Image>()->picture, thing.get<engine::Box>()->position,
                thing.get<engine::Box>()->size) {}

    engine::Color at(engine::Vec2 point) const {
        // Scaled to the bitmap, as int() cuts its size: a box 100.5 wide has 100 pixels.
        const engine::Vec2 pixel = (point - area.min) / area.size * engine::Vec2(pixels.width, pixels.height);
        // floor puts a point just left of the area at -1, which is outside; int() alone would make
        // it 0.
        const int x = int(std::floor(pixel.x)), y = pixels.height - 1 - int(std::floor(pixel.y));
        const bool isInside = x >= 0 && y >= 0 && x < pixels.width && y < pixels.height;
        return isInside ? pixels.colorAt(x, y) : engine::Color::clear();
    }
    bool covers(engine::Vec2 point) const { return at(point).a > 0.5f; }
    bool isWithin(float reach, engine::Vec2 point) const {
        constexpr float step = 4;  // thinner than the pole of an umbrella
        const engine::Vec2 low = glm::max(area.min, point - reach);
        const engine::Vec2 high = glm::min(area.max(), point + reach);
        for (float y = low.y; y <= high.y; y += step)
            for (float x = low.x; x <= high.x; x += step)
                if (glm::distance({x, y}, point) <= reach && covers({x, y})) return true;
        // The grid starts at a corner and may miss the point itself.
        return covers(point);
    }
    /// The middle of what it stands on.
    engine::Vec2 foot() const {
        constexpr float deep = 8;
        for (float y = area.min.y; y < area.max().y; ++y) {
            float left = area.max().x, right = area.min.x;
            // A single covered sample leaves left equal to right, and the row is passed over.
            for (float x = area.min.x; x < area.max().x; ++x)
                if (covers({x, y + deep})) left = std::min(left, x), right = std::max(right, x);
            if (left < right) return {(left + right) / 2, y + deep};
        }
        return area.center();
    }
};
