/*
 * Turns the current visit into the place where a play's result, stars and tokens are kept. `find`
 * comes first and makes sure that the game and the user manager exist, since the other methods use
 * the latter unchecked. `finish` stores a whole result at once, while `keepStars` may be called
 * again and again in one play and remembers in `Play` what it has done. Both pass news and tokens
 * on through `noteNews` and `reward`.
 */
#include "courses/content/SelectedLevel.h"

#include "app/GameManagerScript.h"
#include "courses/content/LevelReward.h"
#include "engine/core/Log.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

namespace {

/// News from here that the map hasn't shown yet stays news.
void noteNews(const SelectedLevel& level, PData& player, bool isNew) {
    const bool isWaiting = LevelReward::isWaiting(player, level.mapName);
    player.SetJustFinishedNewSkillGame(isNew || (isWaiting && player.justFinishedANewSkillGame));
}

/// `isMore`: beyond what this play has left before.
void reward(const SelectedLevel& level, PData& player, int stars, bool isMore) {
    isMore ? LevelReward::raise(player, stars) : LevelReward::leave(player, level.mapName, stars);
    // The tokens are in the record already, so this only takes back the word that would wait for
    // the map.
    if (level.isPaidAtOnce) LevelReward::finish(player);
}

}  // namespace

std::optional<SelectedLevel> SelectedLevel::find() {
    const auto& game = GameManagerScript::instance;
    if (!game || !UserManagerScript::instance) return std::nullopt;
    const LevelVisit& visit = game->currentVisit();
    if (!visit.keepsProgress()) return std::nullopt;
    return SelectedLevel{visit.selectedMapName, visit.kelvaroCourse ? visit.kelvaroCourse->title : "",
                         visit.selectedLevelNr, visit.isPaidAtOnce};
}

const JLevelProgress* SelectedLevel::storedResult() const {
    return UserManagerScript::instance->pdata().TryGetJLevelProgress(mapName, levelNr);
}

void SelectedLevel::finish(const JLevelProgress& result, int starsWon) const {
    UserManagerScript& user = *UserManagerScript::instance;
    PData& player = user.pdata();
    // Both are read before anything is stored, because the new result and the raised top level
    // would change the answers.
    const bool isHighest = player.GetTopLevelNr(mapName) <= levelNr;
    const bool hadStars = player.GetLevelStars(mapName, levelNr).any();
    if (player.SetJLevelProgress(mapName, levelNr, result))
        engine::logInfo("Successful Save: {0} {1}", mapName, levelNr);
    else
        engine::logError("Failed Save");
    // Comes before `reward`, which marks a reward of this map as waiting; after that, an old flag
    // would pass for news still to be shown.
    noteNews(*this, player, isHighest || (!hadStars && starsWon > 0));
    reward(*this, player, starsWon, /*isMore=*/false);
    if (isHighest) player.SetTopLevelNr(mapName, levelNr + 1);
    user.SaveAllData(/*refresh=*/false);
}

void SelectedLevel::keepStars(int stars, Play& play) const {
    const auto keep = [&](PData& player) {
        player.SetupLevelGroupSavedStars(mapName);  // a map without a course hasn't
        const bool isHighest = player.GetTopLevelNr(mapName) == levelNr;
        const int saved = player.GetLevelGroupSavedStars(mapName, levelNr);
        // Once true it stays so: the first call may raise the top level, and the next would no
        // longer find this level the highest.
        play.isNew |= isHighest || (saved == 0 && stars > 0);
        noteNews(*this, player, play.isNew);
        if (isHighest) player.SetTopLevelNr(mapName, levelNr + 1);
        if (stars <= saved) return;
        player.SetLevelGroupSavedStars(mapName, levelNr, stars);
        // With 1 star saved, reaching 2 calls `leave` with 1 and pays 20 tokens; reaching 3 later
        // in the same play calls `raise` with 1 and pays 10.
        reward(*this, player, stars - saved, /*isMore=*/std::exchange(play.isRewarded, true));
    };
    UserManagerScript::instance->SavePlayerProgress(
        keep, {"topLevel", "justFinishedANewSkillGame", "savedStars", "starGainedForSkillGame"},
        /*refresh=*/false);
}

}  // namespace Kelvaro
