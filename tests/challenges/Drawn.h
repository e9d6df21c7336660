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
        const engine::Vec2 pixel = (point - area.min) / area.size * engine::Vec2(pixels.width, pixels.height);
        const int x = int(std::floor(pixel.x)), y = pixels.height - 1 - int(std::floor(pixel.y));
        const bool isInside = x >= 0 && y >= 0 && x < pixels.width && y < pixels.height;
        return isInside ? pixels.colorAt(x, y) : engine::Color::clear();
    }
    bool covers(engine::Vec2 point) const { return at(point).a > 0.5f; }
    bool isWithin(float reach, engine::Vec2 point) const {
        for (float turn = 0; turn < 6.28f; turn += 0.3f)
            for (const float share : {0.f, 0.33f, 0.66f, 1.f})
                if (covers(point + share * reach * engine::Vec2(std::cos(turn), std::sin(turn)))) return true;
        return false;
    }
    /// The middle of what it stands on.
    engine::Vec2 foot() const {
        constexpr float deep = 8;
        for (float y = area.min.y; y < area.max().y; ++y) {
            float left = area.max().x, right = area.min.x;
            for (float x = area.min.x; x < area.max().x; ++x)
                if (covers({x, y + deep})) left = std::min(left, x), right = std::max(right, x);
            if (left < right) return {(left + right) / 2, y + deep};
        }
        return area.center();
    }
};
