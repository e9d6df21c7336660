/*
 * Places items one after the other along axis_, for rows and columns alike. Room left over goes to
 * the items that grow; if none does, alignment decides where the whole stands.
 */
#include "engine/ui/Row.h"

#include <algorithm>

#include "engine/ui/Box.h"

namespace engine {

REGISTER(Row);
REGISTER(Column);

/// What grows has no length of its own, unless it is given one.
float Line::lengthOf(const Item& item) const {
    // A grow above 0 implies that wishes is set, since grow() gives 0 without it.
    return item.grow() > 0 ? item.wishes->size[axis_] : item.size()[axis_];
}

Vec2 Line::measure(const std::vector<Item>& items, Vec2) const {
    const int across = 1 - axis_;
    Vec2 size(0);
    for (const Item& item : items) {
        size[axis_] += lengthOf(item);
        size[across] = std::max(size[across], item.size()[across]);
    }
    size[axis_] += spacing * std::max(float(items.size()) - 1, 0.f);
    return size;
}

void Line::placeItems(const std::vector<Item>& items, const Rect& room, const Rect& area) {
    const int across = 1 - axis_;
    float spare = room.size[axis_] - measure(items, room.size)[axis_];
    float growing = 0;
    for (const Item& item : items) growing += item.grow();
    const float perShare = growing > 0 ? std::max(spare, 0.f) / growing : 0;
    // With 100 to spare and grows of 1 and 3, a share is 25 and nothing remains. A negative spare
    // is kept, so alignment also decides on which side the content juts out.
    spare -= perShare * growing;

    float before = spare * (axis_ == 0 ? alignment.x : 1 - alignment.y);
    for (const Item& item : items) {
        Rect place{room.min, item.size()};
        place.size[axis_] = lengthOf(item) + perShare * item.grow();
        if (fillsAcross) place.size[across] = room.size[across];
        place.min[across] += (room.size[across] - place.size[across]) * alignment[across];
        // A column counts from the top while y points up, so the distance is taken from the upper
        // edge.
        place.min[axis_] += axis_ == 0 ? before : room.size.y - before - place.size.y;
        item.box->placeAt(place, area);
        before += place.size[axis_] + spacing;
    }
}

}  // namespace engine
