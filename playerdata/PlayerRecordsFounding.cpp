// How a new family goes on with what was played here without an account, and how players are deleted.

#include "engine/core/Time.h"
#include "engine/files/Files.h"
#include "engine/files/Settings.h"
#include "engine/text/Characters.h"
#include "engine/text/TypedAddress.h"
#include "playerdata/PlayerRecords.h"
#include "playerdata/records/RecordMerge.h"

namespace Kelvaro {

namespace {

/// The service has one account for each address. So where a new one is made, it no longer has the earlier
/// family with that address, and what that one had taken along is free again, or comes with its players.
bool isFreeFor(const std::string& email, const TakenPlay& part) {
    return !email.empty() && engine::isSameAddress(part.email, email);
}

bool hasWon(const TakenPlay& part) {
    PlayerData played;
    static_cast<Gains&>(played) = part.gains;
    played.kelvaroTokens = part.tokens;
    played.kelvaroTokensSpent = part.spent;
    return PData{played}.hasWon();
}

/// Of what was played in an account that has ended, a change that adds it to a record of the next one.
std::function<void(PlayerData&)> adding(PlayerData played) {
    static_cast<AccountFields&>(played) = {};
    return [played = std::move(played)](PlayerData& own) {
        RecordMerge::takeAlong(own, played);
        own.lastSaveTime = RecordMerge::after(own.lastSaveTime, engine::Time::date);
    };
}

}  // namespace

void PlayerRecords::loadTakenPlay() {
    if (const LocalDeviceFileData* index = TryGetLocalDeviceFileData())
        for (auto& [userId, user] : index->userFiles) {
            Belongings::rename(userId + "/", user.remoteUserId);
            for (auto& [playerId, player] : user.playerFiles)
                Belongings::rename(userId + "/" + playerId, playerId);
        }
    taken_ = engine::saves().load<TakenPlays>(TakenPlays::file).value_or(TakenPlays());
    // Once only who had taken it was kept. Then all that is here now counts as theirs, and never goes with
    // them.
    constexpr const char* formerKey = "playTakenTo";
    if (engine::settings().text(formerKey).empty()) return;
    engine::settings().setText(formerKey, {});
    engine::settings().save();
    noteTaken(playFor({}).value_or(PlayerData()), {}, {});
}

std::optional<PlayerData> PlayerRecords::playFor(const std::string& email) const {
    auto played = engine::saves().load<PlayerData>(oldLocalUserSavePath);
    const auto isFree = [&](const TakenPlay& part) { return isFreeFor(email, part); };
    if (!played || std::ranges::all_of(taken_.all, isFree)) return played;
    PlayerData rest;  // name and clothes went with the first part
    static_cast<Gains&>(rest) = RecordMerge::gainsOf(*played);
    rest.kelvaroTokens = played->kelvaroTokens;
    rest.kelvaroTokensSpent = played->kelvaroTokensSpent;
    for (const TakenPlay& part : taken_.all) {
        if (isFree(part)) continue;
        RecordMerge::takeOut(rest, part.gains);
        rest.kelvaroTokens -= part.tokens;
        rest.kelvaroTokensSpent -= part.spent;
    }
    return rest;
}

void PlayerRecords::noteTaken(const PlayerData& played, const std::string& taker, const std::string& email) {
    engine::files().finishWrites();
    Belongings::Things things = Belongings::list({});  // also of a child who has only painted
    for (const TakenPlay& part : taken_.all)
        for (const std::string& thing : part.things) things.erase(thing);
    taken_.all.push_back({.taker = taker,
                          .email = engine::lowerCase(email),
                          .gains = RecordMerge::gainsOf(played),
                          .tokens = played.kelvaroTokens,
                          .spent = played.kelvaroTokensSpent,
                          .things = {things.begin(), things.end()}});
    saveTakenPlay();
}

void PlayerRecords::takeAlongPlayWithoutAccount(const std::string& email, bool isFamilyBeforeLost) {
    const std::string userId = whoPlays().userId;
    if (std::ranges::count(taken_.all, userId, &TakenPlay::taker) == 0) {
        if (!isFamilyBeforeLost)
            std::erase_if(taken_.all, [&](const TakenPlay& part) { return isFreeFor(email, part); });
        PlayerData played = playFor({}).value_or(PlayerData());
        // Mails are allowed by whoever makes an account.
        played.sendKelvaroEmailAllowed = played.sendKelvaroNewsAllowed = false;
        changeStored(_pdata.id, [&](PlayerData& own) { RecordMerge::takeAlong(own, played); });
        noteTaken(played, userId, email);
    }
    SaveUserData(/*refresh=*/true);
}

bool PlayerRecords::hasPlayWithoutAccount() const { return GetCurrentUserId().empty() && _pdata.hasWon(); }

bool PlayerRecords::hasPlayFor(const std::string& email) {
    if (!hasPlayWithoutAccount()) return false;
    writeWhatIsDue();
    const auto played = playFor(email);
    return played && PData{*played}.hasWon();
}

std::vector<std::string> PlayerRecords::familiesWithPlay(const std::string& email) const {
    std::vector<std::string> emails;
    for (const TakenPlay& part : taken_.all)
        if (hasWon(part) && !isFreeFor(email, part)) emails.push_back(part.email);
    return emails;
}

bool PlayerRecords::hasTakenPlay(const std::string& playerId) const {
    return std::ranges::any_of(taken_.all, [&](const TakenPlay& part) {
        return !playerId.empty() && part.taker == playerId && hasWon(part);
    });
}

bool PlayerRecords::hasTakenPlay() const {
    return std::ranges::any_of(makers(), [this](const std::string& id) { return hasTakenPlay(id); });
}

void PlayerRecords::releaseTakenPlay() {
    for (const std::string& id : makers())
        std::erase_if(taken_.all, [&](auto& part) { return part.taker == id; });
    saveTakenPlay();
}

void PlayerRecords::keepWithoutAccount() {
    std::optional<PlayerData> played = stored(inUse().id);
    if (!played || GetCurrentUserId().empty()) return;
    played->userLocaleSetting.clear();
    changeStored({}, [&](PlayerData& own) {
        // They were two players until now, so what one has left behind takes nothing from the other.
        for (auto& [id, gone] : own.resets) played->resets.emplace(id, Gains(gone));
        own.resets = played->resets;
        adding(std::move(*played))(own);
    });
    const std::string maker = whoPlays().maker();
    Belongings::copy(maker, {}, Belongings::list(maker));
}

/// Doing it again, after the app has ended in the middle, changes nothing.
void PlayerRecords::goOnAs(const std::string& playerId) {
    if (!IsCurrentPlayerId(playerId)) return;
    copyMainPlayerToCurrent();
    _pdata.loadValuesForPlayer_Internal({});
    handThingsTo(playerId);
    SaveAllData(/*refresh=*/true);
}

/// The cloud has a copy of the main player, too, so only a new start takes everything out of it.
void PlayerRecords::goOnAsNext(const std::string& playerId) {
    SetCurrentPlayerId(playerId);
    copyMainPlayerToCurrent();
    PlayerFields anew = _pdata;
    RecordMerge::startAnew(anew);
    _pdata.loadValuesForPlayer_Internal({std::move(anew)});
    handThingsTo(playerId);
    SaveAllData(/*refresh=*/true);
}

void PlayerRecords::handThingsTo(const std::string& playerId) {
    const std::string account = whoPlays().userId;
    Belongings::copy(account, playerId, Belongings::list(account));
    Belongings::remove(account);
    for (TakenPlay& part : taken_.all) {
        if (part.taker != account) continue;
        Belongings::copy({}, playerId, {part.things.begin(), part.things.end()});
        part.taker = playerId;
    }
    saveTakenPlay();
}

std::optional<LocalUserFileData> PlayerRecords::earlierAccount(const std::string& email,
                                                               const std::string& accountType) const {
    const LocalDeviceFileData* index = TryGetLocalDeviceFileData();
    if (!index || email.empty()) return std::nullopt;
    for (auto& [userId, user] : index->userFiles) {
        const bool isOther = userId != GetCurrentUserId() && user.accountType == accountType;
        const auto account = isOther ? engine::saves().load<PlayerData>(fileOf({userId})) : std::nullopt;
        if (account && engine::isSameAddress(account->userEmail, email)) return user;
    }
    return std::nullopt;
}

void PlayerRecords::takeOver(const LocalUserFileData& earlier) {
    std::vector<std::string> playerIds = RecentPlayerIds();
    for (auto& [playerId, player] : earlier.playerFiles) playerIds.push_back(playerId);
    KeepMembers(playerIds);
    playerIds.emplace_back();  // the main player
    for (const std::string& playerId : playerIds) {
        std::optional<PlayerData> played = stored({earlier.localUserId, playerId});
        if (!played) continue;
        changeStored({GetCurrentUserId(), playerId}, adding(std::move(*played)));
    }
    Belongings::copy(earlier.remoteUserId, whoPlays().userId, Belongings::list(earlier.remoteUserId));
    Belongings::remove(earlier.remoteUserId);
    RemoveUserId(earlier.localUserId);
}

// Deleting

void PlayerRecords::forgetPlayer(const std::string& playerId) {
    if (IsCurrentPlayerId(playerId)) ResetCurrentPlayerId();
    RemovePlayerId(playerId);
    forgetThingsOf(playerId);
    engine::saves().forgetEarlier();
}

void PlayerRecords::forgetAllPlayers() {
    for (const std::string& maker : makers()) forgetThingsOf(maker);
}

std::vector<std::string> PlayerRecords::makers() const {
    std::vector<std::string> ids = RecentPlayerIds();
    ids.push_back(whoPlays().userId);
    return ids;
}

void PlayerRecords::forgetThingsOf(const std::string& playerId) {
    if (playerId.empty()) return;
    Belongings::remove(playerId);
    forgetTakenBy(playerId);
}

void PlayerRecords::forgetTakenBy(const std::string& taker) {
    const auto part = std::ranges::find(taken_.all, taker, &TakenPlay::taker);
    if (taker.empty() || part == taken_.all.end()) return;
    Belongings::remove({}, {part->things.begin(), part->things.end()});
    int lacking = 0;  // tokens of theirs that have been spent since
    changeStored({}, [&](PlayerData& played) {
        RecordMerge::takeOut(played, part->gains);
        const int left = played.kelvaroTokens - part->tokens;
        played.kelvaroTokens = std::max(left, 0);
        lacking = std::max(-left, 0);
        played.kelvaroTokensSpent = std::max(played.kelvaroTokensSpent - part->spent, 0);
        RecordMerge::bookTokens(played);
        if (!PData{played}.hasWon()) played = PlayerData();  // the name was theirs, too
        RecordMerge::undress(played);
    });
    taken_.all.erase(part);
    // Nobody owes them any more.
    for (TakenPlay& other : taken_.all) {
        const int debt = std::clamp(-other.tokens, 0, lacking);
        other.tokens += debt;
        lacking -= debt;
    }
    saveTakenPlay();
}

}  // namespace Kelvaro
