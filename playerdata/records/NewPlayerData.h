#pragma once

#include "engine/core/Contains.h"
#include "playerdata/records/PlayerFields.h"

namespace Kelvaro {

/// What is known of one player. Nothing here saves; see `UserManagerScript::SavePlayerProgress`.
struct NewPlayerData : PlayerFields {
    engine::TextOrNone localPlayerId;
    int totalStars = 0;  // as last counted

    /// With an id of its own, and no progress.
    static NewPlayerData createNewPlayer();
    /// Takes all but the id, and brings what an older version wrote up to date.
    void loadValuesForPlayer_Internal(NewPlayerData dataIn);

    // Courses and levels.

    /// Adds what the course lacks; never changes what it has.
    void SetupCourse(const std::string& courseId);
    bool HasSetupCourse(const std::string& courseId) const;
    /// Those that have star flags.
    Ids FindStartedCourses() const;
    int GetCurrentLevelNr(const std::string& courseId) const { return currentLevel.getOr(courseId, -1); }
    void SetCurrentLevelNr(const std::string& courseId, int value) { currentLevel[courseId] = value; }
    int GetTopLevelNr(const std::string& courseId) const { return topLevel.getOr(courseId, 0); }
    /// Also to a lower one.
    void SetTopLevelNr(const std::string& courseId, int value) { topLevel[courseId] = value; }

    // The stars of music courses.

    bool HasLevelGroupSavedStars(const std::string& courseId) const { return savedStars.get(courseId); }
    void SetupLevelGroupSavedStars(const std::string& courseId);
    /// The stars of each level; empty for a course that isn't set up.
    Numbers TryGetLevelGroupSavedStarsList(const std::string& courseId) const;
    std::optional<int> TryGetLevelGroupSavedStars(const std::string& courseId, int levelNr) const;
    int GetLevelGroupSavedStars(const std::string& courseId, int levelNr) const;
    /// Whether the level has that many now. Its course has to be set up.
    bool SetLevelGroupSavedStars(const std::string& courseId, int levelNr, int starCount);
    int CountLevelGroupSavedStars(const std::string& courseId) const;

    // The results of reading courses. What these point at may move when another result is stored.

    const DictionaryJLevelProgress* TryGetJLevelProgresses(const std::string& courseId) const;
    const JLevelProgress* TryGetJLevelProgress(const std::string& courseId, int levelNr) const;
    std::optional<int> TryGetJLevelProgressStarCount(const std::string& courseId, int levelNr) const;
    /// Takes the place of the level's result, better or not, and gets today's date if it has none.
    /// False for a level below 0.
    bool SetJLevelProgress(const std::string& courseId, int levelNr, JLevelProgress levelProgress);

    // The stars of any kind of level, from whichever of the two records it writes.

    LevelStars GetLevelStars(const std::string& courseId, int levelNr) const;
    /// Of the reading courses. Those of the music courses count on their own maps.
    int CalculateTotalStars() const;
    /// The same, and keeps it as `totalStars`.
    int GetTotalStars() { return totalStars = CalculateTotalStars(); }
    /// Stars of any course, or tokens.
    bool hasWon() const;

    // Lists that hold each id once. Adding and removing tell whether they changed anything.

    bool HasPlayedKelvaroGame(const std::string& name) const {
        return engine::contains(kelvaroGamesPlayed, name);
    }
    bool AddPlayedKelvaroGame(const std::string& name) { return add(kelvaroGamesPlayed, name); }
    int GetKelvaroGamesPlayedCount() const { return int(kelvaroGamesPlayed.size()); }

    bool HasPlayedKelvaroWorld(const std::string& name) const {
        return engine::contains(kelvaroWorldsPlayed, name);
    }
    bool AddPlayedKelvaroWorld(const std::string& name) { return add(kelvaroWorldsPlayed, name); }
    int GetKelvaroWorldsPlayedCount() const { return int(kelvaroWorldsPlayed.size()); }

    bool HasBoughtKelvaroStoreItem(const std::string& id) const {
        return engine::contains(boughtKelvaroStoreItems, id);
    }
    bool AddBoughtKelvaroStoreItem(const std::string& id) { return add(boughtKelvaroStoreItems, id); }

    bool HasCollectedKey(const std::string& keyId) const { return engine::contains(collectedKeys, keyId); }
    bool AddCollectedKey(const std::string& keyId) { return add(collectedKeys, keyId); }
    bool RemoveCollectedKey(const std::string& keyId) { return std::erase(collectedKeys, keyId) > 0; }
    int GetCollectedKeysCount() const { return int(collectedKeys.size()); }
    void ResetCollectedKeys() { collectedKeys.clear(); }

    bool HasAnimatedKey(const std::string& keyId) const { return engine::contains(animatedKeys, keyId); }
    bool AddAnimatedKey(const std::string& keyId) { return add(animatedKeys, keyId); }
    bool RemoveAnimatedKey(const std::string& keyId) { return std::erase(animatedKeys, keyId) > 0; }
    int GetAnimatedKeysCount() const { return int(animatedKeys.size()); }
    void ResetAnimatedKeys() { animatedKeys.clear(); }

    int GetPlanetsIntUserdata(const std::string& key) const { return planetsUserData.getOr(key, 0); }
    void SetPlanetsIntUserdata(const std::string& key, int value) { planetsUserData[key] = value; }

    // Single values.

    void SetLocalPlayerId(const std::string& playerId) { localPlayerId = playerId; }
    void SetStudentsName(const std::string& name) { studentsName = name; }
    void SetStudentsAge(int age) { studentsAge = age; }
    void SetStudentsIconColor(const std::string& color) { studentsIconColor = color; }
    void SetDifficulty(int value) { difficulty = value; }
    void SetInputMethod(int method) { inputMethod = method; }
    void SetPictureInstructions(int way) { pictureInstructions = way; }
    void SetMuteBackgroundSound(bool mute) { muteBackgroundSound = mute; }
    void SetHasGivenReviewOrFeedback(bool hasGiven) { hasGivenReviewOrFeedabck = hasGiven; }
    void SetStarGainedForSkillGame(int stars) { starGainedForSkillGame = stars; }
    void SetJustFinishedSkillGame(bool finished) { justFinishedASkillGame = finished; }
    void SetJustFinishedNewSkillGame(bool finished) { justFinishedANewSkillGame = finished; }
    void SetJustFinishedJamGame(bool finished) { justFinishedAJamGame = finished; }
    void SetSettingsScreenShown(bool shown) { settingsScreenShown = shown; }
    void SetLocaleSetting(const std::string& setting) { localeSetting = setting; }
    void SetKelvaroTokens(int tokens) { kelvaroTokens = tokens; }
    void SetKelvaroTokensSpent(int tokens) { kelvaroTokensSpent = tokens; }
    void SetCurrentCourse(int nr) { currentCourse = nr; }
    /// Until the stars are counted again.
    void SetTotalStarsDirect(int stars) { totalStars = stars; }
    void SetLastSaveTime(std::optional<engine::DateTime> time) { lastSaveTime = time; }
    void SetLastRemoteSaveTime(std::optional<engine::DateTime> time) { lastRemoteSaveTime = time; }

private:
    static bool add(Ids& ids, const std::string& id);
};

using PData = NewPlayerData;

}  // namespace Kelvaro
