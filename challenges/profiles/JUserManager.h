#pragma once

#include <memory>
#include <vector>

#include "challenges/profiles/ProfileFolder.h"
#include "challenges/records/JUser.h"
#include "engine/core/Event.h"
#include "engine/graphics/Picture.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

/// The device's profiles for the picture challenges, and the flags that their screens share. Each of
/// those screens holds templates/challenges/JUserManager.json; the first one stays as long as the app runs.
class JUserManager : public engine::Component {
public:
    using Sprites = std::vector<std::shared_ptr<engine::Picture>>;
    static constexpr int ORDER_EXECUTION = -200;

    static inline engine::Ref<JUserManager> Instance;

    std::vector<std::shared_ptr<JUser>> savedUsers;
    std::shared_ptr<JUser> selectedUser;  // none, or one that isn't saved, as the map hands it over
    int selectedUserNr = 0;
    engine::Event<> onUsersChanged;

    // By face.
    Sprites userProfileSkinSpritesOne, userProfileSkinSpritesTwo, userProfileSkinSpritesThree;
    Sprites userProfileHairSprites;

    bool listenToInstructions = true, readInstructions = true;
    bool narrative = false;  // the child tells of each challenge afterwards
    bool wordBook = false;   // the next picture is only browsed
    int levelTypeActive = LevelKind::instructions;

    /// The scene's `BackgroundMusic` follows it.
    bool music() const { return music_; }
    void setMusic(bool isOn);

    void loadUsers();
    void updateUserData();
    /// It makes one folder, and no profile but the bearer's has it yet.
    bool isFreeName(const std::string& userName, const JUser* bearer = nullptr) const;
    /// Stores and selects it, and opens the choice of levels.
    void createNewUserWithUserName(const std::string& userName, int userProfileNr, engine::Color hairColor,
                                   int skinSelection);
    void selectUser(int newSelectedUserNr);
    /// The saved one of that name, else a fresh one that is saved with its first result.
    void selectUserNamed(const std::string& userName);
    /// The profile of somebody who plays the app (`WhoPlays::maker`), whatever they are called by now.
    void selectPlayer(const std::string& playerId, const std::string& name);
    /// For an adult who looks for a child: "Mia Berg 2 (1b)" where a school has several of one name.
    std::string titleOf(const JUser& user) const;
    /// Players may have other names by now. For whoever shows the profiles.
    void followNames();
    // A player's results, recordings and pictures; see `Belongings`.
    Belongings::Things thingsOf(const std::string& playerId) const;
    void copyPlayer(const std::string& playerId, const std::string& successor,
                    const Belongings::Things& listed);
    void deletePlayer(const std::string& playerId, const Belongings::Things& listed);
    void deleteSelectedUser();
    void noteResult(int kind, int levelNr, const JUser::Stars& stars, const JUserVariable& statistics);

    /// Of the selected profile; none without one, or where its name makes no folder.
    std::optional<ProfileFolder> folder() const;
    /// The same for who is about to write there: a file without a profile would be nobody's.
    std::optional<ProfileFolder> folderToKeep();
    void checkIfAllFoldersForUserExists() const;

    /// None outside the table.
    std::shared_ptr<engine::Picture> faceOf(const JUser& user) const;

    void onCreate() override;

    FIELDS(userProfileSkinSpritesOne, userProfileSkinSpritesTwo, userProfileSkinSpritesThree,
           userProfileHairSprites)

private:
    int indexOf(const std::string& userName) const;
    int indexOfPlayer(const std::string& playerId) const;
    std::string freeNameLike(const std::string& name, const JUser* bearer = nullptr) const;
    void callBy(JUser& user, const std::string& name);
    void rename(JUser& user, const std::string& name);
    void saveNewUser(std::shared_ptr<JUser> newUser);
    void keepSelectedUser();
    void removeUser(std::shared_ptr<JUser> user);

    bool music_ = true;
};

}  // namespace Kelvaro
