/*
 * Builds the file names of paintings from course title and player's id, loads pictures by them,
 * and gives Belongings the means to copy or remove what a player has painted. The names pass
 * through fileNamed, on whose shape the search by ending in paintingsOf and the copying rely.
 */
#include "wordgames/painting/PaintingFile.h"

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
    // A title "a/b" becomes "S_a_b.png", so a separator in it can't point into another folder.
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
        logError("A painting can't be read: {0}", error.what());
        return nullptr;
    }
}

std::vector<std::string> paintingsOf(const std::string& playerId) {
    // Cutting the "S_" off leaves the ending: id 7 gives "_pid_7.png". Going through fileNamed
    // replaces the same characters in the id as when the file was named.
    return files().list("", fileNamed("_pid_" + playerId).substr(2));
}

const Belongings paintings({.copy =
                                [](const std::string& playerId, const std::string& successor) {
                                    const std::string ending = fileNamed("_pid_" + playerId).substr(2);
                                    // "S_Sea_pid_7.png" loses the 10 characters of its ending and,
                                    // for successor 9, becomes "S_Sea_pid_9.png". A file that
                                    // can't be read is left out.
                                    for (const std::string& name : paintingsOf(playerId))
                                        if (auto content = files().read(name))
                                            files().writeLater(name.substr(0, name.size() - ending.size()) +
                                                                   fileNamed("_pid_" + successor).substr(2),
                                                               std::move(*content));
                                },
                            .remove =
                                [](const std::string& playerId) {
                                    for (const std::string& name : paintingsOf(playerId))
                                        if (const Outcome outcome = files().remove(name); !outcome)
                                            logError("A painting can't be removed: {0}", outcome.error);
                                }});

}  // namespace

std::string paintingFile(const std::string& courseTitle, const std::string& playerId) {
    return fileNamed(courseTitle + "_pid_" + playerId);
}

std::shared_ptr<Picture> loadPainting(const std::string& courseTitle, const std::string& playerId) {
    const auto own = loadSprite(paintingFile(courseTitle, playerId));
    // A damaged own painting yields null like a missing one, so the name without an id, such as
    // "S_Sea.png", is tried then as well.
    return own ? own : loadSprite(fileNamed(courseTitle));
}

std::shared_ptr<Picture> loadLineDrawing(const std::string& courseId) {
    const std::string file = "pictures/painting/" + courseId + ".png";
    return assets().find(file) ? Picture::load(file) : nullptr;
}

}  // namespace Kelvaro
