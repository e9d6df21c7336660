#pragma once

#include <cstdint>
#include <vector>

#include "engine/graphics/pictures/PictureSource.h"
#include "engine/ui/Layout.h"

namespace engine {

/// What a box tells the layout group around it. Without one it has the size that it has.
class LayoutItem final : public Component {
public:
    /// In place of the box's own width or height; 0: its own.
    Vec2 size{0};
    /// Its share of the room that a row or column has left over; 0: none.
    float grow = 0;
    /// Stands where it likes, as a backdrop does.
    bool isIgnored = false;

    FIELDS(size, grow, isIgnored)
};

/// Arranges the boxes below its own, in their order. Those that are hidden or being destroyed take
/// no room. It does so only when something has changed: until then each may be moved, dragged or
/// tweened as it pleases.
class LayoutGroup : public Layout {
public:
    Border padding{};  // left, bottom, right, top
    /// Where they stand when there is room left: 0 is left or below, 1 right or above.
    Vec2 alignment{0, 1};

    void arrange(Box& own) override;
    /// What its content needs, padding included.
    Vec2 contentSize(const Box& own);

    FIELDS(padding, alignment)

protected:
    struct Item {
        Box* box;
        const LayoutItem* wishes;  // or none

        Vec2 size() const;
        float grow() const;
    };

    /// Gives each its place. `room` is the own area without the padding.
    virtual void placeItems(const std::vector<Item>& items, const Rect& room, const Rect& area) = 0;
    virtual Vec2 measure(const std::vector<Item>& items, Vec2 room) const = 0;
    /// A number that changes with the group's own fields.
    virtual std::uint64_t fingerprint() const = 0;

private:
    const std::vector<Item>& findItems();
    std::uint64_t fingerprint(const Box& own, const std::vector<Item>& items) const;
    Rect roomIn(const Rect& area) const;

    std::vector<Item> items_;  // keeps its memory
    std::uint64_t arranged_ = 0;
};

/// Mixes values into a number that tells whether any has changed.
class Fingerprint {
public:
    template <class... Values>
    explicit Fingerprint(const Values&... values) {
        (add(values), ...);
    }
    template <class T>
    void add(const T& value) {
        static_assert(std::is_trivially_copyable_v<T>);
        auto* bytes = reinterpret_cast<const unsigned char*>(&value);
        for (std::size_t i = 0; i < sizeof(T); ++i) value_ = (value_ ^ bytes[i]) * 0x100000001B3;
    }
    operator std::uint64_t() const { return value_; }

private:
    std::uint64_t value_ = 0xCBF29CE484222325;
};

}  // namespace engine
