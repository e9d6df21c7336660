/*
 * Finds, draws and keeps the textures of pictures as sheets, one for each version. find looks for
 * a sheet that fits; a version without one goes to drawNow, which waits for the result, or to
 * draw, whose results beginFrame turns into textures over the following frames. Both run
 * drawOnAnyThread, which touches no state of the store, and end in take, which does. The lastUsed
 * of a sheet, counted in frame_, decides in rest and dropUnused what goes; a frame still to come
 * protects it.
 */
#include "engine/graphics/pictures/PictureStore.h"

#include <algorithm>
#include <atomic>

#include "engine/core/Log.h"
#include "engine/tasks/Tasks.h"

namespace engine {

namespace {

constexpr std::size_t mostUnusedBytes = 8 << 20;    // kept for what isn't shown at the moment
constexpr long unusedAfter = 300;                   // frames
constexpr long framesOfGrace = 3600;                // for what a scene will show that is still on its way in
constexpr std::size_t mostBytesInAFrame = 6 << 20;  // of new textures, so that no frame is late
constexpr int largestSide = 4096;                   // in pixels
constexpr int framesAtRest = 5;  // a picture that keeps its size that long gets a drawing of that size

/// So close that nobody sees a difference.
bool isSame(int width, int wanted) { return std::abs(width - wanted) <= std::min(1 + wanted / 100, 4); }

// The tolerance follows the second version: 1 pixel below 100, 3 at 250 and 4 from 300 on.
bool isSame(const PictureVersion& a, const PictureVersion& b) {
    return isSame(a.width, b.width) && isSame(a.height, b.height) && a.isGrey == b.isGrey &&
           a.isRepeated == b.isRepeated;
}

/// Good enough while a picture grows, shrinks or turns about its own axis.
bool canStandIn(const PictureVersion& drawn, const PictureVersion& wanted) {
    // The smaller ratio decides, so a picture turned to a thin strip keeps its drawing: 100x100
    // for a wanted 10x100 gives 10 and 1, and 1 is within the range.
    const Vec2 scale = Vec2(drawn.width, drawn.height) / Vec2(wanted.width, wanted.height);
    return std::min(scale.x, scale.y) > 0.8f && std::min(scale.x, scale.y) < 2.5f &&
           drawn.isGrey == wanted.isGrey && drawn.isRepeated == wanted.isRepeated;
}

void scale(PictureVersion& version, float factor) {
    // Adding 0.5 rounds to the nearest pixel, and no side falls to 0: 3 * 0.1 still gives 1.
    version.width = std::max(1, int(float(version.width) * factor + 0.5f));
    version.height = std::max(1, int(float(version.height) * factor + 0.5f));
}

void limit(PictureVersion& version, const PictureSource& source) {
    if (source.hasNoFinerDetail()) {
        version.width = std::min(version.width, int(source.size().x));
        version.height = std::min(version.height, int(source.size().y));
    }
    // One factor for both sides keeps the shape: 8192x2048 becomes 4096x1024.
    if (const int side = std::max(version.width, version.height); side > largestSide)
        scale(version, float(largestSide) / float(side));
}

void makeGrey(Bitmap& bitmap) {
    for (std::size_t i = 0; i < bitmap.pixels.size(); i += 4) {
        std::uint8_t* pixel = &bitmap.pixels[i];
        // The weights add up to 256, so the shift by 8 keeps white at 255. The fourth byte, alpha,
        // stays as it is.
        const int light = (pixel[0] * 77 + pixel[1] * 150 + pixel[2] * 29) >> 8;
        pixel[0] = pixel[1] = pixel[2] = std::uint8_t(light);
    }
}

struct Area {
    int left, top, right, bottom;  // the latter two are the first outside
    // inkOf sets all four sides together, so these two suffice: without ink, left keeps the
    // bitmap's width and right stays 0.
    bool isEmpty() const { return left >= right; }
};

/// Around everything that isn't clear.
Area inkOf(const Bitmap& bitmap, bool& isOpaque) {
    Area ink{bitmap.width, bitmap.height, 0, 0};
    isOpaque = true;
    for (int y = 0; y < bitmap.height; ++y) {
        const std::uint8_t* row = bitmap.at(0, y);
        int first = 0, last = bitmap.width - 1;
        while (first < bitmap.width && row[first * 4 + 3] == 0) ++first;
        // A clear row has to end here, because the search for `last` below stops only at a pixel
        // that isn't clear.
        if (first == bitmap.width) {
            isOpaque = false;
            continue;
        }
        while (row[last * 4 + 3] == 0) --last;
        // Rows come from top to bottom, so the current one is the lowest with ink so far.
        ink = {std::min(ink.left, first), std::min(ink.top, y), std::max(ink.right, last + 1), y + 1};
        for (int x = 0; isOpaque && x < bitmap.width; ++x) isOpaque = row[x * 4 + 3] == 255;
    }
    return ink;
}

/// With one more pixel around: clear ones, which smooth the edge when the picture is turned, or for a
/// picture without clear parts its own edge once more.
Bitmap withMargin(const Bitmap& bitmap, const Area& ink, bool repeatsEdge) {
    const int width = ink.right - ink.left, height = ink.bottom - ink.top;
    Bitmap result(width + 2, height + 2);
    for (int y = 0; y < height; ++y)
        std::copy_n(bitmap.at(ink.left, ink.top + y), std::size_t(width) * 4, result.at(1, y + 1));
    if (!repeatsEdge) return result;
    // The sides come first: the rows copied afterwards are the full width and so fill the four
    // corners too.
    for (int y = 1; y <= height; ++y) {
        std::copy_n(result.at(1, y), 4, result.at(0, y));
        std::copy_n(result.at(width, y), 4, result.at(width + 1, y));
    }
    const std::size_t row = std::size_t(width + 2) * 4;
    std::copy_n(result.at(0, 1), row, result.at(0, 0));
    std::copy_n(result.at(0, height), row, result.at(0, height + 1));
    return result;
}

}  // namespace

const PictureSheet* PictureStore::findExactly(Picture& picture, PictureVersion& wanted) {
    // No other size can be drawn here, so the first sheet serves for all; there has to be one.
    // take adds an empty sheet when a drawing fails.
    if (!picture.source_ || picture.isBroken_) return &picture.sheets_.front();
    // This changes the caller's version as well. If it asked for 9000 pixels and got 4096, the
    // sheet would never match the next time.
    limit(wanted, *picture.source_);
    for (PictureSheet& sheet : picture.sheets_)
        if (isSame(sheet.version, wanted)) {
            // This also ends the grace of a sheet from the background: its lastUsed goes back from
            // a frame to come to the present one.
            sheet.lastUsed = frame_;
            return &sheet;
        }
    return nullptr;
}

const PictureSheet* PictureStore::find(Picture& picture, PictureVersion& wanted) {
    if (auto* exact = findExactly(picture, wanted)) return exact;
    PictureSheet* standIn = nullptr;
    for (PictureSheet& sheet : picture.sheets_)
        if (canStandIn(sheet.version, wanted) && (!standIn || sheet.version.width > standIn->version.width))
            standIn = &sheet;
    if (standIn) {
        standIn->lastUsed = frame_;
        improve(picture, wanted);
        return standIn;
    }
    // One drawn only just now is growing: a bit of head start saves drawing it in every frame.
    constexpr long justNow = 20;
    // A wanted width of 100 becomes 160, which can stand in for 100 at once (1.6 is below 2.5) and
    // goes on doing so until the picture is nearly 200 wide.
    if (picture.lastDrawn_ < frame_ && frame_ - picture.lastDrawn_ < justNow) {
        scale(wanted, 1.6f);
        limit(wanted, *picture.source_);
    }
    return nullptr;
}

/// Orders a drawing of the right size as soon as the picture is at rest.
void PictureStore::improve(Picture& picture, const PictureVersion& wanted) {
    auto& misses = picture.misses_;
    // A size that wasn't asked for in the last frame starts from the beginning.
    std::erase_if(misses, [&](auto& miss) { return miss.last < frame_ - 1; });
    auto miss =
        std::find_if(misses.begin(), misses.end(), [&](auto& m) { return isSame(m.version, wanted); });
    if (miss == misses.end()) {
        misses.push_back({wanted, frame_, frame_});
        return;
    }
    // A picture shown several times in a frame counts once.
    if (miss->last == frame_) return;
    miss->last = frame_;
    // Equal, not at least: the order goes out once, though the size is still missed while the
    // drawing is on its way. Missed first in frame 100, it is ordered in frame 105.
    if (frame_ - miss->since == framesAtRest) draw({{picture.shared_from_this(), wanted}});
}

// Uses nothing but its arguments, and hands an exception on as text, since take has to deal with
// it on the store's side. When all is clear the bitmap stays empty.
PictureStore::Drawn PictureStore::drawOnAnyThread(const PictureSource& source,
                                                  const PictureVersion& version) {
    Drawn drawn;
    try {
        Bitmap whole = source.draw(version.width, version.height);
        if (version.isGrey) makeGrey(whole);
        const Area ink = inkOf(whole, drawn.isOpaque);
        if (version.isRepeated) {
            // A repeated picture keeps its clear edges and gets no margin, as either change would
            // show at each seam.
            drawn.covered = {{0, 0}, {1, 1}};
            drawn.bitmap = std::move(whole);
        } else if (!ink.isEmpty()) {
            drawn.bitmap = withMargin(whole, ink, drawn.isOpaque);
            // Shown up to the middle of the clear margin.
            const float margin = drawn.isOpaque ? 0 : 0.5f;
            const Vec2 size{whole.width, whole.height};
            // Rows count from the top, `covered` from the bottom. In 100x50, ink from 10 to 30
            // across and rows 5 to 25 gives low 9.5, 24.5 and high 30.5, 45.5, so covered starts
            // at 0.095, 0.49 and measures 0.21, 0.42.
            const Vec2 low{float(ink.left) - margin, float(whole.height - ink.bottom) - margin};
            const Vec2 high{float(ink.right) + margin, float(whole.height - ink.top) + margin};
            drawn.covered = {low / size, (high - low) / size};
        }
    } catch (const std::exception& error) {
        drawn.error = error.what();
    }
    return drawn;
}

void PictureStore::take(const PictureWish& wish, const Drawn& drawn, long lastUsed) {
    Picture& picture = *wish.picture;
    // Also where it has this drawing: a head start that came to nothing must not be tried again in this
    // frame.
    picture.lastDrawn_ = frame_;
    // Two may have asked for it, or it was shown before it came from the background.
    for (PictureSheet& sheet : picture.sheets_)
        if (isSame(sheet.version, wish.version)) {
            // The later frame wins, so a sheet in use can gain the grace but not lose it here.
            sheet.lastUsed = std::max(sheet.lastUsed, lastUsed);
            return;
        }
    if (!drawn.error.empty()) {
        if (!std::exchange(picture.isBroken_, true))
            logError("The picture {0} can't be drawn: {1}", picture.path(), drawn.error);
    }
    PictureSheet sheet{.version = wish.version, .covered = drawn.covered, .isOpaque = drawn.isOpaque};
    if (const Bitmap& bitmap = drawn.bitmap; !bitmap.isEmpty()) {
        // Repeating works on a whole texture; within the atlas the neighbours would show.
        if (wish.version.isRepeated) {
            sheet.texture = {std::make_shared<Texture>(bitmap, Texture::Edge::Repeat)};
        } else {
            sheet.texture = atlas.add(bitmap);
            // Cuts off as much of the margin as `covered` leaves out, or the picture would be
            // shifted. Of 22 pixels, 20 are shown when it is opaque and 21 otherwise.
            const Vec2 pixel = sheet.texture.uv.size / Vec2(bitmap.width, bitmap.height);
            const Vec2 margin = pixel * (drawn.isOpaque ? 1.f : 0.5f);
            sheet.texture.uv = {sheet.texture.uv.min + margin, sheet.texture.uv.size - margin * 2.f};
        }
        sheet.bytes = bitmap.pixels.size();
    }
    sheet.lastUsed = lastUsed;
    picture.sheets_.push_back(std::move(sheet));
}

// Every wish needs a picture with a source; find returns null only for such pictures.
void PictureStore::drawNow(std::vector<PictureWish>& wishes) {
    struct Work {
        std::vector<std::shared_ptr<const PictureSource>> sources;
        std::vector<PictureVersion> versions;
        std::vector<Drawn> drawn;
        std::atomic<std::size_t> next = 0, done = 0;

        void help() {
            // `next` gives each index to one thread, and `done` rises only after the result is in
            // its place.
            for (std::size_t i; (i = next++) < sources.size(); ++done, done.notify_all())
                drawn[i] = drawOnAnyThread(*sources[i], versions[i]);
        }
    };
    // Shared, because a helper may start after this method has returned. It then finds no index
    // left and touches nothing else.
    auto work = std::make_shared<Work>();
    for (const PictureWish& wish : wishes) {
        work->sources.push_back(wish.picture->source_);
        work->versions.push_back(wish.version);
    }
    work->drawn.resize(wishes.size());
    // The workers may be busy; then this thread does it all.
    constexpr std::size_t mostHelpers = 3;
    // This thread counts as one: a single wish gets no helper, four or more get three.
    for (std::size_t i = 1; i < std::min(wishes.size(), mostHelpers + 1); ++i)
        tasks().onWorker([work] { work->help(); });
    work->help();
    // Waits for drawings that helpers have begun but not finished.
    for (std::size_t done; (done = work->done) < wishes.size();) work->done.wait(done);
    for (std::size_t i = 0; i < wishes.size(); ++i) take(wishes[i], work->drawn[i], frame_);
    wishes.clear();
}

Task<void> PictureStore::draw(std::vector<PictureWish> wishes) {
    if (wishes.empty()) return Task<void>::of();
    auto order = std::make_shared<Order>();
    // Has to come before the wishes are moved away. A slot stays empty until its drawing arrives.
    order->drawn.resize(wishes.size());
    order->wishes = std::move(wishes);
    for (std::size_t i = 0; i < order->wishes.size(); ++i) {
        const PictureWish& wish = order->wishes[i];
        // Takes the source along, not the picture, so the drawing needs nothing that the store
        // changes meanwhile.
        inBackground([source = wish.picture->source_, version = wish.version] {
            return drawOnAnyThread(*source, version);
        }).then([order, i](Task<Drawn> task) { order->drawn[i] = std::move(task.result()); });
    }
    orders_.push_back(order);
    return order->task;
}

void PictureStore::beginFrame() {
    ++frame_;
    atlas.beginFrame();
    std::size_t bytes = 0;
    for (auto& order : orders_) {
        // Stops at the first drawing that hasn't arrived, even if later ones have, and goes on
        // there in the next frame. The bytes are checked before each one, so the last may go over:
        // after 5 MiB another of 4 MiB is still taken.
        for (std::size_t& i = order->taken;
             i < order->drawn.size() && order->drawn[i] && bytes < mostBytesInAFrame; ++i) {
            take(order->wishes[i], *order->drawn[i], frame_ + framesOfGrace);
            bytes += order->drawn[i]->bitmap.pixels.size();
            // Frees the pixels but leaves the slot filled.
            order->drawn[i] = Drawn();
        }
        if (order->taken == order->drawn.size()) order->task.state()->complete({});
    }
    std::erase_if(orders_, [](auto& order) { return order->taken == order->drawn.size(); });
}

void PictureStore::endFrame() {
    if (frame_ % 30 == 0) dropUnused();
}

void PictureStore::rest() {
    // Sheets without bytes stay, as findExactly relies on the one of a broken picture.
    for (Picture* picture : pictures_)
        std::erase_if(picture->sheets_,
                      [&](const PictureSheet& sheet) { return sheet.bytes > 0 && sheet.lastUsed <= frame_; });
}

void PictureStore::clear() {
    // Drawings still under way hold their order themselves; they finish into it, and beginFrame no
    // longer sees it.
    orders_.clear();
    for (Picture* picture : pictures_) picture->sheets_.clear();
}

std::size_t PictureStore::bytes() const {
    std::size_t sum = 0;
    for (const Picture* picture : pictures_)
        for (const PictureSheet& sheet : picture->sheets_) sum += sheet.bytes;
    return sum;
}

/// What was shown last goes last.
void PictureStore::dropUnused() {
    const long limit = frame_ - unusedAfter;
    std::size_t unused = 0;
    for (const Picture* picture : pictures_)
        for (const PictureSheet& sheet : picture->sheets_)
            if (sheet.lastUsed < limit) unused += sheet.bytes;
    // Each round drops all sheets of the oldest frame. With 5 MiB each from frames 10, 20 and 30,
    // at frame 600, 15 MiB shrink to 10 and then 5, and the last one stays. As long as something
    // is unused, `oldest` lies before `limit`, so only bytes counted above are subtracted.
    while (unused > mostUnusedBytes) {
        long oldest = limit;
        for (const Picture* picture : pictures_)
            for (const PictureSheet& sheet : picture->sheets_)
                if (sheet.bytes > 0) oldest = std::min(oldest, sheet.lastUsed);
        for (Picture* picture : pictures_)
            std::erase_if(picture->sheets_, [&](const PictureSheet& sheet) {
                if (sheet.bytes == 0 || sheet.lastUsed > oldest) return false;
                unused -= sheet.bytes;
                return true;
            });
    }
}

}  // namespace engine
