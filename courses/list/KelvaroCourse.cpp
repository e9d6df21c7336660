/*
 * Fills in the card of one course and keeps it in step with the player. updateKelvaroCourse has to
 * run first, as it stores the course and the list that the other methods use. After that the list
 * calls show with the access its gates leave, and the lock, stars, play button and key are redrawn
 * from the player's record. A tap either asks the list to explain a refusal or stores the start of
 * the course and loads its scene; the access kept from the last show helps to decide which.
 */
#include "courses/list/KelvaroCourse.h"

#include <array>

#include "app/GameManagerScript.h"
#include "app/localization/KelvaroLocalizedText.h"
#include "app/outside/KelvaroAnalytics.h"
#include "app/road/Refusal.h"
#include "courses/content/CourseProgress.h"
#include "courses/list/CourseImage.h"
#include "courses/list/KelvaroCourses.h"
#include "courses/list/KelvaroSongTagFilter.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using KAmplitude = KelvaroAnalytics::KAmplitude;

REGISTER(KelvaroCourse);

namespace {

/// How many stars of all courses together each skill level asks for.
constexpr std::array skillLevelStarLock{0, 0, 15, 30, 45, 60, 75, 90, 105, 120, 135, 150, 175, 190, 205, 220};

/// Without a user manager, one who has played nothing.
const PData& player() {
    // Static, because the function returns a reference; a local record would be gone before the
    // caller reads it.
    static const PData nobody;
    return UserManagerScript::instance ? UserManagerScript::instance->pdata() : nobody;
}

bool isKey(const engine::Ref<KelvaroLevelSO>& level) {
    return level && level->levelType == SharedUtil::LevelTypeEnum::typeKeyReward;
}

/// On its path, or in its menu of categories.
KelvaroCourseSO::Levels keysOf(const KelvaroCourseSO& course) {
    // A copy, so that adding the jam key and erasing the other levels leaves the course itself
    // untouched. An empty jamKey drops out too, as isKey tests for null first.
    KelvaroCourseSO::Levels keys = course.levels;
    keys.push_back(course.jamKey);
    std::erase_if(keys, std::not_fn(isKey));
    return keys;
}

}  // namespace

void KelvaroCourse::updateKelvaroCourse(KelvaroCourseSO& course, KelvaroCourses& list) {
    kelvaroCourse = &course;
    list_ = &list;
    object().name = course.iD();
    const std::string& title = course.fault.empty() ? course.title : course.iD();
    const std::string& above = switchTitles ? course.undertitle : title;
    const std::string& below = switchTitles ? title : course.undertitle;
    // Each text is passed as its own translation key, whereas a tag has a separate one.
    KelvaroLocalizedText::write(*courseName, above, above);
    KelvaroLocalizedText::write(*courseSubTitle, below, below);
    icon->picture = course.icon;
    icon->setEnabled(bool(course.icon));
    background->picture = course.background;
    background->setEnabled(bool(course.background));
    frame->color = course.frameColor;
    thumbnail->film(course.cameraName);
    newLabel->setActive(course.newSong);
    updateTags();
}

// Each call adds badges to those already there, so this belongs to the setup of a card and not to
// show.
void KelvaroCourse::updateTags() {
    for (const auto& tag : kelvaroCourse->kelvaroSongTags)
        engine::Ref(tagTemplate->make(tags.get()).get<KelvaroSongTagFilter>())->setAsTag(*tag);
}

// What depends on the player

void KelvaroCourse::show(Access access) {
    // The old access is swapped out first, so the animation plays only on the step from Unlocking
    // to Open. A card that goes straight from Locked to Open changes without it.
    if (std::exchange(access_, access) == Access::Unlocking && access == Access::Open)
        animator->playFromStart("unlocked");
    const bool looksLocked = access != Access::Open;
    lockSVGImage->setActive(looksLocked);
    // showStarLock stands first because it also updates the star badge; the other way round, a
    // locked card would skip the call and keep an old badge. Too few stars make the card grey but
    // don't stop it from being chosen.
    const bool isGrey = showStarLock() || looksLocked;
    const std::array<engine::Graphic*, 4> picture{frame.get(), background.get(), icon.get(),
                                                  thumbnail->get<engine::Graphic>()};
    for (auto* part : picture) part->tint = isGrey ? engine::Color{0.5f, 0.5f, 0.5f, 1} : engine::Color{};
    showPlayButton();
    showPlayerProgress();
    updateKey();
}

void KelvaroCourse::showPlayButton() {
    playButton->setActive(access_ == Access::Open || comesSoon());
    playButtonImage->setActive(!comesSoon());
    playButtonText->text = comesSoon() ? "SOON" : "";
}

void KelvaroCourse::showPlayerProgress() {
    const CourseProgress progress(*kelvaroCourse, player());
    starProgressText->text = progress.starsText();
    starProgressText->object().parent()->setActive(progress.earnedStars() > 0 && !comesSoon());
    // Raised after the badge is set, so that a listener can still change it, for instance to show
    // it at zero stars.
    if (!comesSoon()) onProgressShown();
}

bool KelvaroCourse::showStarLock() {
    // A skill level with the number 3 asks for 30 stars: with 29 the star lock shows, with 30 it
    // is gone. The table has 16 entries, so numbers above 15 use the last one, 220.
    const auto skill = std::min(std::size_t(kelvaroCourse->skillLevel), skillLevelStarLock.size() - 1);
    const int limit = skillLevelStarLock[skill];
    const bool lacksStars = player().CalculateTotalStars() < limit;
    starLockText->text = std::to_string(limit);
    starLock->setActive(lacksStars);
    return lacksStars;
}

void KelvaroCourse::updateKey() {
    // Each key overwrites the one before, so of several keys the last gives the picture, collected
    // or not. A key colour with an alpha of 0 leaves the colour as it was.
    for (const auto& level : keysOf(*kelvaroCourse)) {
        keySVGImage->picture = level->keySVGAsset;
        if (level->keyColor.a > 0) keySVGImage->color = level->keyColor;
    }
    keySVGImage->object().parent()->setActive(holdsMissingKey());
}

bool KelvaroCourse::holdsMissingKey() const {
    return std::ranges::any_of(keysOf(*kelvaroCourse),
                               [](const auto& key) { return !player().HasCollectedKey(key->keyID); });
}

bool KelvaroCourse::invitesToPlay() const {
    // A finished course still invites while a key in it is uncollected.
    if (access_ != Access::Open || comesSoon()) return false;
    return holdsMissingKey() || !CourseProgress(*kelvaroCourse, player()).isFinished();
}

// Choosing it

void KelvaroCourse::selectKelvaroCourse() {
    // Refusals come before anything is stored or reported. A course that comes soon says so even
    // when it is also behind a locked gate.
    if (!courseIsSelectable()) {
        onRefused();
        return comesSoon() ? list_->tellItComesSoon() : list_->tellWhereTheKeyIs();
    }
    if (!kelvaroCourse->fault.empty()) return refuse(kelvaroCourse->fault, AfterRefusal::StaysHere);
    const auto game = GameManagerScript::instance;
    // leaveFor agrees once, so a second tap on this or another card ends here. The game is tested
    // first, because without it the list would be marked as leaving and turn down later taps.
    if (!game || !list_->leaveFor(*kelvaroCourse)) return;
    for (const char* event : {"App Screen Open", "Course Start"})
        KAmplitude::logEvent(event, {{"Screen Type", "Course"}, {"Screen Name", kelvaroCourse->title}});
    setupCourseInPlayerProfile();
    // The stored place counts gates as well as cards, just as currentPlace and the scrolling do.
    if (list_->ownsCurrentCourse)
        game->userManagerScript->SavePlayerProgress(
            [this](PData& record) { record.SetCurrentCourse(object().siblingIndex()); }, {"currentCourse"},
            false);
    game->loadSpecificLevelThroughLoadingScene(kelvaroCourse->scene,
                                               engine::ScreenOrientation::LandscapeLeft);
}

void KelvaroCourse::setupCourseInPlayerProfile() const {
    // A course that is already set up is neither saved nor reported as started again.
    if (player().HasSetupCourse(kelvaroCourse->iD())) return;
    UserManagerScript::instance->SavePlayerProgress(
        [this](PData& record) { record.SetupCourse(kelvaroCourse->iD()); },
        {"savedStars", "topLevel", "currentLevel"}, false);
    GameManagerScript::instance->reportCourseStart(*kelvaroCourse);
}

void KelvaroCourse::debugFinishAllLevels() {
    auto finish = [this](PData& record) {
        const std::string& id = kelvaroCourse->iD();
        const int levelCount = int(kelvaroCourse->levels.size());
        record.SetupCourse(id);
        for (int levelNr = 0; levelNr < levelCount; ++levelNr)
            record.SetLevelGroupSavedStars(id, levelNr, CourseProgress::starsPerLevel);
        // One past the last level number: with 5 levels, 0 to 4 get their stars and the top level
        // becomes 5.
        record.SetTopLevelNr(id, levelCount);
    };
    if (const auto user = UserManagerScript::instance)
        user->SavePlayerProgress(finish, {"savedStars", "topLevel"}, /*refresh=*/true);
}

}  // namespace Kelvaro
