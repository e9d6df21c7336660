/*
 * Runs a gate in the row of courses, with one lock for each level of its course. `updateLock` has
 * to come first: it sets the course, the list and the width, and makes the locks that `showLocks`
 * later finds by position. `checkIfUserHasUnlockedLocks` then compares them with the player's keys
 * and hides the gate, shows it shut or starts its opening. `stage_` keeps later checks from
 * disturbing an opening, and `leaveRow` finally closes the gap.
 */
#include "courses/list/CoursesLock.h"

#include "courses/content/CourseProgress.h"
#include "courses/list/KelvaroCourses.h"
#include "engine/animation/Animator.h"
#include "engine/core/Log.h"
#include "engine/ui/Box.h"
#include "engine/ui/Image.h"
#include "engine/ui/Row.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using engine::Animator;

REGISTER(CoursesLock);

void CoursesLock::updateLock(KelvaroCourseSO& gateAsset, KelvaroCourses& list) {
    kelvaroCourseLock = &gateAsset;
    list_ = &list;
    // Kept because `leaveRow` shrinks the box and `showGate` has to restore it.
    width_ = get<engine::Box>()->size.x;
    object().name = gateAsset.iD();
    for (const auto& key : gateAsset.levels) {
        const engine::Ref picture =
            engine::Ref(lockTemplate->make(locksParent.get()).child("key"))->get<engine::Image>();
        picture->picture = key->keySVGAsset;
        // A key colour with no opacity counts as not set.
        picture->color = key->keyColor.a > 0 ? key->keyColor : gateAsset.frameColor;
    }
}

void CoursesLock::checkIfUserHasUnlockedLocks() {
    const auto user = UserManagerScript::instance;
    if (!user) return;
    const bool isIgnored = areGatesIgnored(*user);
    thisGateIsLocked = !isIgnored && !CourseProgress(*kelvaroCourseLock, user->pdata()).hasAllKeys();
    // A gate already on its way open is left to finish; one that is locked goes on and is set back
    // by `showGate`.
    if (!thisGateIsLocked && stage_ != Stage::AtRest) return;
    if (isIgnored) return object().hide();

    const bool hasNewKey = showLocks();
    // With all keys there and none of them new, the opening has been seen before.
    if (!thisGateIsLocked && !hasNewKey) return object().hide();
    showGate();
    if (hasNewKey) callLater(&CoursesLock::scrollToLock, 0.5f);
    if (thisGateIsLocked) return;
    engine::logInfo("CoursesLock.checkIfUserHasUnlockedLocks - Gate Animator Enabled");
    // Only after `showGate`, which sets the stage and the flag back.
    stage_ = Stage::Unlocking;
    get<Animator>()->setFlag("GateStart", true);
}

bool CoursesLock::showLocks() {
    UserManagerScript& user = *UserManagerScript::instance;
    bool hasNewKey = false;
    for (int i = 0; i < locksParent->childCount(); ++i) {
        // Lock and level share an index, so `locksParent` may hold nothing but the locks, in the
        // order they were made.
        const std::string& keyID = kelvaroCourseLock->levels[std::size_t(i)]->keyID;
        const bool isCollected = user.pdata().HasCollectedKey(keyID);
        const bool isGone = isCollected && user.pdata().HasAnimatedKey(keyID);
        engine::SceneObject& lock = *locksParent->child(i);
        lock.setActive(!isGone);
        if (isGone) continue;
        lock.get<Animator>()->play(isCollected ? "open" : "shut");
        if (!isCollected) continue;
        // Noted as soon as the lock starts to open, so the next check hides it. Of three keys, one
        // seen, one new and one missing, the first is hidden, the second opens, the third stays
        // shut, and the result is true.
        user.SavePlayerData([&](PData& player) { player.AddAnimatedKey(keyID); }, {"animatedKeys"}, false);
        hasNewKey = true;
    }
    return hasNewKey;
}

/// Also in the middle of opening: another player may have taken over.
void CoursesLock::showGate() {
    stage_ = Stage::AtRest;
    // A shrinking still under way would go on narrowing the box and hide the gate at its end.
    leaving_.stop();
    object().show();
    get<engine::Box>()->size.x = width_;
    get<Animator>()->setFlag("GateStart", false);
}

void CoursesLock::knock() {
    if (!thisGateIsLocked) return;
    onRefused();
    list_->tellWhereTheKeyIs();
}

void CoursesLock::scrollToLock() { list_->scrollToCourseNr(object().siblingIndex(), 1.5f); }

void CoursesLock::swingOpen() {
    stage_ = Stage::SwungOpen;
    onSwungOpen();
}

/// The cards on both sides move up to each other.
void CoursesLock::leaveRow() {
    const auto* row = object().getAbove<engine::Row>();
    // The width ends below zero to swallow one gap. With a spacing of 20, a gate of width 0 would
    // still leave 40 between its neighbours; at -20 it leaves 20, so nothing jumps when it is
    // hidden.
    const float spareGap = row ? row->spacing : 0;
    leaving_ =
        engine::tween(*this)
            .value(width_, -spareGap, 0.7f, [this](float width) { get<engine::Box>()->size.x = width; })
            .ease(engine::Ease::InOutSine)
            .then([this] { object().hide(); });
}

}  // namespace Kelvaro
