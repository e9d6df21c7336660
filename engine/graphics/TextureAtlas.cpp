/*
 * Packs small bitmaps into shared pages, each cut into shelves and each shelf into free stretches.
 * A part that is handed out holds a Slice; when its last copy goes, the Slice queues the place on
 * its page. The next beginFrame joins the queued places to the free stretches and drops empty
 * pages.
 */
#include "engine/graphics/TextureAtlas.h"

#include <algorithm>

namespace engine {

namespace {
constexpr int pageWidth = 2048, pageHeight = 1024;
constexpr int largestSide = 640;  // in pixels; beyond that sharing saves less than it wastes
}  // namespace

/// Keeps a picture's place on its page.
struct TextureAtlas::Slice {
    std::shared_ptr<Page> page;
    Area area;
    // Only queued, so that nothing is drawn over these pixels before the next beginFrame.
    ~Slice() { page->returned.push_back(area); }
};

TexturePart TextureAtlas::add(const Bitmap& bitmap) {
    if (bitmap.width > largestSide || bitmap.height > largestSide) return {std::make_shared<Texture>(bitmap)};
    Area area{};
    auto page = std::find_if(pages_.begin(), pages_.end(),
                             [&](auto& p) { return p->take(bitmap.width, bitmap.height, area); });
    if (page == pages_.end()) {
        // Nothing above `largestSide` gets here, so an empty page has room for it.
        page = pages_.insert(page, std::make_shared<Page>());
        (*page)->take(bitmap.width, bitmap.height, area);
    }
    (*page)->texture.fill(area.x, area.y, bitmap);
    auto slice = std::make_shared<Slice>(*page, area);
    const Vec2 pageSize{pageWidth, pageHeight};
    // Points at the page's texture but counts references on the slice, which ties the place to the
    // copies of the part.
    return {std::shared_ptr<const Texture>(slice, &slice->page->texture),
            {Vec2(area.x, area.y) / pageSize, Vec2(bitmap.width, bitmap.height) / pageSize}};
}

void TextureAtlas::beginFrame() {
    for (auto& page : pages_) {
        for (const Area& area : page->returned) page->giveBack(area);
        if (!page->returned.empty()) page->texture.noteChange();  // those places may show something else now
        page->returned.clear();
    }
    // A lone page stays even when empty, which saves making its texture anew.
    if (pages_.size() > 1) std::erase_if(pages_, [](auto& page) { return page->shelves.empty(); });
}

TextureAtlas::Page::Page() : texture(pageWidth, pageHeight) {}

bool TextureAtlas::Page::take(int width, int height, Area& area) {
    // Shelves much too high are left to higher pictures, unless there is no more room below.
    const int step = height > 64 ? 32 : 8;
    // Rounded up to a step: 20 becomes 24 and accepts shelves up to 32; 70 becomes 96 and accepts
    // up to 128.
    const int wanted = (height + step - 1) / step * step;
    for (Shelf& shelf : shelves)
        if (shelf.height >= height && shelf.height <= wanted + step && takeFrom(shelf, width, area))
            return true;
    if (addShelf(wanted)) return takeFrom(shelves.back(), width, area);
    for (Shelf& shelf : shelves)
        if (shelf.height >= height && takeFrom(shelf, width, area)) return true;
    return false;
}

bool TextureAtlas::Page::takeFrom(Shelf& shelf, int width, Area& area) {
    auto room = std::find_if(shelf.free.begin(), shelf.free.end(), [&](auto& a) { return a.width >= width; });
    if (room == shelf.free.end()) return false;
    area = {room->x, shelf.y, width, shelf.height};
    room->x += width;
    room->width -= width;
    if (room->width == 0) shelf.free.erase(room);
    return true;
}

bool TextureAtlas::Page::addShelf(int height) {
    const int y = shelves.empty() ? 0 : shelves.back().y + shelves.back().height;
    if (y + height > pageHeight) return false;
    shelves.push_back({y, height, {{0, y, pageWidth, height}}});
    return true;
}

void TextureAtlas::Page::giveBack(const Area& area) {
    auto shelf = std::find_if(shelves.begin(), shelves.end(), [&](auto& s) { return s.y == area.y; });
    auto next = std::find_if(shelf->free.begin(), shelf->free.end(), [&](auto& a) { return a.x > area.x; });
    auto place = shelf->free.insert(next, area);
    // The right neighbour is joined first, since erasing behind `place` leaves it valid. With 0 to
    // 100 and 150 to 2048 free, giving back 100 to 150 leaves one stretch of 2048.
    if (auto after = place + 1; after != shelf->free.end() && place->x + place->width == after->x) {
        place->width += after->width;
        shelf->free.erase(after);
    }
    if (place != shelf->free.begin())
        if (auto before = place - 1; before->x + before->width == place->x) {
            before->width += place->width;
            shelf->free.erase(place);
        }
    // New shelves go below the last one, so only the lowest can be removed; an empty one further
    // up waits for those beneath it.
    while (!shelves.empty() && !shelves.back().free.empty() && shelves.back().free[0].width == pageWidth)
        shelves.pop_back();
}

}  // namespace engine
