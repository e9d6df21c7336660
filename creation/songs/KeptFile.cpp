/*
 * Works out where a toy keeps its unsaved state for each account, and has that file follow the
 * account. The constructor hands Belongings four handlers that list, copy, remove and rename the
 * file of a given maker. All of them get its place from the same hashing as `path()`, so what is
 * moved is what the toy reads later.
 */
#include "creation/songs/KeptFile.h"

#include <filesystem>

#include "engine/core/Secure.h"
#include "engine/files/Files.h"
#include "engine/files/Saves.h"
#include "playerdata/UserManagerScript.h"
#include "shared/Belongings.h"

namespace Kelvaro {

using namespace engine;

namespace {

/// Unless there is one already.
bool copyFile(const std::string& from, const std::string& to) {
    // A file that is already at `to` wins: nothing is read then, and the result is false, as it is
    // when `from` can't be read.
    const auto kept = saves().exists(to) ? std::nullopt : files().read(from);
    return kept && files().write(to, *kept);
}

/// One at most.
Belongings::Things thingAt(const std::string& path) {
    const std::filesystem::path file(path);
    for (const std::string& state : files().listStates(file.parent_path(), file.filename()))
        if (Belongings::nameOf(state) == file.filename()) return {file.parent_path() / state};
    return {};
}

bool isListed(const std::string& path, const Belongings::Things& listed) {
    const Belongings::Things thing = thingAt(path);
    return !thing.empty() && listed.contains(*thing.begin());
}

}  // namespace

// The handlers hold `this`, so the object must neither move nor go while they can be called.
KeptFile::KeptFile(std::string name, std::string ending)
    : name_(std::move(name)), ending_(std::move(ending)) {
    Belongings({.list = [this](auto& maker) { return thingAt(pathOf(maker)); },
                .copy =
                    [this](auto& maker, auto& successor, auto& listed) {
                        if (isListed(pathOf(maker), listed)) copyFile(pathOf(maker), pathOf(successor));
                    },
                .remove =
                    [this](auto& maker, auto& listed) {
                        if (isListed(pathOf(maker), listed)) saves().remove(pathOf(maker));
                    },
                .rename =
                    [this](auto& formerName, auto& maker) {
                        // Not `pathOf`, which for an empty name would give the file used without
                        // an account.
                        const std::string former = ownPath(formerName);
                        // The former file goes only once its copy is written; if the new name has
                        // a file already, both stay.
                        if (copyFile(former, pathOf(maker))) saves().remove(former);
                    }});
}

std::string KeptFile::path() const {
    return pathOf(UserManagerScript::instance ? userManager().whoPlays().maker() : "");
}

std::string KeptFile::pathOf(const std::string& maker) const {
    return maker.empty() ? name_ + ending_ : ownPath(maker);
}

std::string KeptFile::ownPath(const std::string& key) const {
    constexpr std::size_t length = 24;  // ids may hold what no file's name can
    // The same key gives the same name each time, and the id itself can't be read from the folder.
    return name_ + "/" + sha256(key).substr(0, length) + ending_;
}

}  // namespace Kelvaro
