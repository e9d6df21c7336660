/*
 * Collects the boxes of the direct children and leaves placing and measuring them to the derived
 * class. A hash over the group's fields, its area and its items tells arrange whether there is
 * anything to do.
 */
#include "engine/ui/LayoutGroup.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/Box.h"

namespace engine {

REGISTER(LayoutItem);

Vec2 LayoutGroup::Item::size() const {
    // Between separate anchors the box's size is only a difference from the stretched length, so
    // the placed area is asked instead.
    const Vec2 own = box->anchorMin == box->anchorMax ? box->size : box->area().size;
    if (!wishes) return own;
    return {wishes->size.x > 0 ? wishes->size.x : own.x, wishes->size.y > 0 ? wishes->size.y : own.y};
}

float LayoutGroup::Item::grow() const { return wishes ? wishes->grow : 0; }

void LayoutGroup::arrange(Box& own) {
    const auto& items = findItems();
    if (fingerprint(own, items) == arranged_) return;
    placeItems(items, roomIn(own.area()), own.area());
    // Placing may change the sizes that went into the hash; keeping the earlier number would make
    // the next pass arrange everything again.
    arranged_ = fingerprint(own, items);  // with the sizes that they have now
}

Vec2 LayoutGroup::contentSize(const Box& own) {
    const Vec2 edges(padding[0] + padding[2], padding[1] + padding[3]);
    return measure(findItems(), own.area().size - edges) + edges;
}

const std::vector<LayoutGroup::Item>& LayoutGroup::findItems() {
    // The list is refilled by each call, so what an earlier call returned must no longer be in
    // use.
    items_.clear();
    for (auto& child : object().children()) {
        if (!child->isActive()) continue;
        const LayoutItem* wishes = child->get<LayoutItem>();
        // Switching the LayoutItem off takes the child out of the layout; it doesn't fall back to
        // the box's own size.
        if (wishes && (wishes->isIgnored || !wishes->isEnabled())) continue;
        if (Box* box = child->get<Box>()) items_.push_back({box, wishes});
    }
    return items_;
}

std::uint64_t LayoutGroup::fingerprint(const Box& own, const std::vector<Item>& items) const {
    const Rect& area = own.area();
    Fingerprint print(fingerprint(), padding, alignment.x, alignment.y, area.min.x, area.min.y, area.size.x,
                      area.size.y);
    for (const Item& item : items) {
        const Vec2 size = item.size();
        // The ids go in one after the other, so a new order of the same children is noticed too.
        print.add(item.box->id());
        print.add(size.x), print.add(size.y), print.add(item.grow());
    }
    return print;
}

Rect LayoutGroup::roomIn(const Rect& area) const {
    const Vec2 low(padding[0], padding[1]), high(padding[2], padding[3]);
    return {area.min + low, area.size - low - high};
}

}  // namespace engine
