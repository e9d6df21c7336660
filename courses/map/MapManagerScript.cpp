#include "courses/map/MapManagerScript.h"

#include "app/GameManagerScript.h"
#include "app/localization/KelvaroLocalizedText.h"
#include "app/outside/KelvaroAnalytics.h"
#include "app/road/SceneManager.h"
#include "courses/content/CourseProgress.h"
#include "courses/content/LevelReward.h"
#include "courses/map/PlayerIconMovementScript.h"
#include "courses/rewards/KelvaroToken.h"
#include "courses/rewards/RewardAnimationScript.h"
#include "engine/audio/AudioSource.h"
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

std::string MapManagerScript::mapName() const {
    return kelvaroCourse ? kelvaroCourse->iD() : std::string(EnumNames<KelvaroMapNames>::of(kelvaroMapName));
}

// Opening

void MapManagerScript::onCreate() {
    // Back from one of its levels, that stays the chosen one.
    if (game().selectedMapName != mapName() || !game().currentVisit().keepsProgress()) leaveLevel();
    if (kelvaroCourse) {
        get<AudioSource>()->clip = kelvaroCourse->themeSong;
        noteCourseStart();
    }
    SetupKelvaroCourse();
}

void MapManagerScript::leaveLevel() {
    game().visit({.kelvaroCourse = kelvaroCourse,
                  .selectedMapName = mapName(),
                  .mapScene = SceneManagement::SceneManager::GetActiveScene()});
}

void MapManagerScript::noteCourseStart() {
    PData& player = userManager().pdata();
    if (player.HasLevelGroupSavedStars(mapName())) return;
    player.SetupLevelGroupSavedStars(mapName());
    player.SetCurrentLevelNr(mapName(), 0);
    userManager().SavePlayerProgress(nullptr, {"savedStars", "topLevel", "currentLevel"}, false);
    game().reportCourseStart(*kelvaroCourse);
}

void MapManagerScript::onEnable() { userManager().AddSceneType(UserManagerScript::MAP); }

void MapManagerScript::onDisable() {
    if (UserManagerScript::instance) userManager().RemoveSceneType(UserManagerScript::MAP);
}

/// A reading map has seen to the reward by now, and cleared the player's flag.
Routine MapManagerScript::start() {
    game().goToSpecificLevel.clear();
    showTitle();
    // Where musicians play, the recorded tune doesn't.
    if (kelvaroCourse && band_.start(kelvaroCourse->mapMidiAsset)) get<AudioSource>()->clip = nullptr;
    UpdateMusicStatus();
    if (skillGameGUI) openCategoryMenu();
    if (const PData& player = userManager().pdata(); isRewardWaiting() && player.isRewardPaid)
        rewardAnimationGO->holdTokensBack(player.starGainedForSkillGame);
    co_await nextFrame();
    isBackFromLevel_ = isRewardWaiting();
    if (isBackFromLevel_) {
        showReward();
        walkingOn_ = run(waitAndMoveOn());
    } else if (userManager().pdata().justFinishedAJamGame) {
        callLater(walkOn, 1.5f);
    }
}

void MapManagerScript::showTitle() {
    if (!kelvaroCourse || !courseNameIndicator) return;
    courseNameIndicator->text = kelvaroCourse->title;
    auto* translated = courseNameIndicator->get<KelvaroLocalizedText>();
    if (!translated) return;
    const std::string& undertitle = kelvaroCourse->undertitle;
    translated->translationKey = undertitle.empty() ? kelvaroCourse->title : undertitle;
    translated->updateText(true);
}

void MapManagerScript::OpenAllLevels() {
    for (const auto& node : nodes_) playerIcon->setLevelPlayable(*node);
}

// After a level

bool MapManagerScript::isRewardWaiting() const {
    return LevelReward::isWaiting(userManager().pdata(), mapName());
}

void MapManagerScript::showReward() {
    const PData& player = userManager().pdata();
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
    co_await until([this] { return !kelvaroReview || !kelvaroReview->isActive(); });
}

Routine MapManagerScript::waitAndMoveOn() {
    co_await waitForReward();
    if (prize) co_return prize->show();
    moveToNextLocationAfterAJamAndUnlockWindowPresentation();
}

Routine MapManagerScript::waitAndWalkOn() {
    co_await waitForReward();
    // A key would take the child off the map after each level that is played once more.
    if (!playerIcon->isCollectedKey(rewardAnimationGO->levelToMoveTo)) rewardAnimationGO->goToNextNode();
}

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
    if (CourseProgress(*kelvaroCourse, userManager().pdata()).earnedStars() < leastStars) return;
    if (userManager().pdata().hasGivenReviewOrFeedabck || game().kelvaroReviewShown) return;
    if (settings().number(askedKey) >= 1) return;
    game().kelvaroReviewShown = true;
    kelvaroReview->show();
    settings().setNumber(askedKey, 1);
    settings().save();
}

/// An overview map shows no avatar, and a calendar's next day may be shut although this one is done.
bool MapManagerScript::canWalkTo(int levelNr) const {
    if (!playerIcon->object().isActive() || !playerIcon->isOnItsPath(levelNr)) return false;
    const bool isOpen = nodes_[levelNr]->state() != LevelLocationScript::State::Locked;
    // Categories are played side by side, so the top level says nothing of them.
    if (useCatagories) return isOpen && nodes_[levelNr]->object().isActiveInTree();
    return levelNr <= userManager().pdata().GetTopLevelNr(mapName()) &&
           (isOpen || !PlayerIconMovementScript::IsCalendarScene());
}

/// A day's gift takes the player's flag while the reward is still flying.
bool MapManagerScript::isBackFromNewDay() const {
    const PData& player = userManager().pdata();
    return PlayerIconMovementScript::IsCalendarScene() && isBackFromLevel_ &&
           !player.GetLevelStars(mapName(), player.GetCurrentLevelNr(mapName()) + 1).any();
}

void MapManagerScript::moveToNextLocationAfterAJamAndUnlockWindowPresentation() {
    // Not from under the review prompt: the next node may be a card, which speaks and plays.
    if (kelvaroReview && kelvaroReview->isActive()) return callLater(walkOn, 0.5f);
    PData& player = userManager().pdata();
    const int next = player.GetCurrentLevelNr(mapName()) + 1;
    const bool hasNews =
        player.justFinishedANewSkillGame || player.justFinishedAJamGame || isBackFromNewDay();
    if (hasNews && canWalkTo(next)) {
        const auto kind = EnumNames<SharedUtil::LevelTypeEnum>::of(game().selectedSkillGametype);
        Report::logEvent(
            "Course Step Finish",
            {{"Course Name", mapName()}, {"Step", game().selectedLevelNr}, {"Level Type", kind}});
        playerIcon->MoveToLocation(*nodes_[next]);
        if (!PlayerIconMovementScript::IsCalendarScene()) player.SetJustFinishedNewSkillGame(false);
        if (kelvaroCourse) game().reportUserProgressInMap(*kelvaroCourse);
    }
    player.SetJustFinishedJamGame(false);
    userManager().SavePlayerProgress(nullptr, {"justFinishedANewSkillGame", "justFinishedAJamGame"}, false);
}

// Music

void MapManagerScript::ToggleMuteUnmute() {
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
    if (music.clip && !music.isPlaying()) music.play();
}

}  // namespace Kelvaro
