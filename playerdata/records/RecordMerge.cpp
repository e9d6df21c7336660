#include "playerdata/records/RecordMerge.h"

#include <tuple>

#include "engine/core/Secure.h"
#include "engine/files/Records.h"
#include "playerdata/records/DataHelper.h"

namespace Kelvaro::RecordMerge {

namespace {

using Unordered = nlohmann::json;  // the cloud sorts by key, and the order of a table means nothing

// Which fields go by which rule. Any that isn't named here is a choice.

auto progressOf(PlayerFields& p) {
    return std::tie(p.jLevelProgresses, p.savedStars, p.topLevel, p.collectedKeys, p.animatedKeys);
}
auto listsOf(PlayerFields& p) {
    return std::tie(p.boughtKelvaroStoreItems, p.kelvaroGamesPlayed, p.kelvaroWorldsPlayed,
                    p.customizeWobbinBoughtItems, p.customizeZorbekBoughtItems, p.customizePirlaBoughtItems,
                    p.customizeGonduBoughtItems);
}
auto tokensOf(PlayerFields& p) { return std::tie(p.kelvaroTokens, p.kelvaroTokensSpent, p.tokenBook); }
auto gainsOf(PlayerFields& p) { return std::tuple_cat(progressOf(p), listsOf(p), tokensOf(p)); }
auto celebrationOf(PlayerFields& p) {
    return std::tie(p.justFinishedASkillGame, p.justFinishedANewSkillGame, p.starGainedForSkillGame,
                    p.justFinishedAJamGame, p.justFinishedCourse);
}
auto marksOf(PlayerFields& p) {
    return std::tie(p.copyId, p.syncedChoices, p.resetTime, p.lastSaveTime, p.lastRemoteSaveTime);
}

/// Sets these fields as a new player has them.
template <class Fields>
void blank(PlayerFields& player, Fields fieldsOf) {
    PlayerFields fresh;
    fieldsOf(player) = fieldsOf(fresh);
}

Unordered contentOf(PlayerData data) {
    blank(data, celebrationOf);
    blank(data, marksOf);
    data.userTotalStars = 0;
    if (data.localeSetting.empty()) data.localeSetting = "Automatic";  // as loading makes it
    return Unordered::parse(engine::toJson(data), nullptr, /*allow_exceptions=*/false);
}

// Choices

Unordered choicesOf(PlayerData data) {
    blank(data, gainsOf);
    return contentOf(std::move(data));
}

Unordered chosen(const Unordered& own, const Unordered& other, const Unordered& before) {
    if (!own.is_object() || !other.is_object()) return own == before ? other : own;
    Unordered result = other;
    for (auto& [key, value] : own.items())
        result[key] = other.contains(key)
                          ? chosen(value, other.at(key), before.contains(key) ? before.at(key) : Unordered())
                          : value;
    return result;
}

void mergeChoices(PlayerData& own, const PlayerData& other) {
    Unordered before = choicesOf({});
    if (const auto synced = Unordered::parse(static_cast<std::string&>(own.syncedChoices), nullptr, false);
        synced.is_object())
        before.update(synced);
    const Unordered others = choicesOf(other);
    PlayerData merged;
    engine::RecordReader::read(chosen(choicesOf(own), others, before).dump(), merged);
    gainsOf(merged) = gainsOf(own);
    celebrationOf(merged) = celebrationOf(own);
    marksOf(merged) = marksOf(own);
    merged.syncedChoices = others.dump();
    own = std::move(merged);
}

// Gains

void unite(PlayerFields::Ids& own, const PlayerFields::Ids& other) {
    for (const std::string& id : other)
        if (!engine::contains(own, id)) own.push_back(id);
}

void unite(PlayerFields::Numbers& own, const PlayerFields::Numbers& other) {
    own.resize(std::max(own.size(), other.size()));
    for (std::size_t i = 0; i < other.size(); ++i) own[i] = std::max(own[i], other[i]);
}

template <class Lists, std::size_t... nr>
void uniteEach(Lists own, Lists other, std::index_sequence<nr...>) {
    (unite(std::get<nr>(own), std::get<nr>(other)), ...);
}

/// A file may hold any number.
int limited(std::int64_t number) {
    return int(std::clamp<std::int64_t>(number, -1'000'000'000, 1'000'000'000));
}

TokenLine sumOf(const engine::OrderedMap<TokenLine>& book) {
    std::int64_t tokens = 0, spent = 0;
    for (auto& [copyId, line] : book) {
        tokens += line.tokens;
        spent += line.spent;
    }
    return {limited(tokens), limited(spent)};
}

void mergeTokens(PlayerFields& own, const PlayerFields& other) {
    // Where the same tokens were spent on two devices, the child keeps both things and owes nothing.
    constexpr const char* forgiven = "forgiven";
    for (auto& [copyId, line] : other.tokenBook) {
        TokenLine& known = own.tokenBook[copyId];
        if (copyId == forgiven ? line.tokens > known.tokens : line.changed > known.changed) known = line;
    }
    const TokenLine sum = sumOf(own.tokenBook);
    if (sum.tokens < 0) {
        int& debts = own.tokenBook[forgiven].tokens;
        debts = limited(std::int64_t(debts) - sum.tokens);
    }
    own.kelvaroTokens = std::max(sum.tokens, 0);
    own.kelvaroTokensSpent = sum.spent;
}

void mergeGains(PlayerData& own, PlayerData& other) {
    PData player{own};
    Util::DataHelper::MergeBestPlayerData(player, PData{other}, SaveCallOrigin::RemoteDataChanged, false);
    progressOf(own) = progressOf(player);
    own.userTotalStars = player.GetTotalStars();
    uniteEach(listsOf(own), listsOf(other),
              std::make_index_sequence<std::tuple_size_v<decltype(listsOf(own))>>());
    mergeTokens(own, other);
}

// Starting anew

/// Only results have a date; those that came later stay.
void dropGainsBefore(PlayerFields& player, const engine::DateTime& reset) {
    const auto results = player.jLevelProgresses;
    blank(player, gainsOf);
    for (auto& [course, levels] : results)
        for (auto& [level, result] : levels)
            if (result.lastSaved > reset) player.jLevelProgresses[course][level] = result;
}

void followReset(PlayerData& own, PlayerData& other) {
    if (own.resetTime > other.resetTime) dropGainsBefore(other, *own.resetTime);
    // A copy that has never met the cloud holds nothing of what was reset.
    if (other.resetTime > own.resetTime && !own.syncedChoices.empty()) dropGainsBefore(own, *other.resetTime);
    own.resetTime = std::max(own.resetTime, other.resetTime);
}

}  // namespace

bool merge(PlayerData& own, PlayerData cloudCopy) {
    bookTokens(own);
    if (cloudCopy.tokenBook.empty()) cloudCopy.copyId = "earlier";  // it was written without a book
    if (!cloudCopy.copyId.empty()) bookTokens(cloudCopy);
    const Unordered before = contentOf(own);
    followReset(own, cloudCopy);
    mergeChoices(own, cloudCopy);
    mergeGains(own, cloudCopy);
    if (!own.lastSaveTime) own.lastSaveTime = own.lastRemoteSaveTime = cloudCopy.lastSaveTime;
    return contentOf(own) != before;
}

void noteSent(PlayerData& own, const PlayerData& sent) {
    own.syncedChoices = choicesOf(sent).dump();
    own.lastRemoteSaveTime = sent.lastSaveTime;
}

PlayerData forCloud(PlayerData own, const PlayerData& cloudCopy) {
    // Listeners go by this time, so it changes with every write, whatever the devices' clocks say.
    const engine::DateTime time =
        after(cloudCopy.lastSaveTime, own.lastSaveTime.value_or(engine::DateTime()));
    merge(own, cloudCopy);
    blank(own, celebrationOf);
    own.copyId.clear();
    own.syncedChoices.clear();
    own.lastSaveTime = own.lastRemoteSaveTime = time;
    return own;
}

bool isAhead(const PlayerData& own, const PlayerData& cloudCopy) {
    return PData{own}.CalculateTotalStars() > PData{cloudCopy}.CalculateTotalStars() ||
           own.boughtKelvaroStoreItems.size() > cloudCopy.boughtKelvaroStoreItems.size();
}

void takeAlong(PlayerData& own, PlayerData other) {
    const engine::TextOrNone synced = std::exchange(own.syncedChoices, {});
    other.copyId.clear();
    other.resetTime = own.resetTime;
    other.lastSaveTime.reset();
    merge(own, std::move(other));
    own.syncedChoices = synced;
}

void bookTokens(PlayerFields& player) {
    const TokenLine sum = sumOf(player.tokenBook);
    if (sum.tokens == player.kelvaroTokens && sum.spent == player.kelvaroTokensSpent) return;
    constexpr std::size_t idLength = 12;
    if (player.copyId.empty()) player.copyId = engine::createToken().substr(0, idLength);
    TokenLine& line = player.tokenBook[player.copyId];
    line.tokens = limited(std::int64_t(line.tokens) + player.kelvaroTokens - sum.tokens);
    line.spent = limited(std::int64_t(line.spent) + player.kelvaroTokensSpent - sum.spent);
    line.changed = after(line.changed, player.lastSaveTime.value_or(engine::DateTime()));
}

engine::DateTime after(const std::optional<engine::DateTime>& earlier, const engine::DateTime& time) {
    return time > earlier ? time : engine::DateTime(earlier->moment() + engine::DateTime::Ticks(1));
}

}  // namespace Kelvaro::RecordMerge
