/*
 * Keeps a player's progress in two separate records: star flags by course, three to a level, and
 * full results by course and level key. Flags can be written only after their course was set up,
 * while storing a result makes its course's entry itself. GetLevelStars reads both records and
 * hasWon looks for gains in either, but the total counts results alone. That total is a stored
 * copy, which storing a result doesn't refresh; GetTotalStars does.
 */
#include "playerdata/records/NewPlayerData.h"

#include "engine/core/Log.h"
#include "engine/core/Secure.h"
#include "engine/core/Time.h"
#include "shared/Product.h"

namespace Kelvaro {

namespace {

// A new course gets 150 flags, and those of level n start at 3 * n.
constexpr std::size_t starsPerLevel = 3, levelsPerCourse = 50;

int countSet(const std::vector<bool>& flags) { return int(std::count(flags.begin(), flags.end(), true)); }

/// Afterwards each has at least that many numbers, whatever a file held.
void bringToLength(std::initializer_list<std::vector<int>*> lists, std::size_t length, bool areOutdated) {
    for (std::vector<int>* list : lists) {
        // Clearing first makes the resize fill the whole list with zeros; otherwise old numbers
        // stay and only the missing ones become 0. A longer list isn't cut.
        if (areOutdated) list->clear();
        if (list->size() < length) list->resize(length);
    }
}

}  // namespace

NewPlayerData NewPlayerData::createNewPlayer() {
    engine::logInfo("UM.Player-createNewPlayer");
    NewPlayerData player;
    player.localPlayerId = engine::createUuid();
    return player;
}

void NewPlayerData::loadValuesForPlayer_Internal(NewPlayerData dataIn) {
    PlayerFields::operator=(std::move(dataIn));
    // The choices of older versions, five at most, aren't taken over.
    constexpr std::size_t oldChoiceCount = 5;
    // The length of the first list decides for all four, and it is read before the call clears
    // anything. With 5 entries there, each list becomes ten zeros; with 7, they stay and are
    // filled up.
    bringToLength({&customizeWobbin, &customizeZorbek, &customizePirla, &customizeGondu}, choiceCount,
                  customizeWobbin.size() <= oldChoiceCount);
    bringToLength({&customizeWobbinBoughtItems, &customizeZorbekBoughtItems, &customizePirlaBoughtItems,
                   &customizeGonduBoughtItems},
                  boughtCount, customizeWobbinBoughtItems.empty());
    if (localeSetting.empty()) localeSetting = "Automatic";
    // Called for its side effect: totalStars isn't among the fields taken over, so it would still
    // be that of the earlier results.
    GetTotalStars();
}

bool NewPlayerData::add(Ids& ids, const std::string& id) {
    if (engine::contains(ids, id)) return false;
    ids.push_back(id);
    return true;
}

// Courses

void NewPlayerData::SetupCourse(const std::string& courseId) {
    SetupLevelGroupSavedStars(courseId);
    topLevel.emplace(courseId, 0);
    currentLevel.emplace(courseId, 0);
}

// By results in the reading product, where SetupCourse alone doesn't make this true; by star flags
// otherwise.
bool NewPlayerData::HasSetupCourse(const std::string& courseId) const {
    return Product::isReading ? TryGetJLevelProgresses(courseId) != nullptr
                              : HasLevelGroupSavedStars(courseId);
}

NewPlayerData::Ids NewPlayerData::FindStartedCourses() const {
    Ids courses;
    for (auto& [courseId, flags] : savedStars) courses.push_back(courseId);
    return courses;
}

// Star flags

void NewPlayerData::SetupLevelGroupSavedStars(const std::string& courseId) {
    savedStars.emplace(courseId, std::vector<bool>(starsPerLevel * levelsPerCourse));
}

// The size of the list is also the next level to ask for, so it ends at the first level without
// flags.
NewPlayerData::Numbers NewPlayerData::TryGetLevelGroupSavedStarsList(const std::string& courseId) const {
    Numbers starList;
    while (const auto stars = TryGetLevelGroupSavedStars(courseId, int(starList.size())))
        starList.push_back(*stars);
    return starList;
}

std::optional<int> NewPlayerData::TryGetLevelGroupSavedStars(const std::string& courseId, int levelNr) const {
    const std::vector<bool>* flags = savedStars.get(courseId);
    // The division drops an incomplete level at the end: 8 flags make 2 levels, so level 2 gives
    // none. A negative number has to be ruled out before the cast.
    if (!flags || levelNr < 0 || std::size_t(levelNr) >= flags->size() / starsPerLevel) return std::nullopt;
    const auto first = flags->begin() + long(starsPerLevel) * levelNr;
    return int(std::count(first, first + starsPerLevel, true));
}

int NewPlayerData::GetLevelGroupSavedStars(const std::string& courseId, int levelNr) const {
    return TryGetLevelGroupSavedStars(courseId, levelNr).value_or(0);
}

// Sets the first starCount flags and clears the others, so a lower count takes stars away. The
// answer is read back: asking for 5 sets three and gives false.
bool NewPlayerData::SetLevelGroupSavedStars(const std::string& courseId, int levelNr, int starCount) {
    // Without this check, the indexing below could reach past the end of the flags.
    if (TryGetLevelGroupSavedStars(courseId, levelNr))
        for (std::size_t star = 0; star < starsPerLevel; ++star)
            savedStars[courseId][starsPerLevel * std::size_t(levelNr) + star] = int(star) < starCount;
    return GetLevelGroupSavedStars(courseId, levelNr) == starCount;
}

int NewPlayerData::CountLevelGroupSavedStars(const std::string& courseId) const {
    const std::vector<bool>* flags = savedStars.get(courseId);
    return flags ? countSet(*flags) : 0;
}

// Results

const DictionaryJLevelProgress* NewPlayerData::TryGetJLevelProgresses(const std::string& courseId) const {
    return jLevelProgresses.get(courseId);
}

const JLevelProgress* NewPlayerData::TryGetJLevelProgress(const std::string& courseId, int levelNr) const {
    const DictionaryJLevelProgress* results = TryGetJLevelProgresses(courseId);
    return results ? results->get(JLevelProgress::LevelKeyByNr(levelNr)) : nullptr;
}

std::optional<int> NewPlayerData::TryGetJLevelProgressStarCount(const std::string& courseId,
                                                                int levelNr) const {
    const JLevelProgress* result = TryGetJLevelProgress(courseId, levelNr);
    return result ? std::optional(result->GetStarCount()) : std::nullopt;
}

bool NewPlayerData::SetJLevelProgress(const std::string& courseId, int levelNr,
                                      JLevelProgress levelProgress) {
    // A key such as "l_-1" would be read back as level 1.
    if (levelNr < 0) return false;
    const std::string levelKey = JLevelProgress::LevelKeyByNr(levelNr);
    // Without a date it would rank as the oldest when copies with equally many stars are merged.
    if (!levelProgress.lastSaved) levelProgress.lastSaved = engine::Time::date;
    if (TryGetJLevelProgress(courseId, levelNr))
        engine::logInfo("UM.SetLevelProgress - {0} level: {1} exists - overwriting", courseId, levelKey);
    jLevelProgresses[courseId][levelKey] = levelProgress;
    return true;
}

// Both

LevelStars NewPlayerData::GetLevelStars(const std::string& courseId, int levelNr) const {
    const int flags = GetLevelGroupSavedStars(courseId, levelNr);
    const JLevelProgress* result = TryGetJLevelProgress(courseId, levelNr);
    // Flags give only a count here, so 2 becomes the lowest two bits, 011. On a tie the result
    // wins, as it knows which stars they were: the first and third give 101.
    if (!result || result->GetStarCount() < flags) return (1u << flags) - 1;
    return LevelStars().set(0, result->star1 > 0).set(1, result->star2 > 0).set(2, result->star3 > 0);
}

int NewPlayerData::CalculateTotalStars() const {
    int stars = 0;
    for (auto& [courseId, results] : jLevelProgresses)
        for (auto& [key, result] : results) stars += result.GetStarCount();
    return stars;
}

bool NewPlayerData::hasWon() const {
    const auto hasStars = [](const auto& course) { return countSet(course.second) > 0; };
    // Spent tokens count too, so a player with 0 left and 20 spent has still won. The flags are
    // searched separately because the total leaves them out.
    return CalculateTotalStars() > 0 || kelvaroTokens + kelvaroTokensSpent > 0 ||
           std::any_of(savedStars.begin(), savedStars.end(), hasStars);
}

}  // namespace Kelvaro
