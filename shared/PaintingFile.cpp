/*
 * Names, loads, copies and removes paintings kept as PNG files. The maker stands at the end of
 * each name, so a maker's paintings are found by that ending alone. Belongings reaches the
 * functions here through the keeper registered below.
 */
#include "shared/PaintingFile.h"

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/graphics/pictures/BitmapFiles.h"
#include "shared/Belongings.h"

namespace Kelvaro {

using namespace engine;

namespace {

std::string fileNamed(std::string name) {
    const auto mayLeadElsewhere = [](char c) { return c == '/' || c == '\\' || c == '\0'; };
    // Keeps the name a single path component: the title "a/b" gives "S_a_b.png".
    std::ranges::replace_if(name, mayLeadElsewhere, '_');
    return "S_" + name + ".png";
}

std::shared_ptr<Picture> loadSprite(const std::string& path) {
    const auto content = files().read(path);
    if (!content) return nullptr;
    try {
        return Picture::fromBitmap(
            decodeBitmap({reinterpret_cast<const std::uint8_t*>(content->data()), content->size()}));
    } catch (const std::runtime_error& error) {
        // A damaged file is logged and then counts as none, just like a missing one.
        logError("A painting can't be read: {0}", error.what());
        return nullptr;
    }
}

/// How the names of this maker's paintings end.
std::string endingOf(const std::string& maker) { return fileNamed("_pid_" + maker).substr(2); }

Belongings::Things paintingsOf(const std::string& maker) {
    const auto states = files().listStates("", endingOf(maker));
    return {states.begin(), states.end()};
}

void copyPaintings(const std::string& maker, const std::string& successor, const Belongings::Things& listed) {
    for (const std::string& painting : paintingsOf(maker)) {
        const std::string name = Belongings::nameOf(painting);
        // Swaps only the ending: from maker 7 to successor 9, "S_Song_pid_7.png" becomes
        // "S_Song_pid_9.png".
        const std::string copy = name.substr(0, name.size() - endingOf(maker).size()) + endingOf(successor);
        // A painting changed since it was listed has another mark and is skipped, and a file that
        // the successor already has is never overwritten.
        if (!listed.contains(painting) || files().exists(copy)) continue;
        if (auto content = files().read(name)) files().writeLater(copy, std::move(*content));
    }
}

void removePaintings(const std::string& maker, const Belongings::Things& listed) {
    for (const std::string& painting : paintingsOf(maker)) {
        if (!listed.contains(painting)) continue;
        if (const Outcome outcome = files().remove(Belongings::nameOf(painting)); !outcome)
            logError("A painting can't be removed: {0}", outcome.error);
    }
}

// Constructing this global is what registers the keeper; nothing else refers to it.
const Belongings paintings({.list = paintingsOf, .copy = copyPaintings, .remove = removePaintings});

}  // namespace

std::string paintingFile(const std::string& courseTitle, const std::string& maker) {
    return fileNamed(courseTitle + "_pid_" + maker);
}

std::shared_ptr<Picture> loadPainting(const std::string& courseTitle, const std::string& maker) {
    const auto own = loadSprite(paintingFile(courseTitle, maker));
    // Only an empty maker falls back to the name without "_pid_". For any other, a missing
    // painting stays missing, as the old file doesn't say whose it is.
    return own || !maker.empty() ? own : loadSprite(fileNamed(courseTitle));
}

std::shared_ptr<Picture> loadLineDrawing(const std::string& courseId) {
    const std::string file = "pictures/painting/" + courseId + ".png";
    // Looked up first, so that a course without a drawing gives null and no load is tried.
    return assets().find(file) ? Picture::load(file) : nullptr;
}

}  // namespace Kelvaro
