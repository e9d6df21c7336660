#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/TextOrNone.h"
#include "playerdata/records/JLevelProgress.h"

namespace Kelvaro {

/// The mascots, in the order of their dress-up fields.
enum class CharacterEnum { Wobben, Zorbek, Pirla, Gondu };

/// What was earned and spent in one copy of a player's record, during one run of the app. Nobody else changes
/// its line, so the lines of all copies add up, however often and in whatever order they meet.
struct TokenLine {
    int tokens = 0, spent = 0;
    engine::DateTime changed;

    FIELDS(tokens, spent, changed)
};

/// What a player has made on this device (`Belongings`), and which change of a line in the token book told
/// the other copies that there is something new.
struct ToldThings {
    std::string copyId;
    engine::DateTime changed;
    std::vector<std::string> things;

    FIELDS(copyId, changed, things)
};

/// What a player has earned, bought or played. Of two copies of a record both sides' gains count. A course
/// goes by the name of its asset, and its levels count from 0.
struct Gains {
    template <class T>
    using ByCourse = engine::OrderedMap<T>;
    using Ids = std::vector<std::string>;
    using Numbers = std::vector<int>;

    static constexpr std::size_t boughtCount = 15;

    ByCourse<DictionaryJLevelProgress> jLevelProgresses;  // of reading courses and picture challenges
    ByCourse<std::vector<bool>> savedStars;               // of music courses: three flags a level
    ByCourse<int> topLevel;                               // the highest one reached
    Ids collectedKeys;
    Ids animatedKeys;  // whose unlocking has been seen
    Ids kelvaroGamesPlayed, kelvaroWorldsPlayed;
    Ids boughtKelvaroStoreItems;
    // The items bought for each mascot, by category.
    Numbers customizeWobbinBoughtItems = Numbers(boughtCount);
    Numbers customizeZorbekBoughtItems = Numbers(boughtCount);
    Numbers customizePirlaBoughtItems = Numbers(boughtCount);
    Numbers customizeGonduBoughtItems = Numbers(boughtCount);
    engine::OrderedMap<TokenLine> tokenBook;  // by `copyId`

    FIELDS(jLevelProgresses, savedStars, topLevel, collectedKeys, animatedKeys, kelvaroGamesPlayed,
           kelvaroWorldsPlayed, boughtKelvaroStoreItems, customizeWobbinBoughtItems,
           customizeZorbekBoughtItems, customizePirlaBoughtItems, customizeGonduBoughtItems, tokenBook)
};

/// What of a player is stored just as it is held.
struct PlayerFields : Gains {
    static constexpr std::size_t choiceCount = 10;

    std::string studentsName;
    int studentsAge = 0;                   // a category, as the profile screen offers them
    engine::TextOrNone studentsIconColor;  // "#RRGGBB"

    ByCourse<int> currentLevel;  // that the avatar stands on
    int currentCourse = 0;       // last chosen in the list

    // What a game leaves for the map to celebrate.

    bool justFinishedASkillGame = false;
    engine::TextOrNone justFinishedCourse;   // to which that game belongs
    bool justFinishedANewSkillGame = false;  // one that wasn't played before, or never won
    int starGainedForSkillGame = 0;
    bool isRewardPaid = false;  // its tokens are in the balance; an older version left that to the map
    bool justFinishedAJamGame = false;

    // The store: for each mascot the item chosen in each category.

    int kelvaroTokens = 0, kelvaroTokensSpent = 0;
    Numbers customizeWobbin = Numbers(choiceCount), customizeZorbek = Numbers(choiceCount);
    Numbers customizePirla = Numbers(choiceCount), customizeGondu = Numbers(choiceCount);

    // Preferences.

    int difficulty = 0, inputMethod = 0;  // of the music games
    int pictureInstructions = 0;          // of the picture challenges: heard and read, heard, read
    bool muteBackgroundSound = false;
    engine::TextOrNone localeSetting;  // a language, or "Automatic"
    int currentPerformSceneIndex = 0;  // last used in the band composer
    bool settingsScreenShown = false;
    bool hasGivenReviewOrFeedabck = false;  // spelled as stored files have it
    engine::OrderedMap<int> planetsUserData;

    // What `RecordMerge` goes by.

    engine::OrderedMap<Gains> resets;           // what was left behind each time that the player started anew
    Gains erased;                               // the token book's lines of then; once also all else
    engine::TextOrNone copyId;                  // of this copy of the record, once it has earned something
    std::vector<ToldThings> thingsHere;         // as they were at the last exchange
    engine::TextOrNone syncedChoices;           // as this copy last had them from the cloud
    std::optional<engine::DateTime> resetTime;  // when the player last started anew

    std::optional<engine::DateTime> lastSaveTime;
    std::optional<engine::DateTime> lastRemoteSaveTime;  // that of the last save to reach the cloud
};

}  // namespace Kelvaro
