#pragma once

#include "playerdata/records/KUserData.h"
#include "playerdata/records/NewPlayerData.h"

namespace Kelvaro {

/// An account and one player as they are stored together, in a file and in the cloud. The names and
/// their order are those of files that exist; a reader skips what it doesn't know, so more may follow.
struct PlayerData : AccountFields, PlayerFields {
    int userTotalStars = 0;
    bool kelvaroTokensInit = false;        // nothing sets it
    engine::TextOrNone userLocaleSetting;  // the account's; `localeSetting` is the player's
    engine::TextOrNone earlierCopyId;  // of the version before; without it those records would seem damaged

    FIELDS(sendKelvaroEmailAllowed, sendKelvaroNewsAllowed, studentsName, studentsAge, studentsIconColor,
           jLevelProgresses, currentLevel, topLevel, customizeWobbin, customizeZorbek, customizePirla,
           customizeGondu, customizeWobbinBoughtItems, customizeZorbekBoughtItems, customizePirlaBoughtItems,
           customizeGonduBoughtItems, justFinishedASkillGame, justFinishedANewSkillGame,
           starGainedForSkillGame, justFinishedAJamGame, userTotalStars, boughtKelvaroStoreItems,
           collectedKeys, animatedKeys, kelvaroGamesPlayed, kelvaroWorldsPlayed, lastSaveTime,
           lastRemoteSaveTime, userIsDebugger, userIsTester, openingScreenShown, useDoReMi,
           settingsScreenShown, kelvaroTokens, kelvaroTokensInit, kelvaroTokensSpent, difficulty, inputMethod,
           muteBackgroundSound, currentCourse, userEmail, localeSetting, currentPerformSceneIndex,
           hasGivenReviewOrFeedabck, planetsUserData, savedStars, userLocaleSetting, justFinishedCourse,
           tokenBook, copyId, syncedChoices, resetTime, erased, resets, pictureInstructions, isRewardPaid,
           thingsHere, earlierCopyId)
};

/// Counts the player's stars anew on the way.
PlayerData ConvertToOldPlayerData(const UData& user, PData& player);
/// The player has no id: whoever read the record knows whose it is.
std::pair<UData, PData> ConvertFromOldPlayerData(PlayerData data);

/// The cloud's node of an account.
struct FirebaseOldUserData {
    engine::TextOrNone name, email, accountType;
    engine::TextOrNone ownerId;  // of the players, where that is another account
    engine::TextOrNone provider, providerUID, userType;
    bool isSchoolAccount = false, isFamilyAccount = false;
    std::optional<PlayerData> userData;  // another app's
    std::optional<PlayerData> userData_fablink;

    FIELDS(name, email, accountType, ownerId, provider, providerUID, userType, isSchoolAccount,
           isFamilyAccount, userData, userData_fablink)
};

}  // namespace Kelvaro
