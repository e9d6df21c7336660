/*
 * Builds the row of cards and gates once, then brings it up to date when the list is enabled, the
 * player's progress changes or a gate has swung open. Each update walks the row from left to
 * right, hands every card the access that the gates before it leave, and then lets at most one
 * card beckon. A place is an index among the row's children, gates included, and serves scrolling,
 * the stored current course and the search for the next one alike. Cards send their refused taps
 * back here to be answered by voice.
 */
#include "courses/list/KelvaroCourses.h"

#include "app/GameManagerScript.h"
#include "courses/content/CourseProgress.h"
#include "courses/list/CoursesLock.h"
#include "courses/list/KelvaroCourse.h"
#include "courses/list/KelvaroSongTagFilter.h"
#include "engine/audio/Audio.h"
#include "engine/audio/ClipVoice.h"
#include "engine/core/Log.h"
#include "engine/files/Settings.h"
#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

REGISTER(KelvaroCourses);

void KelvaroCourses::onCreate() {
    if (courseList) kelvaroCourses = courseList->courses;
    scrollRect = object().getBelow<engine::ScrollView>(/*inactiveToo=*/true);
    UpdateCourses();
    if (const auto game = GameManagerScript::instance)
        game->onProgressChanged.connect(*this, [this] {
            // Progress can change while the list is hidden; that update can be skipped, because
            // onEnable makes it later.
            if (isActiveAndEnabled()) checkAllCoursesAndLocks();
        });
}

void KelvaroCourses::onStart() {
    if (!UserManagerScript::instance) return;
    scrollToCourseNr(currentPlace());
    updateUserStatus();
}

void KelvaroCourses::onFrame() {
    // Checked in each frame, so that a finger and a running glide don't pull the row in two
    // directions.
    if (engine::input().isTouching()) scrolling_.stop();
    constexpr float nearlyThere = 0.01f;
    const bool fits = scrollRect->visibleShare(0) >= 1;
    const float position = scrollRect->horizontalPosition();
    // A position of 0.005 counts as the left end and hides this button. Without the margin, a row
    // that rests a hair away from its end would keep it. A row that fits as a whole shows neither
    // button.
    if (previousButton) previousButton->setActive(!fits && position > nearlyThere);
    if (nextButton) nextButton->setActive(!fits && position < 1 - nearlyThere);
}

// The row

/// What the scene itself has put into the row comes after them.
void KelvaroCourses::UpdateCourses() {
    for (int place = 0; place < std::ssize(kelvaroCourses); ++place) {
        KelvaroCourseSO& course = *kelvaroCourses[place];
        if (course.isACourseLock)
            addGate(course);
        else
            engine::Ref(kelvaroCourseTemplate->make(coursesParentGO.get()).get<KelvaroCourse>())
                ->updateKelvaroCourse(course, *this);
        // Whichever branch ran, the new object is the last child. Moving it to its place pushes
        // the scene's own objects to the right and makes its index in the row equal to that in
        // kelvaroCourses.
        coursesParentGO->children().back()->setSiblingIndex(place);
    }
    if (!camerasParent) return;
    for (const auto& camera : camerasParent->children()) camera->hide();
}

void KelvaroCourses::addGate(KelvaroCourseSO& gateAsset) {
    const engine::Ref gate = kelvaroLockTemplate->make(coursesParentGO.get()).get<CoursesLock>();
    gate->updateLock(gateAsset, *this);
    gate->onSwungOpen.connect(*this, [this] {
        // Now that the gate is no longer being unlocked, this turns the cards behind it from
        // Unlocking to Open, which plays their animation, unless another gate still holds them
        // back.
        checkAllCoursesAndLocks();
        voice->sayNext(gateOpenedSpeech);
        onGateOpened();
    });
}

std::vector<KelvaroCourse*> KelvaroCourses::cards() const {
    // Inactive cards count too, as a tag filter hides cards without taking them out of the row.
    return coursesParentGO->getAll<KelvaroCourse>(/*inactiveToo=*/true);
}

void KelvaroCourses::checkAllCoursesAndLocks() {
    // Access only gets stricter along the row, which relies on the order of the enum's values. A
    // card, a gate being unlocked, a card, a locked gate and a card give Open, Unlocking and
    // Locked; a later gate that is being unlocked can't soften Locked.
    auto access = KelvaroCourse::Access::Open;
    for (const auto& child : coursesParentGO->children()) {
        if (auto* card = child->get<KelvaroCourse>()) card->show(access);
        auto* gate = child->get<CoursesLock>();
        if (!gate) continue;
        // Has to come before the flag is read, which holds only the result of the last check.
        gate->checkIfUserHasUnlockedLocks();
        if (gate->thisGateIsLocked)
            access = KelvaroCourse::Access::Locked;
        else if (gate->isBeingUnlocked())
            access = std::max(access, KelvaroCourse::Access::Unlocking);
    }
    // Comes last, since invitesToPlay reads the access that show has just stored.
    pointOutNextCourse();
}

int KelvaroCourses::currentPlace() const {
    if (ownsCurrentCourse) return UserManagerScript::instance ? userManager().pdata().currentCourse : 0;
    const auto game = GameManagerScript::instance;
    for (const KelvaroCourse* card : cards())
        if (game && card->kelvaroCourse.get() == game->kelvaroCourse.get())
            return card->object().siblingIndex();
    return 0;
}

/// The one that was chosen last, or the next one after it that has something left to do.
void KelvaroCourses::pointOutNextCourse() {
    const int current = currentPlace();
    auto inTurn = cards();
    // Turns the order so that the search starts at the current place and wraps round: cards at 0,
    // 1, 3 and 4 with 3 as current become 3, 4, 0, 1. Being stable, it keeps left to right within
    // both parts.
    std::ranges::stable_partition(inTurn,
                                  [&](auto* card) { return card->object().siblingIndex() >= current; });
    const auto next = std::ranges::find_if(inTurn, &KelvaroCourse::invitesToPlay);
    // Every card is told, so that the one that beckoned before stops.
    for (auto* card : inTurn) card->beckon(next != inTurn.end() && card == *next);
}

void KelvaroCourses::scrollToCourseNr(int courseNr, float scrollTime) {
    selectedCourse = courseNr;
    scrolling_.stop();
    // With 5 children the last place is 4, and place 2 scrolls to 0.5. lastPlace is at least 1, so
    // a row with a single child doesn't divide by zero.
    const float position = float(courseNr) / float(lastPlace());
    if (scrollTime <= 0) return scrollRect->setHorizontalPosition(position);
    scrolling_ = engine::tween(*scrollRect)
                     .value(scrollRect->horizontalPosition(), position, scrollTime,
                            [view = scrollRect](float share) { view->setHorizontalPosition(share); })
                     .ease(engine::Ease::InOutSine);
}

/// From where the row is, as a finger may have moved it since.
void KelvaroCourses::step(int by) {
    constexpr float glide = 0.3f;  // seconds
    // Rounded to the nearest place: with 5 children a position of 0.6 gives 2.4, so place 2, and a
    // step forward leads to 3.
    const int place = int(std::lround(scrollRect->horizontalPosition() * float(lastPlace())));
    scrollToCourseNr(std::clamp(place + by, 0, lastPlace()), glide);
}

/// Once on each device: the progress in the courses before the first closed gate.
void KelvaroCourses::updateUserStatus() const {
    constexpr const char* reportedKey = "True";
    const auto game = GameManagerScript::instance;
    // Without a game the flag stays unset, so a later start tries again.
    if (!game || engine::settings().flag(reportedKey)) return;
    for (const auto& course : kelvaroCourses) {
        if (!course->isACourseLock) {
            engine::logInfo("Report User Progress In course:{0}", course->iD());
            game->reportUserProgressInMap(*course);
        } else if (!CourseProgress(*course, game->userManagerScript->pdata()).hasAllKeys()) {
            break;
        }
    }
    // Set even when a closed gate ended the loop, so the courses behind that gate aren't reported
    // from here later.
    engine::settings().setFlag(reportedKey, true);
}

void KelvaroCourses::showAll() {
    // Goes through the button for all cards, so that the buttons show the new choice as well. If
    // this row has none, nothing changes.
    for (auto* filter : engine::world().findAll<KelvaroSongTagFilter>())
        if (filter->GOWithSongs == coursesParentGO && filter->showsAll()) return filter->filterNow();
}

// Speaking

bool KelvaroCourses::leaveFor(const KelvaroCourseSO& course) {
    // Tests and sets in one step; the flag is never taken back, so one list lets a single
    // departure through.
    if (std::exchange(isLeaving_, true)) return false;
    voice->hush();
    // Not through the voice, which ends with this scene.
    if (course.spokenTitle)
        engine::audio().mixer.add(
            std::make_shared<engine::ClipVoice>(course.spokenTitle, engine::ClipVoice::Settings{}),
            engine::AudioGroup::Speech);
    return true;
}

void KelvaroCourses::tellWhereTheKeyIs() {
    const auto all = cards();
    // The leftmost card with an uncollected key, whichever card was tapped.
    const auto card = std::ranges::find_if(all, &KelvaroCourse::holdsMissingKey);
    if (card == all.end()) return;
    // A card that a tag filter has hidden must be back before it can wave or be scrolled to.
    if (!(*card)->object().isActive()) showAll();
    (*card)->waveKey();
    // A glide still under way would carry the row off again.
    scrolling_.stop();
    scrollRect->reveal(*(*card)->get<engine::Box>());
    // However often a child taps, the sentence is heard to its end.
    if (voice->isSaying(keyHint)) return;
    voice->say(keyHint);
    voice->sayNext((*card)->kelvaroCourse->spokenTitle);
    run(waveKeyAfterHint(*card));
}

engine::Routine KelvaroCourses::waveKeyAfterHint(engine::Ref<KelvaroCourse> card) {
    // Waits for the hint alone, so the second wave comes as the course's title follows.
    co_await engine::until([this] { return !voice->isSaying(keyHint); });
    card->waveKey();
}

}  // namespace Kelvaro
