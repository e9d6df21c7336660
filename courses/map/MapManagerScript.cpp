/*
 * Runs a map from its opening to the walk to the next level. On creation it settles which level
 * stays chosen and builds the nodes; `start` then sets title and music and, a frame later, shows a
 * waiting reward, walks on after a jam or returns to the category menu. The player data carries
 * the last level's result here, and its flags are cleared once they have been used. What comes
 * next is worked out by `nextToPlay` whenever it is needed, from stars, top level and collected
 * keys or from the state of the nodes.
 */
#include "courses/map/MapManagerScript.h"

#include "app/GameManagerScript.h"
#include "app/localization/KelvaroLocalizedText.h"
#include "app/outside/KelvaroAnalytics.h"
#include "app/road/SceneManager.h"
#include "courses/content/CourseProgress.h"
#include "courses/content/LevelReward.h"
#include "courses/map/PlayerIconMovementScript.h"
#include "courses/map/categories/SkillGameMenu.h"
#include "courses/rewards/KelvaroToken.h"
#include "courses/rewards/RewardAnimationScript.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Log.h"
#include "engine/files/Settings.h"
#include "engine/ui/Focus.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;
using Report = KelvaroAnalytics::KAmplitude;

REGISTER(MapManagerScript);

namespace {

constexpr auto walkOn = &MapManagerScript::moveToNextLocationAfterAJamAndUnlockWindowPresentation;

GameManagerScript& game() { return *GameManagerScript::instance; }

}  // namespace

// Progress is kept under this name: the course's id, or the enum's name on a map without a course.
std::string MapManagerScript::mapName() const {
    return kelvaroCourse ? kelvaroCourse->iD() : std::string(EnumNames<KelvaroMapNames>::of(kelvaroMapName));
}

// Opening

void MapManagerScript::onCreate() {
    // Back from one of its levels, that stays the chosen one.
    if (game().selectedMapName != mapName() || !game().currentVisit().keepsProgress()) leaveLevel();
    // The tune is only set here. Whether it is heard is decided in `start`, by the band and the
    // mute setting.
    if (kelvaroCourse) {
        get<AudioSource>()->clip = kelvaroCourse->themeSong;
        noteCourseStart();
    }
    SetupKelvaroCourse();
}

// This visit names the course, map and scene but no level, so none stays chosen.
void MapManagerScript::leaveLevel() {
    game().visit({.kelvaroCourse = kelvaroCourse,
                  .selectedMapName = mapName(),
                  .mapScene = SceneManagement::SceneManager::GetActiveScene()});
}

void MapManagerScript::noteCourseStart() {
    PData& player = userManager().pdata();
    // Saved stars for this map mark the course as begun, so the level is set to 0 and the start
    // reported only the first time.
    if (player.HasLevelGroupSavedStars(mapName())) return;
    player.SetupLevelGroupSavedStars(mapName());
    player.SetCurrentLevelNr(mapName(), 0);
    userManager().SavePlayerProgress(nullptr, {"savedStars", "topLevel", "currentLevel"}, false);
    game().reportCourseStart(*kelvaroCourse);
}

void MapManagerScript::onEnable() { userManager().AddSceneType(UserManagerScript::MAP); }

void MapManagerScript::onDisable() {
    // The manager may be gone before the map is.
    if (UserManagerScript::instance) userManager().RemoveSceneType(UserManagerScript::MAP);
}

Routine MapManagerScript::start() {
    game().goToSpecificLevel.clear();
    showTitle();
    // Where musicians play, the recorded tune doesn't.
    if (kelvaroCourse && band_.start(kelvaroCourse->mapMidiAsset)) get<AudioSource>()->clip = nullptr;
    UpdateMusicStatus();
    if (skillGameGUI) openCategoryMenu();
    // Has to run before the reward: it reads the stars gained, which `showReward` sets back to 0,
    // and the flags that are cleared before the avatar walks on.
    prepareArrival();
    co_await nextFrame();
    // A waiting reward goes before a finished jam, as its routine leads on by itself when the
    // reward is over.
    if (isRewardWaiting()) {
        showReward();
        walkingOn_ = run(waitAndMoveOn());
    } else if (userManager().pdata().justFinishedAJamGame) {
        callLater(walkOn, 1.5f);
    } else if (isInCategory() && !nextToPlay()) {
        NavigateBack();
    }
}

void MapManagerScript::showTitle() {
    if (!kelvaroCourse || !courseNameIndicator) return;
    courseNameIndicator->text = kelvaroCourse->title;
    auto* translated = courseNameIndicator->get<KelvaroLocalizedText>();
    if (!translated) return;
    const std::string& undertitle = kelvaroCourse->undertitle;
    // The translation is looked up by the undertitle, and by the title only where there is none.
    translated->translationKey = undertitle.empty() ? kelvaroCourse->title : undertitle;
    translated->updateText(true);
}

void MapManagerScript::OpenAllLevels() {
    for (const auto& node : nodes_) playerIcon->setLevelPlayable(*node);
}

// Arriving

void MapManagerScript::prepareArrival() {
    const PData& player = userManager().pdata();
    isBackFromNewLevel_ = player.justFinishedANewSkillGame || player.justFinishedAJamGame;
    // Already paid tokens are held back from the display, so that the reward animation can still
    // bring them in.
    if (isRewardWaiting() && player.isRewardPaid)
        rewardAnimationGO->holdTokensBack(player.starGainedForSkillGame);
}

std::optional<int> MapManagerScript::nextToPlay() const {
    // Days and categories open by rules of their own.
    if (!kelvaroCourse || useCatagories || PlayerIconMovementScript::IsCalendarScene()) {
        const auto waits = [](const auto& node) {
            return node->state() == LevelLocationScript::State::Playable && node->object().isActiveInTree();
        };
        // Nodes in a closed category, and those hidden for want of a level, are inactive and so
        // never the answer.
        const auto found = std::ranges::find_if(nodes_, waits);
        return found == nodes_.end() ? std::nullopt : std::optional((*found)->levelNr);
    }
    const PData& player = userManager().pdata();
    const auto& levels = kelvaroCourse->levels;
    // With every game done this is the size of the list, one past the last level.
    int next = CourseProgress(*kelvaroCourse, player).firstLevelToPlay().value_or(int(levels.size()));
    // A gift, card or key comes first as long as the top level hasn't passed it.
    const int top = std::max(player.GetTopLevelNr(mapName()), 0);
    // Steps back from the next game over gifts, cards and keys, down to the top level or the
    // nearest game. Take a game, a gift, a card and a game, with the last to be played: top level
    // 1 gives the gift at 1, top level 2 the card at 2. A missing level is stepped over but never
    // chosen.
    for (int before = next - 1; before >= top && !(levels[before] && levels[before]->givesStars()); --before)
        if (levels[before]) next = before;
    // Nothing is left past the end of the list, nor where the next one is a key that the player
    // already has.
    return next == std::ssize(levels) || playerIcon->isCollectedKey(next) ? std::nullopt
                                                                          : std::optional(next);
}

int MapManagerScript::placeToArriveAt() const {
    // The stored level can lie beyond the nodes of this map, so it is held to the last one.
    const int current = std::min(playerIcon->GetLevelGroupCurrentLevel(), int(nodes_.size()) - 1);
    // In these cases the avatar arrives where the player was, so that the reward is seen there and
    // the walk starts from there.
    if (useCatagories || isRewardWaiting() || userManager().pdata().justFinishedAJamGame) return current;
    return nextToPlay().value_or(current);
}

void MapManagerScript::raiseTopLevel() const {
    if (!kelvaroCourse || useCatagories || PlayerIconMovementScript::IsCalendarScene()) return;
    PData& player = userManager().pdata();
    // With all done the last level counts as reached: 9 in a course of ten. The top level is only
    // ever raised, never lowered.
    const int reached = nextToPlay().value_or(int(kelvaroCourse->levels.size()) - 1);
    if (player.GetTopLevelNr(mapName()) >= reached) return;
    logInfo("Fixing top level, new top level: {0}", reached);
    player.SetTopLevelNr(mapName(), reached);
}

// After a level

bool MapManagerScript::isRewardWaiting() const {
    return LevelReward::isWaiting(userManager().pdata(), mapName());
}

void MapManagerScript::showReward() {
    const PData& player = userManager().pdata();
    // Copied before `lateUpdateTotalStars` sets the stored count to 0, as the reports at the end
    // still need it.
    const int stars = std::clamp(player.starGainedForSkillGame, 0, CourseProgress::starsPerLevel);
    rewardAnimationGO->playRewardAnimation(player.GetTopLevelNr(mapName()), stars);
    rewardAnimationGO->object().show();
    lateUpdateTotalStars();
    Report::addUserProperty("Diamonds Total Earned", stars * KelvaroToken::worth);
    Report::addUserProperty("Stars Total", stars);
}

bool MapManagerScript::isRewarding() const {
    return rewardAnimationGO && rewardAnimationGO->object().isActive();
}

/// Nor does anything cover what the child has opened meanwhile.
Routine MapManagerScript::waitForReward() {
    co_await until([this] { return !isRewarding() && !focus().isWithinArea(); });
    checkIfWeShouldShowKelvaroReview();
    // Passes where there is no prompt or it wasn't shown; otherwise the avatar waits until it is
    // closed.
    co_await until([this] { return !kelvaroReview || !kelvaroReview->isActive(); });
}

Routine MapManagerScript::waitAndMoveOn() {
    co_await waitForReward();
    // A prize takes over from here, and this routine doesn't send the avatar on.
    if (prize) co_return prize->show();
    moveToNextLocationAfterAJamAndUnlockWindowPresentation();
}

// Walking on can be pending in two ways, as a delayed call and as the routine begun in `start`, so
// both are stopped.
void MapManagerScript::clearMapManagerInvokes() {
    cancelCalls();
    stop(walkingOn_);
}

/// The level's result is stored already, so counting anew takes in the stars just won.
void MapManagerScript::lateUpdateTotalStars() {
    const auto count = [](PData& player) {
        player.GetTotalStars();
        player.SetStarGainedForSkillGame(0);
        player.SetJustFinishedSkillGame(false);
    };
    userManager().SavePlayerProgress(
        count, {"userTotalStars", "starGainedForSkillGame", "justFinishedASkillGame"}, false);
}

void MapManagerScript::checkIfWeShouldShowKelvaroReview() {
    constexpr int leastStars = 7;
    constexpr const char* askedKey = "kelvaro_review";
    if (!kelvaroReview || !kelvaroCourse) return;
    if (userManager().IsSchoolAccount() || userManager().IsCurrentUserSkolonUser()) return;
    // Seven stars in this course are enough, six are not.
    if (CourseProgress(*kelvaroCourse, userManager().pdata()).earnedStars() < leastStars) return;
    if (userManager().pdata().hasGivenReviewOrFeedabck || game().kelvaroReviewShown) return;
    // The game manager's flag covers this run, the saved setting later ones. It is written as soon
    // as the prompt is shown, whether or not an answer follows.
    if (settings().number(askedKey) >= 1) return;
    game().kelvaroReviewShown = true;
    kelvaroReview->show();
    settings().setNumber(askedKey, 1);
    settings().save();
}

void MapManagerScript::moveToNextLocationAfterAJamAndUnlockWindowPresentation() {
    // Not from under the review prompt: the next node may be a card, which speaks and plays.
    if (kelvaroReview && kelvaroReview->isActive()) return callLater(walkOn, 0.5f);
    const auto next = nextToPlay();
    // Reported before the visit changes, while the game manager still holds the level just played.
    // With nothing left to play, no step is reported.
    if (next && isBackFromNewLevel_) reportStep();
    // A day's gift takes the other flag.
    PData& player = userManager().pdata();
    if (!PlayerIconMovementScript::IsCalendarScene()) player.SetJustFinishedNewSkillGame(false);
    player.SetJustFinishedJamGame(false);
    userManager().SavePlayerProgress(nullptr, {"justFinishedANewSkillGame", "justFinishedAJamGame"}, false);

    if (!playerIcon->object().isActive()) return;  // on an overview map
    // If the avatar stands on the next level already there is no walk, and `leadOn` gives the hint
    // instead.
    if (next && *next != playerIcon->currentLevel) return playerIcon->moveToLevel(*next);
    leadOn();
}

void MapManagerScript::leadOn() {
    // A category with nothing left goes back to the menu. Anywhere else the avatar stays and hints
    // at the next step.
    isInCategory() && !nextToPlay() ? NavigateBack() : playerIcon->hintNextStep();
}

void MapManagerScript::reportStep() const {
    const auto kind = EnumNames<SharedUtil::LevelTypeEnum>::of(game().selectedSkillGametype);
    Report::logEvent("Course Step Finish",
                     {{"Course Name", mapName()}, {"Step", game().selectedLevelNr}, {"Level Type", kind}});
    if (kelvaroCourse) game().reportUserProgressInMap(*kelvaroCourse);
}

// Music

void MapManagerScript::ToggleMuteUnmute() {
    // Saved first, because `UpdateMusicStatus` reads the setting back from the player data.
    userManager().SaveMuteBackgroundSound(!userManager().pdata().muteBackgroundSound);
    UpdateMusicStatus();
}

void MapManagerScript::UpdateMusicStatus() {
    const bool isMuted = userManager().pdata().muteBackgroundSound;
    isMuted ? MuteMusic() : UnMuteMusic();
    if (muteMusicGO) muteMusicGO->setActive(isMuted);
    if (musicGO) musicGO->setActive(!isMuted);
}

void MapManagerScript::MuteMusic() {
    band_.setMuted(true);
    get<AudioSource>()->pause();
}

void MapManagerScript::UnMuteMusic() {
    band_.setMuted(false);
    AudioSource& music = *get<AudioSource>();
    // `start` takes the clip away where the band plays, so the two are never heard together. A
    // tune already playing is left alone.
    if (music.clip && !music.isPlaying()) music.play();
}

}  // namespace Kelvaro
