/*
 * Turns a user name into a folder path and does the file work below it. A ProfileFolder holds only
 * its root path, so the listings are read from disk at the time of the call. of() checks the name,
 * and things() supplies the entries that linkTo, copyTo and removeFiles walk.
 */
#include "challenges/profiles/ProfileFolder.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"

namespace Kelvaro {

using namespace engine;

namespace {

// Slashes at both ends let root, folder and file name be joined by plain appending.
constexpr const char *recordingsFolder = "/Recordings/", *screenshotsFolder = "/Screenshots/";
constexpr std::array folders{std::pair(recordingsFolder, ".wav"), std::pair(screenshotsFolder, ".png")};

void reportFailure(const Outcome& outcome) {
    if (!outcome)
        logError("ProfileFolder - A profile's folder can't be changed");  // the reason holds the name
}

}  // namespace

std::optional<ProfileFolder> ProfileFolder::of(const std::string& userName) {
    constexpr std::size_t longestName = 255;
    // The length is given because the third character is a NUL, at which a plain literal would
    // end.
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
    // at() throws for a kind outside 0 to 2. Scene 4 with kind 1 gives "4 questions.png".
    constexpr std::array endings{"", " questions", " words"};
    return fmt::format("{}{}{}{}.png", root_, screenshotsFolder, sceneNr, endings.at(levelKind));
}

void ProfileFolder::make() const {
    for (const char* folder : {screenshotsFolder, recordingsFolder})
        reportFailure(files().makeFolder(root_ + folder));
}

bool ProfileFolder::linkTo(const ProfileFolder& other) const {
    files().finishWrites();
    // A hard link can't be made over an existing file, so the target is emptied first. It must
    // therefore be another folder than this one.
    other.remove();
    other.make();
    std::error_code error;
    for (const std::string& thing : things()) {
        const std::string file = Belongings::nameOf(thing);
        std::filesystem::create_hard_link(root_ + file, other.root_ + file, error);
        // Links made before the failure stay in the other folder.
        if (error) return false;
    }
    return true;
}

Belongings::Things ProfileFolder::things() const {
    Belongings::Things all;
    for (const auto& [folder, ending] : folders)
        for (const std::string& file : files().listStates(root_ + folder, ending)) all.insert(folder + file);
    return all;
}

void ProfileFolder::copyTo(const ProfileFolder& other, const Belongings::Things& listed) const {
    // A file goes only if its whole entry, as listStates gives it now, is in the list. One that
    // can't be read is passed over.
    for (const std::string& file : things())
        if (auto content =
                listed.contains(file) ? files().read(root_ + Belongings::nameOf(file)) : std::nullopt)
            files().writeLater(other.root_ + Belongings::nameOf(file), std::move(*content));
}

void ProfileFolder::removeFiles(const Belongings::Things& listed) const {
    for (const std::string& file : things())
        if (listed.contains(file)) reportFailure(files().remove(root_ + Belongings::nameOf(file)));
}

void ProfileFolder::remove() const {
    for (const auto& [folder, ending] : folders)
        for (const std::string& file : files().list(root_ + folder, ending))
            reportFailure(files().remove(root_ + folder + file));
    // The inner folders go before the root, which isn't empty while they stand.
    for (const char* folder : {screenshotsFolder, recordingsFolder, ""})
        static_cast<void>(files().remove(root_ + folder));  // no folder goes that holds anything
}

}  // namespace Kelvaro
