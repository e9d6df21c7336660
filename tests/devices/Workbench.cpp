/*
 * Stores a number as a painting, a recording, a tune or a picture result of whoever is playing,
 * and reads it back. Writing and reading both go through fileAt() and profiles(), which ask anew
 * who is playing, so made() finds what make() stored for the same player. Pictures have no file
 * here; their number travels as a count of faults.
 */
#include "tests/devices/Workbench.h"

#include <fmt/format.h>

#include "challenges/profiles/JUserManager.h"
#include "creation/songs/KeptFile.h"
#include "engine/files/Files.h"
#include "engine/scene/Template.h"
#include "playerdata/UserManagerScript.h"
#include "shared/PaintingFile.h"

using namespace engine;
using namespace Kelvaro;

namespace {

// Places count from 1 to this.
constexpr int places = 3;
const KeptFile tune("Workbench", ".txt");

/// As the map of the picture challenges hands the player over.
JUserManager& profiles() {
    // The manager is loaded once, but the player is handed over on each call, since another may
    // have been picked in between.
    if (!JUserManager::Instance) Template::load("templates/challenges/JUserManager.json")->make();
    const UserManagerScript& user = userManager();
    JUserManager::Instance->selectPlayer(user.whoPlays().maker(), user.pdata().studentsName);
    return *JUserManager::Instance;
}

// Gives "" where there is nothing to read or write: for tunes beyond the first, and for recordings
// while the profile has no folder.
std::string fileAt(const std::string& kind, int place) {
    if (kind == "tune") return place == 1 ? tune.path() : "";
    if (kind == "painting")
        return paintingFile(fmt::format("Course {}", place), userManager().whoPlays().maker());
    const auto folder = profiles().folder();
    return folder ? folder->recording(1, place) : "";
}

}  // namespace

void Workbench::make(const std::string& at, int number) {
    // "painting 2" splits into "painting" and 2.
    const std::string kind = at.substr(0, at.find(' '));
    const int place = std::stoi(at.substr(kind.size() + 1));
    // The number has to be above 0, because made() takes 0 faults for an empty place.
    if (kind == "picture")
        return profiles().noteResult(LevelKind::instructions, place, {1, 0, 0}, {1, number, 0});
    // Has to come before fileAt(), which gives "" without a folder, and then nothing would be
    // written.
    if (kind == "recording") profiles().folderToKeep();
    if (const std::string file = fileAt(kind, place); !file.empty())
        if (const Outcome outcome = files().write(file, std::to_string(number)); !outcome)
            throw std::runtime_error(outcome.error);
}

// Empty places are left out, so the answer looks like {"painting 2": 17}.
Json Workbench::made() {
    Json all = Json::object();
    for (int place = 1; place <= places; ++place) {
        for (const std::string kind : {"painting", "recording", "tune"}) {
            const std::string file = fileAt(kind, place);
            if (const auto content = file.empty() ? std::nullopt : files().read(file))
                all[fmt::format("{} {}", kind, place)] = std::stoi(*content);
        }
        const JUser& profile = *profiles().selectedUser;
        if (const int number = profile.statisticsOf(LevelKind::instructions, place).faultsInLevel; number > 0)
            all[fmt::format("picture {}", place)] = number;
    }
    return all;
}

bool Workbench::hasThingsOf(const std::string& maker) {
    // Writes still under way are finished before the list is taken.
    files().finishWrites();
    return !Belongings::list(maker).empty();
}
