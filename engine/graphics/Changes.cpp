/*
 * Compares two frames by one fingerprint per tile of the screen. A frame starts with beginFrame,
 * which seeds the tiles, goes on with add for each thing drawn, and ends with endFrame, which
 * joins the tiles that differ into a few rectangles and keeps the fingerprints for the next
 * comparison.
 */
#include "engine/graphics/Changes.h"

#include <algorithm>
#include <cstring>

namespace engine {

namespace {

constexpr float tileSide = 64;
constexpr std::size_t mostAreas = 24;  // each costs calls of its own

Rect around(const Rect& a, const Rect& b) {
    const Vec2 low = glm::min(a.min, b.min);
    return {low, glm::max(a.max(), b.max()) - low};
}

bool overlap(const Rect& a, const Rect& b) {
    return glm::all(glm::lessThan(a.min, b.max())) && glm::all(glm::lessThan(b.min, a.max()));
}

/// Painting a few tiles in vain is cheaper than one area more.
bool belongTogether(const Rect& a, const Rect& b) {
    const auto pixels = [](const Rect& area) { return area.size.x * area.size.y; };
    // Two tiles that touch only at a corner have a box of 128 by 128, 16384 pixels; less their own
    // 8192 that leaves 8192, just within the limit, so they are joined.
    return overlap(a, b) || pixels(around(a, b)) - pixels(a) - pixels(b) <= 2 * tileSide * tileSide;
}

void join(std::vector<Rect>& areas, Rect added) {
    const auto isNear = [&](const Rect& area) { return belongTogether(area, added); };
    // The search starts over after each join, because the grown area may now reach others that it
    // missed before. In the end no two areas in the list overlap.
    for (auto near = std::ranges::find_if(areas, isNear); near != areas.end();
         near = std::ranges::find_if(areas, isNear)) {
        added = around(added, *near);
        areas.erase(near);
    }
    areas.push_back(added);
}

}  // namespace

Changes::Mark Changes::mix(Mark mark, Mark more) {
    // The result depends on the order of the calls, so the same things drawn in another order give
    // another mark.
    mark = (mark ^ more) * 0x9E3779B97F4A7C15;
    return mark ^ mark >> 29;
}

Changes::Mark Changes::mix(Mark mark, const void* bytes, std::size_t count) {
    for (std::size_t place = 0; place < count; place += sizeof(Mark)) {
        // Starts at zero so that a last piece shorter than a word is filled up the same way each
        // time.
        Mark word = 0;
        std::memcpy(&word, static_cast<const char*>(bytes) + place, std::min(sizeof word, count - place));
        mark = mix(mark, word);
    }
    return mark;
}

void Changes::beginFrame(Vec2 screenSize, Mark mark) {
    columns_ = int(std::ceil(screenSize.x / tileSide));
    rows_ = int(std::ceil(screenSize.y / tileSide));
    // The exact size is in the seed because different sizes can have equally many tiles: widths of
    // 1000 and 1010 both need 16 columns, yet all tiles then count as changed.
    tiles_.assign(std::size_t(columns_ * rows_), mix(mark, &screenSize, sizeof screenSize));
}

void Changes::add(const Rect& area, Mark mark) {
    // What is no number counts as everywhere.
    const auto tile = [](float pixel, int count, float otherwise) {
        // Clamping puts what lies off the screen into the tiles at its edge, which can only cause
        // needless painting.
        return int(std::clamp(std::isnan(pixel) ? otherwise : pixel / tileSide, 0.f, float(count - 1)));
    };
    // One pixel more on each side: an area from 64 to 127 counts for columns 0 to 2.
    const int left = tile(area.min.x - 1, columns_, 0), right = tile(area.max().x + 1, columns_, INFINITY);
    const int bottom = tile(area.min.y - 1, rows_, 0), top = tile(area.max().y + 1, rows_, INFINITY);
    for (int row = bottom; row <= top; ++row)
        for (int column = left; column <= right; ++column) {
            Mark& own = tiles_[std::size_t(row * columns_ + column)];
            own = mix(own, mark);
        }
}

void Changes::addChangesOfRow(int row) {
    const auto isChanged = [&](int column) {
        const auto tile = std::size_t(row * columns_ + column);
        // The column is checked before the tiles are read, which also ends a run at the edge of
        // the row.
        return column < columns_ && tiles_[tile] != before_[tile];
    };
    for (int column = 0; column < columns_; ++column) {
        const int first = column;
        while (isChanged(column)) ++column;
        if (column > first) join(changed_, {Vec2(first, row) * tileSide, Vec2(column - first, 1) * tileSide});
    }
}

const std::vector<Rect>& Changes::endFrame() {
    changed_.clear();
    // After forget() or with another number of tiles there is nothing to compare, and the whole
    // screen counts as changed.
    const bool isComparable = before_.size() == tiles_.size();
    for (int row = 0; isComparable && row < rows_; ++row) addChangesOfRow(row);
    if (!isComparable || changed_.size() > mostAreas)
        changed_.assign(1, {Vec2(0), Vec2(columns_, rows_) * tileSide});
    // This frame becomes the one before; beginFrame overwrites what tiles_ holds now.
    std::swap(tiles_, before_);
    return changed_;
}

}  // namespace engine
