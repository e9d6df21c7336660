#include "challenges/profiles/ProfileFolder.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"

namespace Kelvaro {

using namespace engine;

namespace {

constexpr const char *recordingsFolder = "/Recordings/", *screenshotsFolder = "/Screenshots/";

void reportFailure(const Outcome& outcome) {
    if (!outcome)
        logError("ProfileFolder - A profile's folder can't be changed");  // the reason holds the name
}

}  // namespace

std::optional<ProfileFolder> ProfileFolder::of(const std::string& userName) {
    constexpr std::size_t longestName = 255;
    constexpr std::string_view forbidden("/\\\0", 3);
    if (userName.empty() || userName == "." || userName == ".." || userName.size() > longestName ||
        userName.find_first_of(forbidden) != userName.npos)
        return std::nullopt;
    return ProfileFolder(files().folder().parent_path() / "Wendrel" / userName);
}

std::string ProfileFolder::recording(int sceneNr, int challengeNr) const {
    return fmt::format("{}{}S{} C{}.wav", root_, recordingsFolder, sceneNr, challengeNr);
}

std::string ProfileFolder::screenshot(int sceneNr, int levelKind) const {
    constexpr std::array endings{"", " questions", " words"};
    return fmt::format("{}{}{}{}.png", root_, screenshotsFolder, sceneNr, endings.at(levelKind));
}

void ProfileFolder::make() const {
    for (const char* folder : {screenshotsFolder, recordingsFolder})
        reportFailure(files().makeFolder(root_ + folder));
}

bool ProfileFolder::renameTo(const ProfileFolder& other) const {
    files().finishWrites();
    std::error_code error;
    if (std::filesystem::exists(root_, error)) std::filesystem::rename(root_, other.root_, error);
    return !error;
}

void ProfileFolder::copyTo(const ProfileFolder& other) const {
    for (const auto& [folder, ending] : {std::pair{recordingsFolder, ".wav"}, {screenshotsFolder, ".png"}})
        for (const std::string& name : files().list(root_ + folder, ending))
            if (auto content = files().read(root_ + folder + name))
                files().writeLater(other.root_ + folder + name, std::move(*content));
}

void ProfileFolder::removeFiles() const {
    for (const auto& [folder, ending] : {std::pair{recordingsFolder, ".wav"}, {screenshotsFolder, ".png"}})
        for (const std::string& name : files().list(root_ + folder, ending))
            reportFailure(files().remove(root_ + folder + name));
}

}  // namespace Kelvaro
