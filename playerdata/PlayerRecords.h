#pragma once

#include <functional>

#include "engine/core/Event.h"
#include "engine/files/Saves.h"
#include "playerdata/SaveCallOrigin.h"
#include "playerdata/device/DeviceAccounts.h"
#include "playerdata/device/TakenPlay.h"
#include "playerdata/records/PlayerData.h"
#include "shared/Belongings.h"

namespace Kelvaro {

/// The records that are in use, and their files. It knows nothing of the cloud.
///
/// It holds the account with its main player, who share a file, and for a family or a school the
/// current player, who has one to themselves. A record is only ever written to the file that it was
/// loaded from; when another account or player becomes the current one, the records follow.
class PlayerRecords : public DeviceAccounts {
public:
    using UserChange = std::function<void(UData&)>;
    using PlayerChange = std::function<void(PData&)>;
    /// The members that a change touches. They are for whoever reads the call.
    using Keys = std::vector<std::string>;

    /// What is left for a later frame is dropped when `owner` is gone.
    explicit PlayerRecords(const engine::Object& owner) : owner_(owner.handle()) {}

    UData& udata() { return _udata; }
    const UData& udata() const { return _udata; }
    /// The player in use: the current one if there is one, else the main player.
    PData& pdata() { return inUse(); }
    const PData& pdata() const { return inUse(); }

    /// As the sign-up form stands. It goes to the account that is made with it, and to no other.
    bool marketingPermissionToggleValue = false;

    /// The account or the player may be another one, or have changed.
    engine::Event<> onUserRefreshed;
    /// The player in use has saved something that screens should show.
    engine::Event<> onProgressChanged;
    /// In a later frame: language, locks and whoever else listens to `onUserRefreshed`.
    void RefreshUser();

    // Saving. The change is made at once; the writing follows within a few frames, off the main thread,
    // and once for saves that come together. With `refresh` the screens show the change.

    void SaveUserData(const UserChange& changes, const Keys& keys, bool refresh);
    void SavePlayerData(const PlayerChange& changes, const Keys& keys, bool refresh);
    void SavePlayerProgress(const PlayerChange& changes, const Keys& keys, bool refresh);
    void SaveCharactersCustomization(const PlayerChange& changes, const Keys& keys, bool refresh);
    void SaveUserData(bool refresh) { SaveUserData(nullptr, {}, refresh); }
    void SavePlayerData(bool refresh) { SavePlayerData(nullptr, {}, refresh); }
    void SavePlayerProgress(bool refresh) { SavePlayerProgress(nullptr, {}, refresh); }
    void SaveCharactersCustomization(bool refresh) { SaveCharactersCustomization(nullptr, {}, refresh); }
    void SaveAllPlayerData(bool refresh) { savePlayer(refresh, SaveCallOrigin::PlayerData); }
    void SavePerformData(bool refresh) { savePlayer(refresh, SaveCallOrigin::PerformData); }
    /// What every music button does.
    void SaveMuteBackgroundSound(bool isMuted);
    /// The account, its main player and the current player.
    void SaveAllData(bool refresh);
    /// Whether the last save of the player in use has reached the cloud.
    bool verifySavedProgress() const;

    // Starting anew, and going on with what another record holds.

    /// A new account record and main player. The file changes with the next save.
    void resetUserProfile();
    /// The player in use starts anew, on every device, and stays who they are. What they had taken along when
    /// their family was founded goes, too.
    void resetPlayerInUse();
    /// Adds to the account's main player what is free for a new family with this address, and leaves it where
    /// it is too. Where the service has lost the family before with that address, its players bring what it
    /// had taken along.
    void takeAlongPlayWithoutAccount(const std::string& email, bool isFamilyBeforeLost);
    /// Nobody is signed in, and somebody has won something.
    bool hasPlayWithoutAccount() const;
    /// And some of that is free for a new family with this address. An empty one is nobody's.
    bool hasPlayFor(const std::string& email);
    /// The addresses of the families that have the rest. One is empty where an earlier version hasn't kept
    /// it.
    std::vector<std::string> familiesWithPlay(const std::string& email) const;
    /// The current account has been deleted elsewhere, so what it has taken along may go with a new family.
    void releaseTakenPlay();
    /// Whether play without an account went to that player, and is lost with them.
    bool hasTakenPlay(const std::string& playerId) const;
    /// The same for the current account with all its players.
    bool hasTakenPlay() const;
    /// What the player in use has won and made is there without an account, too, and a new family takes it
    /// along.
    void keepWithoutAccount();
    /// Another one of this kind and address that has played here, and that the service may have lost.
    std::optional<LocalUserFileData> earlierAccount(const std::string& email,
                                                    const std::string& accountType) const;
    /// All that it has here goes on in the current account, whose players are the same.
    void takeOver(const LocalUserFileData& earlier);
    void copyMainPlayerToCurrent();
    /// The account's main player has become this one, a family's first, who takes all along.
    void goOnAs(const std::string& playerId);
    /// The same for whoever is added to a family that had deleted its last player. They are playing then.
    void goOnAsNext(const std::string& playerId);

    // Deleting. Their paintings, pictures and recordings go too, and what they had taken along when their
    // family was founded. What was played here without an account since then stays.

    /// One of the current account's players.
    void forgetPlayer(const std::string& playerId);
    /// The current account's players, before it is left for good.
    void forgetAllPlayers();
    /// Only what that player had taken along.
    void forgetTakenBy(const std::string& taker);

    /// Takes a stored record as the account and its main player.
    void loadValuesForOldUser(PlayerData data);

    // Changing who is the current one.

    /// The records follow. Whoever hears of that finds all of it in place.
    void play(const WhoPlays& who);
    /// As the account was when it was last used here. An empty id: nobody is signed in.
    void SetCurrentRemoteUserId(const std::string& remoteUserId);
    void SetCurrentPlayerGroupId(const std::string& groupId);
    void SetLockedPlayer(bool isLocked);
    void SetCurrentPlayerId(const std::string& playerId);
    void ResetCurrentPlayerId() { SetCurrentPlayerId({}); }
    /// Deletes the files of all players, in the cloud or not; the current one starts anew.
    void UnloadUserPlayerFiles();

    // Any record of this device, in use or not: an answer of the cloud goes to whom it was asked for.

    /// None for one that has left the device.
    std::optional<PlayerData> stored(const RecordId& id);
    /// This doesn't count as a save of the player's.
    void changeStored(const RecordId& id, const std::function<void(PlayerData&)>& change);
    /// The cloud may have lost what it had of the current account, so all of it counts as unsent.
    void doubtCloud();

    engine::Event<const RecordId&> onSaved;
    /// Other records are held now.
    engine::Event<> onRecordsExchanged;
    engine::Event<> onUserCreated;

protected:
    void old_loadUser();
    bool areLoaded() const { return !_pdata.file.empty(); }
    void writeWhatIsDue();

    /// A record, whose it is, and where it is kept. No file: it hasn't been loaded, and is never written.
    struct Held : PData {
        RecordId id;
        std::string file;
        bool isWriteDue = false;

        using PData::operator=;
        /// False where it is that one already.
        bool becomes(const RecordId& other, const std::string& itsFile);
    };
    UData _udata;
    Held _pdata, _cpdata;  // the main player and the current one

private:
    Held& inUse() { return HasCurrentPlayerId() ? _cpdata : _pdata; }
    const Held& inUse() const { return HasCurrentPlayerId() ? _cpdata : _pdata; }
    /// None where it isn't in use.
    Held* heldRecord(const RecordId& id) {
        return id == _pdata.id ? &_pdata : id == _cpdata.id ? &_cpdata : nullptr;
    }

    /// What is on its way to the old files gets there; then the records of the new ones are loaded.
    void changeCurrent(const std::function<void()>& change);
    /// Each is false where the right records are held already.
    bool old_createNewUserOrUseLocal();
    bool createNewPlayerOrUseLocal();
    void old_createNewUser();
    std::optional<PlayerData> storedElsewhere(const std::string& playerId) const;
    std::optional<PlayerData> load(const std::string& file) const;
    void write(const std::string& file, const PlayerData& record);

    void loadTakenPlay();
    void saveTakenPlay() const { engine::saves().save(TakenPlays::file, taken_); }
    /// Of the play without an account, what no other family has taken along. None if nobody has played so.
    std::optional<PlayerData> playFor(const std::string& email) const;
    /// That went to a family, with all things that no other one has.
    void noteTaken(const PlayerData& played, const std::string& taker, const std::string& email);
    /// All who may have made something here as the current account: its players and itself.
    std::vector<std::string> makers() const;
    /// What was made as the account.
    void handThingsTo(const std::string& playerId);
    void forgetThingsOf(const std::string& playerId);
    void loadValuesForOldPlayer(PlayerData data);

    void saveUser(bool refresh, SaveCallOrigin origin);
    void savePlayer(bool refresh, SaveCallOrigin origin);
    void changePlayer(const PlayerChange& changes, bool refresh, SaveCallOrigin origin);
    void scheduleWrite(Held& record);
    void saveUserOld_Internal();
    void savePlayerOldPlayer_Internal();
    void later(std::function<void()> step) const;

    const engine::ObjectHandle owner_;
    std::set<std::string> filesWritten_;  // in this run
    TakenPlays taken_;
};

}  // namespace Kelvaro
