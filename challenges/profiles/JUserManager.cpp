/*
 * Keeps the profiles in memory, writes the whole list to one file after a change, and ties each
 * profile to a folder that is found by its name. Because of that tie a name must be unique and may
 * change only together with its folder, which `rename` sees to. The mark in a profile's id links
 * it to a player of the app, whatever the profile is called. The selected profile may be one that
 * isn't in the list yet; it joins the list with its first result or file.
 */
#include "challenges/profiles/JUserManager.h"

#include <set>

#include "app/outside/KelvaroAnalytics.h"
#include "app/road/SceneManager.h"
#include "challenges/records/ProfileFile.h"
#include "engine/core/Log.h"
#include "engine/core/Secure.h"
#include "engine/files/Saves.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"
#include "playerdata/UserManagerScript.h"
#include "shared/BackgroundMusic.h"
#include "shared/PersonName.h"

namespace Kelvaro {

using namespace engine;

REGISTER(JUserManager);

namespace {
constexpr const char* profileFile = "savedUsers.gd";

// A profile's id begins with one of these, but for those in older files, whose name tells whose they are.
const std::string playersMark = "player ";  // the player's own follows
const std::string guestsMark = "guest ";    // made by an adult, for somebody who is no player here

// A profile with neither mark belongs to nobody yet, and `selectPlayer` may hand it to a player of
// the same name.
bool hasOwner(const JUser& user) {
    return user.userID.starts_with(playersMark) || user.userID.starts_with(guestsMark);
}

/// Also where no screen has needed the profiles yet; none on a device without any.
Ref<JUserManager> findProfiles() {
    // Making the template is what sets `Instance` and loads the file, through `onCreate`.
    if (!JUserManager::Instance && saves().exists(profileFile))
        Template::load("templates/challenges/JUserManager.json")->make();
    return JUserManager::Instance;
}

// The profiles are looked up at each call, not when this object is made. Where there are none, the
// list is empty and the other two do nothing.
const Belongings pictureProfiles({.list =
                                      [](auto& maker) {
                                          const auto profiles = findProfiles();
                                          return profiles ? profiles->thingsOf(maker) : Belongings::Things();
                                      },
                                  .copy =
                                      [](auto& maker, auto& successor, auto& listed) {
                                          if (const auto profiles = findProfiles())
                                              profiles->copyPlayer(maker, successor, listed);
                                      },
                                  .remove =
                                      [](auto& maker, auto& listed) {
                                          if (const auto profiles = findProfiles())
                                              profiles->deletePlayer(maker, listed);
                                      }});

/// Whoever plays the app by that name.
std::optional<std::string> playerNamed(const std::string& name) {
    // Members of the groups are searched first, then whoever plays now, who need not be in a
    // group.
    if (!UserManagerScript::instance) return std::nullopt;
    for (const auto& [groupId, group] : userManager().groups.playerGroups)
        for (const auto& [playerId, member] : group.members)
            if (isSameName(member.name, name)) return playerId;
    const bool isPlaying = isSameName(userManager().pdata().studentsName, name);
    return isPlaying ? std::optional(userManager().whoPlays().maker()) : std::nullopt;
}

/// What whoever the profile belongs to is called now. None where nobody here knows, as of another family.
std::string presentNameOf(const JUser& user) {
    // Guests and profiles without a mark have no present name either. Callers take an empty name
    // as a reason to leave the profile's own as it is.
    if (!UserManagerScript::instance || !user.userID.starts_with(playersMark)) return {};
    const std::string playerId = user.userID.substr(playersMark.size());
    const PlayerGroupMember* member = userManager().groups.GetMemberInAnyPlayerGroups(playerId);
    if (member) return member->name;
    return userManager().whoPlays().maker() == playerId ? userManager().pdata().studentsName : "";
}

/// To a player of that name who is here now: so do those of another account, and who has another name now.
bool givesWay(const JUser& bearer, const std::string& name) {
    // A player whom nobody here knows has an empty present name, which differs from the wanted
    // one, and so gives way. Guests keep their names.
    return bearer.userID.starts_with(playersMark) && !isSameName(presentNameOf(bearer), name);
}

// What a profile holds, whoever's it is: the face, and each result by itself, so that one who comes later
// takes along only what is new.

std::string faceIn(const JUser& user) {
    return fmt::format("face\t{} {} {}", user.userProfileNr, user.skinSelection,
                       fmt::join(user.hairColor, " "));
}

/// Empty for a picture that wasn't played so.
std::string resultIn(const JUser& user, int kind, int levelNr) {
    const JUser::Stars stars = user.starsOf(kind, levelNr);
    const JUserVariable figures = user.statisticsOf(kind, levelNr);
    // Both must be at their defaults: a result with no stars but with some time or faults still
    // counts.
    if (stars == JUser::Stars() && figures == JUserVariable()) return {};
    return fmt::format("result {} {}\t{} {} {} {}", kind, levelNr, fmt::join(stars, " "), figures.timeInLevel,
                       figures.faultsInLevel, figures.reReadsInLevel);
}

void eachResult(const auto& visit) {
    for (int kind = 0; kind < LevelKind::count; ++kind)
        for (int levelNr = 0; levelNr < JUser::levelCount; ++levelNr) visit(kind, levelNr);
}

// Results are matched by their whole text. One that was played again with other figures since a
// list was made no longer matches its entry there.
void forgetResults(JUser& user, const auto& isGone) {
    eachResult([&](int kind, int levelNr) {
        if (isGone(resultIn(user, kind, levelNr))) user.forgetResult(kind, levelNr);
    });
}

}  // namespace

void JUserManager::onCreate() {
    // Each screen brings its own copy of this component; a later one removes itself before it
    // could load the file again and replace the profiles in use.
    if (Instance) return world().destroy(object());
    Instance = this;
    world().keep(object());
    loadUsers();
}

void JUserManager::setMusic(bool isOn) {
    // The choice is stored first, so it holds even where the scene has no background music to
    // switch.
    music_ = isOn;
    BackgroundMusic* background = BackgroundMusic::find();
    if (!background || !background->audioSource) return;
    background->setMusic(isOn);
    if (isOn) background->audioSource->play();
}

// The file

void JUserManager::loadUsers() {
    std::vector<JUser> users;
    const bool isRead = saves().loadText(profileFile, [&](const std::string& bytes) -> Reading {
        try {
            // Read into a local list, so that a damaged file leaves the profiles in memory as they
            // are.
            users = readProfiles(bytes);
            return {};
        } catch (const Nrbf::Error& error) {
            return {.error = error.what()};
        }
    });
    if (!isRead) return;
    savedUsers.clear();
    std::set<std::string> names;
    for (JUser& user : users) {
        // Older files may hold a name twice, and the two would share one folder.
        const std::string name = user.userName;
        // The number is always put after the original name: of three profiles called "Ida", the
        // second becomes "Ida 2", and the third finds that taken as well and becomes "Ida 3".
        for (int number = 2; !names.insert(user.userName).second; ++number)
            user.userName = fmt::format("{} {}", name, number);
        savedUsers.push_back(std::make_shared<JUser>(std::move(user)));
    }
    // The list now holds new objects, so the selection has to be found again by name, or results
    // would go to a profile that is no longer in the list.
    if (selectedUser) selectUserNamed(selectedUser->userName);
    onUsersChanged();
}

void JUserManager::updateUserData() {
    std::vector<JUser> users;
    for (const auto& user : savedUsers) users.push_back(*user);
    // The function owns copies of the profiles, so it writes them as they are at this moment,
    // whenever it is run.
    saves().saveText(profileFile, [users = std::move(users)] { return writeProfiles(users); });
}

void JUserManager::saveNewUser(std::shared_ptr<JUser> newUser) {
    savedUsers.push_back(std::move(newUser));
    updateUserData();
    // The new profile is the last one. It is selected before the event, so listeners already find
    // it chosen.
    selectUser(int(savedUsers.size()) - 1);
    onUsersChanged();
}

// Profiles

/// Older files may hold a name in two spellings, each with a folder of its own.
int JUserManager::indexOf(const std::string& userName) const {
    auto found = std::ranges::find(savedUsers, userName, [](auto& user) { return user->userName; });
    if (found == savedUsers.end())
        found = std::ranges::find_if(savedUsers,
                                     [&](auto& user) { return isSameName(user->userName, userName); });
    return found == savedUsers.end() ? -1 : int(found - savedUsers.begin());
}

bool JUserManager::isFreeName(const std::string& userName, const JUser* bearer) const {
    // The bearer may keep its name, whatever its folder holds.
    if (bearer && bearer->userName == userName) return true;
    const auto folder = ProfileFolder::of(userName);
    const int index = indexOf(userName);
    // If the bearer itself is found, as when only the spelling changes, the check goes on to the
    // folder.
    if (!folder || (index >= 0 && savedUsers[index].get() != bearer)) return false;
    // A folder with files blocks the name even without a profile, or a new child would get
    // somebody else's recordings.
    const Belongings::Things things = folder->things();
    if (things.empty()) return true;
    // Where the app ended while the name changed, the bearer's files are in both folders.
    const auto own = bearer ? ProfileFolder::of(bearer->userName) : std::nullopt;
    return own && std::ranges::includes(own->things(), things);
}

void JUserManager::createNewUserWithUserName(const std::string& userName, int userProfileNr, Color hairColor,
                                             int skinSelection) {
    if (!isFreeName(userName)) return;
    JUser user{.userName = userName,
               .userProfileNr = userProfileNr,
               .skinSelection = skinSelection,
               .hairColor = {hairColor.r, hairColor.g, hairColor.b, hairColor.a}};
    user.initUserArrays();
    const auto player = playerNamed(userName);
    // A player gets one profile at most. If the player of that name has one already, the new
    // profile becomes a guest's.
    user.userID = player && indexOfPlayer(*player) < 0 ? playersMark + *player : guestsMark + user.userID;
    saveNewUser(std::make_shared<JUser>(std::move(user)));
    // This works on the selected profile, so it has to come after `saveNewUser`, which selects the
    // new one.
    checkIfAllFoldersForUserExists();
    SceneManagement::SceneManager::LoadScene("LevelSelection");
    KelvaroAnalytics::KFirebase::logEvent("CreatedNewUser");
}

void JUserManager::selectUser(int newSelectedUserNr) {
    const auto& chosen = savedUsers.at(newSelectedUserNr);
    // Compared by name and not by object, so that telling stays on when `loadUsers` replaces the
    // objects.
    if (!selectedUser || selectedUser->userName != chosen->userName) narrative = false;
    selectedUser = chosen;
    selectedUserNr = newSelectedUserNr;
    selectedUser->updateAndFixUserArrays();
    selectedUser->updateAndFixUserID();
}

void JUserManager::selectUserNamed(const std::string& userName) {
    if (const int index = indexOf(userName); index >= 0) return selectUser(index);
    selectedUser = std::make_shared<JUser>(JUser{.userName = userName});
}

// Players of the app

int JUserManager::indexOfPlayer(const std::string& playerId) const {
    const auto found =
        std::ranges::find(savedUsers, playersMark + playerId, [](auto& user) { return user->userID; });
    return found == savedUsers.end() ? -1 : int(found - savedUsers.begin());
}

// Gives the name itself if it is free, else the lowest free number from 2 on. The bearer's own
// name counts as free: "Ida 3" stays so unless "Ida" or "Ida 2" can be had.
std::string JUserManager::freeNameLike(const std::string& name, const JUser* bearer) const {
    std::string stem = ProfileFolder::of(name) ? name : "Player";
    if (isFreeName(stem, bearer)) return stem;
    // After "Ida 2" comes "Ida 3", if there is an "Ida".
    const std::size_t blank = stem.find_last_not_of("0123456789");
    // Without an "Ida", the number is taken as part of the name, and "Ida 2" is followed by "Ida 2
    // 2".
    if (blank != stem.npos && stem[blank] == ' ' && indexOf(stem.substr(0, blank)) >= 0) stem.resize(blank);
    for (int number = 2;; ++number)
        if (const std::string free = fmt::format("{} {}", stem, number); isFreeName(free, bearer))
            return free;
}

void JUserManager::selectPlayer(const std::string& playerId, const std::string& name) {
    const std::string shownName = name.empty() ? "Player" : name;
    if (!selectedUser || selectedUser->userID != playersMark + playerId) narrative = false;
    int index = indexOfPlayer(playerId);
    // Once the name was all that told whose a profile was.
    if (index < 0 && (index = indexOf(shownName)) >= 0 && hasOwner(*savedUsers[index])) index = -1;
    if (index < 0) {
        // Once a child's recordings could be there before the profile.
        const auto folder = ProfileFolder::of(shownName);
        // If no profile has the name but its folder holds files, they are taken as this player's:
        // the name is kept without a number, and the profile is saved at once. Otherwise it stays
        // unsaved until there is something to keep.
        const bool hasTold = indexOf(shownName) < 0 && folder && !folder->things().empty();
        selectedUser = std::make_shared<JUser>(JUser{
            .userID = playersMark + playerId, .userName = hasTold ? shownName : freeNameLike(shownName)});
        if (hasTold) keepSelectedUser();
        return;
    }
    selectUser(index);
    const JUser before = *selectedUser;
    selectedUser->userID = playersMark + playerId;
    // Only a change of the id is written here, so opening the map again doesn't write the file
    // each time.
    if (!(*selectedUser == before)) updateUserData();
    callBy(*selectedUser, name);
}

std::string JUserManager::titleOf(const JUser& user) const {
    const std::string name = presentNameOf(user);
    // A name is shared if this profile had to take another form of it, or if there is a "2" beside
    // it. So both "Ida" and "Ida 2" are shown with their group.
    const bool isShared = !isSameName(user.userName, name) || indexOf(name + " 2") >= 0;
    // The empty name is tested first: past this line the id is sure to begin with the player's
    // mark, and the user manager to exist.
    if (name.empty() || !isShared || userManager().IsFamilyAccount()) return user.userName;
    const PlayerGroup* group =
        userManager().groups.TryGetMemberFirstPlayerGroup(user.userID.substr(playersMark.size()));
    return group ? fmt::format("{} ({})", user.userName, group->name) : user.userName;
}

void JUserManager::followNames() {
    for (const auto& user : savedUsers) callBy(*user, presentNameOf(*user));
}

/// With a number after it where somebody else is called so, too.
void JUserManager::callBy(JUser& user, const std::string& name) {
    if (name.empty()) return;
    const int index = indexOf(name);
    JUser* bearer = index < 0 ? nullptr : savedUsers[index].get();
    // The name is taken over only from another profile that gives way; otherwise this one gets a
    // number.
    if (bearer && (bearer == &user || !givesWay(*bearer, name))) bearer = nullptr;
    // Say "Ida" gives way to a player who has been "Ida 2" so far. It first becomes "Ida 3", as
    // both names are taken, then the player becomes "Ida", and at last it moves down to "Ida 2".
    if (bearer) rename(*bearer, freeNameLike(name));
    rename(user, freeNameLike(name, &user));
    if (bearer) rename(*bearer, freeNameLike(name, bearer));  // a lower number may be free now
}

void JUserManager::rename(JUser& user, const std::string& name) {
    if (user.userName == name) return;
    const auto former = ProfileFolder::of(user.userName);
    // The files must be in the new folder before the name changes, and the old folder goes only
    // after the list is saved. If the app ends in between, the files can be found under either
    // name. Where linking fails, the old name stays.
    if (former && !former->linkTo(*ProfileFolder::of(name))) return;
    user.userName = name;
    updateUserData();
    if (former) former->remove();
}

Belongings::Things JUserManager::thingsOf(const std::string& playerId) const {
    const int index = indexOfPlayer(playerId);
    if (index < 0) return {};
    const JUser& user = *savedUsers[index];
    const auto folder = ProfileFolder::of(user.userName);
    Belongings::Things things = folder ? folder->things() : Belongings::Things();
    things.insert(faceIn(user));
    eachResult([&](int kind, int levelNr) { things.insert(resultIn(user, kind, levelNr)); });
    // Pictures that weren't played have all left one empty text in the set, which is no belonging.
    things.erase("");
    return things;
}

void JUserManager::copyPlayer(const std::string& playerId, const std::string& successor,
                              const Belongings::Things& listed) {
    const int index = indexOfPlayer(playerId);
    // A successor who already has a profile keeps it unchanged; nothing is merged into it.
    if (index < 0 || indexOfPlayer(successor) >= 0) return;
    const auto isListed = [&](const std::string& thing) { return listed.contains(thing); };
    if (std::ranges::none_of(thingsOf(playerId), isListed)) return;
    // Copied before the renaming, so the copy still has the old name. If that is "Ida", the
    // original becomes "Ida 2" and the copy can be "Ida".
    JUser copy = *savedUsers[index];
    rename(*savedUsers[index], freeNameLike(copy.userName));  // the name goes on with the child
    // Fetched only now, because the renaming has moved the files to another folder.
    const auto folder = ProfileFolder::of(savedUsers[index]->userName);
    forgetResults(copy, std::not_fn(isListed));
    copy.userID = playersMark + successor;
    copy.userName = freeNameLike(copy.userName);
    if (folder) folder->copyTo(*ProfileFolder::of(copy.userName), listed);
    savedUsers.push_back(std::make_shared<JUser>(std::move(copy)));
    updateUserData();
    onUsersChanged();
}

void JUserManager::deletePlayer(const std::string& playerId, const Belongings::Things& listed) {
    const int index = indexOfPlayer(playerId);
    if (index < 0) return;
    const std::shared_ptr<JUser> user = savedUsers[index];
    const Belongings::Things things = thingsOf(playerId);
    // The whole profile goes only if everything in it is listed. With anything newer in it, just
    // the listed files and results go, and the profile stays with its face.
    if (std::ranges::includes(listed, things)) {
        removeUser(user);
    } else {
        if (const auto folder = ProfileFolder::of(user->userName)) folder->removeFiles(listed);
        forgetResults(*user, [&](const std::string& result) { return listed.contains(result); });
        updateUserData();
    }
    onUsersChanged();
}

void JUserManager::deleteSelectedUser() {
    if (selectedUser) removeUser(selectedUser);
}

/// Whoever else is chosen stays so.
void JUserManager::removeUser(std::shared_ptr<JUser> user) {
    // The parameter is a copy of the pointer, so the profile lives on until the end, even when the
    // list and the selection let go of it.
    std::erase(savedUsers, user);
    // Drops the write that an earlier removal has asked for, so that several in a row end in a
    // single one.
    cancelCalls();
    callLater(&JUserManager::updateUserData, 0);  // once for a whole class
    saves().forgetEarlier();
    if (const auto folder = ProfileFolder::of(user->userName)) folder->remove();
    if (selectedUser == user) selectedUser = nullptr;  // or the next result would bring it back
    // The selection's place moves up when an earlier profile goes: with the second of five
    // removed, number 4 becomes 3. It is 0 if none is selected or the selected one isn't saved.
    const auto chosen = std::ranges::find(savedUsers, selectedUser);
    selectedUserNr = chosen == savedUsers.end() ? 0 : int(chosen - savedUsers.begin());
}

void JUserManager::noteResult(int kind, int levelNr, const JUser::Stars& stars,
                              const JUserVariable& statistics) {
    if (!selectedUser) return;
    selectedUser->noteResult(kind, levelNr, stars, statistics);
    // Has to come before the write, which takes in only what is in the list.
    keepSelectedUser();
    updateUserData();
}

void JUserManager::keepSelectedUser() {
    // Looks for the object itself, not for its name. Calling this again for a saved profile does
    // nothing.
    if (selectedUser && std::ranges::count(savedUsers, selectedUser) == 0) saveNewUser(selectedUser);
}

std::optional<ProfileFolder> JUserManager::folder() const {
    return selectedUser ? ProfileFolder::of(selectedUser->userName) : std::nullopt;
}

std::optional<ProfileFolder> JUserManager::folderToKeep() {
    const auto own = folder();
    // A profile whose name makes no folder isn't saved for this, as no file can be written for it.
    if (own) keepSelectedUser();
    return own;
}

void JUserManager::checkIfAllFoldersForUserExists() const {
    if (const auto own = folder()) own->make();
}

std::shared_ptr<Picture> JUserManager::faceOf(const JUser& user) const {
    const std::array arrayOfSkinSpritesArrays{&userProfileSkinSpritesOne, &userProfileSkinSpritesTwo,
                                              &userProfileSkinSpritesThree};
    // As an unsigned number a negative one becomes huge, so this one comparison rules out both
    // ends: -1 gives no face, just as 3 does.
    if (std::size_t(user.skinSelection) >= arrayOfSkinSpritesArrays.size()) return nullptr;
    const Sprites& faces = *arrayOfSkinSpritesArrays[user.skinSelection];
    return std::size_t(user.userProfileNr) < faces.size() ? faces[user.userProfileNr] : nullptr;
}

}  // namespace Kelvaro
