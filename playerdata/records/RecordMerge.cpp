#include "playerdata/records/RecordMerge.h"

#include <tuple>
#include <unordered_map>
#include <unordered_set>

#include "engine/core/Contains.h"
#include "engine/core/Secure.h"
#include "engine/core/Time.h"
#include "playerdata/cloud/CloudJson.h"
#include "playerdata/records/DataHelper.h"

namespace Kelvaro::RecordMerge {

namespace {

using Unordered = nlohmann::json;  // the cloud sorts by key, and the order of a table means nothing

// Which fields go by which rule: `Gains` are united, and any other that isn't named here is a choice.

auto tokensOf(PlayerFields& p) { return std::tie(p.kelvaroTokens, p.kelvaroTokensSpent, p.erased, p.resets); }
auto celebrationOf(PlayerFields& p) {
    return std::tie(p.justFinishedASkillGame, p.justFinishedANewSkillGame, p.starGainedForSkillGame,
                    p.justFinishedAJamGame, p.justFinishedCourse, p.isRewardPaid);
}
auto marksOf(PlayerFields& p) {
    return std::tie(p.copyId, p.thingsHere, p.syncedChoices, p.resetTime, p.lastSaveTime,
                    p.lastRemoteSaveTime);
}
constexpr auto clothesOf = [](auto& p) {
    return std::tie(p.customizeWobbin, p.customizeZorbek, p.customizePirla, p.customizeGondu);
};
Gains& asGains(PlayerFields& player) { return player; }

/// Sets these fields as a new player has them.
template <class Fields>
void blank(PlayerFields& player, Fields fieldsOf) {
    PlayerFields fresh;
    fieldsOf(player) = fieldsOf(fresh);
}

Unordered contentOf(PlayerData data) {
    blank(data, celebrationOf);
    blank(data, marksOf);
    data.tokenBook = {};  // its sum stands beside it
    data.userTotalStars = 0;
    data.earlierCopyId.clear();
    if (data.localeSetting.empty()) data.localeSetting = "Automatic";  // as loading makes it
    return toCloud(data);
}

// Choices

Unordered choicesOf(PlayerData data) {
    asGains(data) = {};
    blank(data, tokensOf);
    return contentOf(std::move(data));
}

std::string written(const Unordered& choices) {
    return choices.dump(-1, ' ', false, Unordered::error_handler_t::replace);
}

/// What is missing in a table counts as a value too, so whoever takes something out of it is followed.
Unordered chosen(const Unordered& own, const Unordered& other, const Unordered& before) {
    if (!own.is_object() || !other.is_object()) return own == before ? other : own;
    const auto in = [](const Unordered& table, const std::string& key) {
        return table.contains(key) ? table.at(key) : Unordered();
    };
    Unordered result = Unordered::object();
    for (const Unordered* table : {&own, &other})
        for (const auto& entry : table->items())
            if (Unordered value =
                    chosen(in(own, entry.key()), in(other, entry.key()), in(before, entry.key()));
                !value.is_null())
                result[entry.key()] = std::move(value);
    return result;
}

void mergeChoices(PlayerData& own, const PlayerData& other) {
    Unordered before = choicesOf({});
    if (const auto synced = Unordered::parse(static_cast<std::string&>(own.syncedChoices), nullptr, false);
        synced.is_object())
        before.update(synced);
    const Unordered others = choicesOf(other);
    PlayerData merged;
    engine::RecordReader::read(written(chosen(choicesOf(own), others, before)), merged);
    asGains(merged) = asGains(own);
    tokensOf(merged) = tokensOf(own);
    celebrationOf(merged) = celebrationOf(own);
    marksOf(merged) = marksOf(own);
    merged.syncedChoices = written(others);
    own = std::move(merged);
}

// Gains

void unite(Gains::Ids& own, const Gains::Ids& other) {
    std::unordered_set<std::string> known(own.begin(), own.end());
    for (const std::string& id : other)
        if (known.insert(id).second) own.push_back(id);
}

void unite(Gains::Numbers& own, const Gains::Numbers& other) {
    own.resize(std::max(own.size(), other.size()));
    for (std::size_t i = 0; i < other.size(); ++i) own[i] = std::max(own[i], other[i]);
}

// Where the same tokens were spent on two devices, the child keeps both things and owes nothing.
constexpr const char* forgiven = "forgiven";
// Before a thing's id: what was paid for it, on whichever device.
const std::string purchase = "bought ";
// What a record held before there was a token book. All of its copies had the same tokens.
constexpr const char* earlier = "earlier";

void unite(engine::OrderedMap<TokenLine>& own, const engine::OrderedMap<TokenLine>& other) {
    // A look into the book itself goes through all of it.
    std::unordered_map<std::string, std::size_t> places;
    for (auto& [name, line] : own) places.emplace(name, places.size());
    for (auto& [name, line] : other) {
        const auto [place, isNew] = places.emplace(name, places.size());
        if (isNew) own.emplace_back(name, TokenLine());
        TokenLine& known = own.begin()[std::ptrdiff_t(place->second)].second;
        const bool isMore = name == forgiven             ? line.tokens > known.tokens
                            : name.starts_with(purchase) ? line.spent > known.spent
                                                         : line.changed > known.changed;
        if (isMore) known = line;
    }
}

/// The lists of ids and of numbers, which go by the same rules in both copies.
template <class Visit>
void eachList(Gains& own, const Gains& other, Visit visit) {
    for (const auto list : {&Gains::boughtKelvaroStoreItems, &Gains::kelvaroGamesPlayed,
                            &Gains::kelvaroWorldsPlayed, &Gains::collectedKeys, &Gains::animatedKeys})
        visit(own.*list, other.*list);
    for (const auto list : {&Gains::customizeWobbinBoughtItems, &Gains::customizeZorbekBoughtItems,
                            &Gains::customizePirlaBoughtItems, &Gains::customizeGonduBoughtItems})
        visit(own.*list, other.*list);
}

void unite(Gains& own, const Gains& other) {
    Util::DataHelper::MergeBestPlayerData(own, other);
    eachList(own, other, [](auto& list, const auto& others) { unite(list, others); });
    unite(own.tokenBook, other.tokenBook);
}

// Starting anew leaves behind what was there at that moment. So no clock decides what it takes away.

void takeOut(Gains::Ids& own, const Gains::Ids& gone) {
    const std::unordered_set<std::string> ids(gone.begin(), gone.end());
    std::erase_if(own, [&](const std::string& id) { return ids.contains(id); });
}

void takeOut(Gains::Numbers& own, const Gains::Numbers& gone) {
    for (std::size_t i = 0; i < std::min(own.size(), gone.size()); ++i)
        if (own[i] <= gone[i]) own[i] = 0;
}

}  // namespace

/// The token book keeps its lines; the sum leaves out what stood in them then.
void takeOut(Gains& own, const Gains& gone) {
    for (auto& [course, results] : gone.jLevelProgresses) {
        DictionaryJLevelProgress* kept = own.jLevelProgresses.get(course);
        if (!kept) continue;
        for (auto& [level, result] : results)
            if (const JLevelProgress* now = kept->get(level); now && now->lastSaved <= result.lastSaved)
                kept->erase(level);
        if (kept->empty()) own.jLevelProgresses.erase(course);
    }
    for (auto& [course, flags] : gone.savedStars)
        if (std::vector<bool>* kept = own.savedStars.get(course))
            for (std::size_t i = 0; i < std::min(kept->size(), flags.size()); ++i)
                if (flags[i]) (*kept)[i] = false;
    for (auto& [course, level] : gone.topLevel)
        if (const int* kept = own.topLevel.get(course); kept && *kept <= level) own.topLevel.erase(course);
    eachList(own, gone, [](auto& list, const auto& left) { takeOut(list, left); });
}

/// Courses that were only looked at have flags too.
Gains gainsOf(const PlayerFields& player) {
    Gains gains = player;
    gains.tokenBook = {};
    gains.savedStars = {};
    for (auto& [course, flags] : player.savedStars)
        if (engine::contains(flags, true)) gains.savedStars[course] = flags;
    return gains;
}

namespace {

/// Takes out what another copy has left behind, and this one hasn't yet.
void followResets(PlayerFields& player, const PlayerFields& other) {
    for (auto& [id, gone] : other.resets)
        if (!player.resets.get(id)) RecordMerge::takeOut(player, gone);
    Gains erased = other.erased;
    RecordMerge::takeOut(erased, player.erased);
    RecordMerge::takeOut(player, erased);
}

/// Nobody wears what was left behind: the copy that has started anew knows what is there.
void followClothes(PlayerFields& player, const PlayerFields& other) {
    const auto isNews = [&](const auto& reset) { return !player.resets.get(reset.first); };
    if (std::ranges::any_of(other.resets, isNews)) clothesOf(player) = clothesOf(other);
}

bool isNothing(const Gains& gains) { return engine::toJson(gains) == engine::toJson(Gains()); }

/// An older version knows only when it started anew, and not what it has left behind.
bool hasOnlyTime(const PlayerFields& cloudCopy) {
    return cloudCopy.resets.empty() && isNothing(cloudCopy.erased);
}

void followReset(PlayerFields& player, const engine::DateTime& reset) {
    const auto results = player.jLevelProgresses;
    asGains(player) = {.tokenBook = player.tokenBook};
    for (auto& [course, levels] : results)
        for (auto& [level, result] : levels)
            if (result.lastSaved > reset) player.jLevelProgresses[course][level] = result;
}

/// For a copy or a reset, unlike that of any other.
std::string createName() { return engine::createToken().substr(0, 12); }

// Tokens

/// A file may hold any number.
int limited(std::int64_t number) {
    return int(std::clamp<std::int64_t>(number, -1'000'000'000, 1'000'000'000));
}

TokenLine sumOf(const PlayerFields& player) {
    std::int64_t tokens = 0, spent = 0;
    for (const auto& [book, sign] : {std::pair(&player.tokenBook, 1), {&player.erased.tokenBook, -1}})
        for (auto& [copyId, line] : *book) {
            tokens += sign * std::int64_t(line.tokens);
            spent += sign * std::int64_t(line.spent);
        }
    return {limited(tokens), limited(spent)};
}

void countTokens(PlayerFields& player) {
    const TokenLine sum = sumOf(player);
    if (sum.tokens < 0) {
        int& debts = player.tokenBook[forgiven].tokens;
        debts = limited(std::int64_t(debts) - sum.tokens);
    }
    player.kelvaroTokens = std::max(sum.tokens, 0);
    player.kelvaroTokensSpent = sum.spent;
}

void mergeGains(PlayerData& own, PlayerData& other) {
    followResets(own, other);
    followResets(other, own);
    for (auto& [id, gone] : other.resets) own.resets.emplace(id, std::move(gone));
    unite(own.erased, other.erased);
    unite(own, other);
    countTokens(own);
    own.userTotalStars = PData{own}.CalculateTotalStars();
}

/// No child wins so much, and each member is looked for among the others. Only the token book, which gets a
/// line in each run of the app, grows on.
bool isOverfull(const engine::Json& table) {
    constexpr std::size_t most = 5'000;
    const auto isFullest = [](const auto& entry) {
        return entry.first != "tokenBook" && isOverfull(entry.second);
    };
    if (!table.is_object()) return false;
    const auto& members = table.get_ref<const engine::Json::object_t&>();
    return members.size() > most || std::ranges::any_of(members, isFullest);
}

/// Only this copy changes it.
TokenLine& changeOwnLine(PlayerFields& player) {
    if (player.copyId.empty()) player.copyId = createName();
    TokenLine& line = player.tokenBook[player.copyId];
    line.changed = after(line.changed, player.lastSaveTime.value_or(engine::DateTime()));
    return line;
}

}  // namespace

bool merge(PlayerData& own, PlayerData cloudCopy) {
    bookTokens(own);
    if (cloudCopy.tokenBook.empty()) cloudCopy.copyId = earlier;
    if (!cloudCopy.copyId.empty()) bookTokens(cloudCopy);
    const Unordered before = contentOf(own);
    const bool isOldReset = cloudCopy.resetTime > own.resetTime && hasOnlyTime(cloudCopy);
    // A copy that has never met the cloud holds nothing of what was reset.
    if (isOldReset && !own.syncedChoices.empty()) followReset(own, *cloudCopy.resetTime);
    own.resetTime = std::max(own.resetTime, cloudCopy.resetTime);
    followClothes(own, cloudCopy);
    followClothes(cloudCopy, own);
    mergeChoices(own, cloudCopy);
    mergeGains(own, cloudCopy);
    if (!own.lastSaveTime) own.lastSaveTime = own.lastRemoteSaveTime = cloudCopy.lastSaveTime;
    return contentOf(own) != before;
}

PlayerData read(const engine::Json& node, const PlayerData& own) {
    // The cloud keeps no null and no empty table, so where those are missing they are meant.
    const Unordered fresh = choicesOf({}), known = choicesOf(own);
    const bool isRecord = node.is_object() && !isOverfull(node);
    engine::Json complete = engine::Json::object();
    for (auto& [name, choice] : known.items())
        if (!isRecord || (fresh.at(name).is_primitive() && !fresh.at(name).is_null()))
            complete[name] = choice;
    if (isRecord) complete.update(node);
    return fromCloud<PlayerData>(complete);
}

engine::Json exchange(const PlayerData& own, engine::Json node) {
    const engine::Json known = toCloud(forCloud(own, read(node, own)));
    if (!node.is_object() || isOverfull(node)) return known;
    node.update(known);
    return node;
}

void noteSent(PlayerData& own, const PlayerData& sent) {
    own.syncedChoices = written(choicesOf(sent));
    own.lastRemoteSaveTime = sent.lastSaveTime;
}

PlayerData forCloud(PlayerData own, const PlayerData& cloudCopy) {
    // Listeners go by this time, so it changes with every write, whatever the devices' clocks say.
    const engine::DateTime time =
        after(cloudCopy.lastSaveTime, own.lastSaveTime.value_or(engine::DateTime()));
    merge(own, cloudCopy);
    blank(own, celebrationOf);
    own.copyId.clear();
    own.thingsHere.clear();
    own.syncedChoices.clear();
    own.lastSaveTime = own.lastRemoteSaveTime = time;
    return own;
}

bool isAhead(const PlayerData& own, const PlayerData& cloudCopy) {
    const auto count = [](const PlayerData& data) {
        const PData player{data};
        std::size_t gains = player.CalculateTotalStars() + player.boughtKelvaroStoreItems.size();
        for (const std::string& course : player.FindStartedCourses())
            gains += player.CountLevelGroupSavedStars(course);
        return gains;
    };
    return count(own) > count(cloudCopy);
}

void takeAlong(PlayerData& own, PlayerData other) {
    const engine::TextOrNone synced = std::exchange(own.syncedChoices, {});
    other.copyId.clear();
    other.resetTime = own.resetTime;
    other.lastSaveTime.reset();
    merge(own, std::move(other));
    own.syncedChoices = synced;
}

void undress(PlayerFields& player) { blank(player, clothesOf); }

void startAnew(PlayerFields& player) {
    bookTokens(player);
    PlayerFields fresh;
    fresh.studentsName = player.studentsName;
    fresh.studentsAge = player.studentsAge;
    fresh.studentsIconColor = player.studentsIconColor;
    fresh.tokenBook = player.tokenBook;
    fresh.copyId = player.copyId;
    fresh.syncedChoices = player.syncedChoices;
    fresh.lastSaveTime = player.lastSaveTime;
    fresh.lastRemoteSaveTime = player.lastRemoteSaveTime;
    fresh.resetTime = player.resetTime;
    fresh.resets = player.resets;
    fresh.erased = player.erased;
    unite(fresh.erased.tokenBook, player.tokenBook);
    if (Gains left = gainsOf(player); !isNothing(left)) {
        fresh.resetTime = after(player.resetTime, engine::Time::date);
        fresh.resets[createName()] = std::move(left);
    }
    player = std::move(fresh);
}

Belongings::Things noteThings(PlayerFields& player, Belongings::Things now) {
    Belongings::Things leftBehind;
    for (ToldThings& told : player.thingsHere) {
        std::erase_if(told.things, [&](const std::string& thing) { return now.erase(thing) == 0; });
        const TokenLine* known = player.erased.tokenBook.get(told.copyId);
        if (known && told.changed <= known->changed)
            leftBehind.insert(told.things.begin(), told.things.end());
    }
    std::erase_if(player.thingsHere, [](const ToldThings& told) { return told.things.empty(); });
    if (!now.empty()) {
        const engine::DateTime changed = changeOwnLine(player).changed;
        player.thingsHere.push_back({player.copyId, changed, {now.begin(), now.end()}});
        player.lastSaveTime = after(player.lastSaveTime, engine::Time::date);
    }
    return leftBehind;
}

void doubtCopy(PlayerFields& player) {
    if (player.tokenBook.empty()) {
        player.copyId = earlier;
        bookTokens(player);
    }
    player.copyId.clear();
}

void bookTokens(PlayerFields& player) {
    const TokenLine sum = sumOf(player);
    if (sum.tokens == player.kelvaroTokens && sum.spent == player.kelvaroTokensSpent) return;
    TokenLine& line = changeOwnLine(player);
    line.tokens = limited(std::int64_t(line.tokens) + player.kelvaroTokens - sum.tokens);
    line.spent = limited(std::int64_t(line.spent) + player.kelvaroTokensSpent - sum.spent);
}

void buy(PlayerFields& player, const std::string& itemId, int cost) {
    bookTokens(player);
    TokenLine& line = player.tokenBook[purchase + itemId];
    line.tokens = limited(std::int64_t(line.tokens) - cost);
    line.spent = limited(std::int64_t(line.spent) + cost);
    line.changed = after(line.changed, player.lastSaveTime.value_or(engine::DateTime()));
    player.kelvaroTokens -= cost;
    player.kelvaroTokensSpent += cost;
}

engine::DateTime after(const std::optional<engine::DateTime>& earlier, const engine::DateTime& time) {
    return time > earlier ? time : engine::DateTime(earlier->moment() + engine::DateTime::Ticks(1));
}

}  // namespace Kelvaro::RecordMerge
