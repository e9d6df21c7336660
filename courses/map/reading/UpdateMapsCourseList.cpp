// The ways from a reading map to the other courses: the drop-down and the button to the next one.

#include "app/localization/Worded.h"
#include "app/road/SceneHelper.h"
#include "courses/map/reading/UpdateMapsForKelvaroReading.h"
#include "engine/core/Contains.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"
#include "engine/ui/Button.h"
#include "engine/ui/Focus.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;

// The drop-down

void UpdateMapsForKelvaroReading::updateDropDownContent() {
    const auto isToLearn = [](const auto& tag) { return tag->tagName == "Learn"; };
    // A course tagged Learn goes there even if it is a course lock; the others are listed for play
    // unless they are one. The lists are added to and not cleared, so a second run would double
    // them.
    for (const auto& listed : courseList->courses)
        if (std::ranges::any_of(listed->kelvaroSongTags, isToLearn))
            kelvaroCoursesLearn.push_back(listed);
        else if (!listed->isACourseLock)
            kelvaroCoursesPlay.push_back(listed);
    // Opens on the learn list if this map's course is in it, otherwise on the play list.
    showsPlayList_ = !contains(kelvaroCoursesLearn, mapManagerScript->kelvaroCourse);
    UpdateDropDown();
}

void UpdateMapsForKelvaroReading::changeBetweenLearnAndPlay() {
    showsPlayList_ = !showsPlayList_;
    UpdateDropDown();
    guide->say(showsPlayList_ ? "play-list" : "learn-list");
}

void UpdateMapsForKelvaroReading::UpdateDropDown() {
    constexpr int mostRowsInView = 4;
    learnPlayTitle->text = showsPlayList_ ? worded("play", "Play") : worded("learn", "Learn");
    // The first child is the template that the rows are copied from, so the clearing stops at one.
    const SceneObject& rows = *dropDownCourseName->object().parent();
    while (rows.childCount() > 1) world().destroy(*rows.child(1));

    const Courses& listed = showsPlayList_ ? kelvaroCoursesPlay : kelvaroCoursesLearn;
    const int count = int(listed.size());
    dropDownList->setVerticalPosition(1);
    for (int i = 0; i < count; ++i) {
        addRow(*listed[i], i + 1);
        // Scrolls to the map's own course, from 1 at the top to 0 at the bottom: the third of five
        // gives 1 - 2/4 = 0.5. As i is above 0 here, count is at least 2 and the divisor isn't
        // zero.
        if (listed[i].get() == &course() && i > 0)
            dropDownList->setVerticalPosition(1 - float(i) / float(count - 1));
    }
    const float rowHeight = dropDownCourseName->get<Box>()->size.y;
    // Six rows get the height of four and have to be scrolled; two get the height of two.
    dropDownList->get<Box>()->size.y = rowHeight * float(std::min(count, mostRowsInView));
}

void UpdateMapsForKelvaroReading::addRow(KelvaroCourseSO& listed, int place) {
    auto& row = *world().copy(dropDownCourseName->object()).get<DropDownCourseName>();
    row.show(listed, place, CourseProgress(listed, UserManagerScript::instance->pdata()), isLocked(listed));
    if (&listed == &course()) row.courseName->color = dropDownActiveCourseNameColor;
    // The reference to the row lasts as long as the handler needs it, since the button sits on the
    // row's own object.
    row.get<Button>()->onClick.connect(*this, [this, &row] { goToCourse(row); });
}

void UpdateMapsForKelvaroReading::dragCourseDropDown() {
    dropDownActive = !dropDownActive;
    courseDropDownAnimator->setFlag("Active", dropDownActive);
    // Entering and leaving the focus must stay in pairs, so the flag changes nowhere but in this
    // toggle.
    if (!dropDownActive) return focus().leave(courseDropDownAnimator->object());
    focus().enter(courseDropDownAnimator->object());
    guide->say("courses");
}

void UpdateMapsForKelvaroReading::onFrame() {
    // The call is a toggle, so without the first test it could open a closed list.
    if (dropDownActive && focus().isAskedToLeave(courseDropDownAnimator->object())) dragCourseDropDown();
}

void UpdateMapsForKelvaroReading::goToCourse(const DropDownCourseName& row) {
    if (row.kelvaroCourseSO.get() == &course())
        dragCourseDropDown();
    else
        open(*row.kelvaroCourseSO, *row.lock);
}

// The next course

/// In the list that holds the map's own, whichever is shown; none after the last.
KelvaroCourseSO* UpdateMapsForKelvaroReading::nextCourse() const {
    // Looks for the course whose predecessor is this map's, hence the start at 1. The last of a
    // list, or a course in neither, gives null.
    for (const Courses* list : {&kelvaroCoursesLearn, &kelvaroCoursesPlay})
        for (std::size_t i = 1; i < list->size(); ++i)
            if ((*list)[i - 1].get() == &course()) return (*list)[i].get();
    return nullptr;
}

void UpdateMapsForKelvaroReading::updateNextCourse() {
    const KelvaroCourseSO* next = nextCourse();
    // With no next course, or with this one unfinished, the button is left as the scene has it.
    if (!next || !CourseProgress(course(), UserManagerScript::instance->pdata()).isFinished()) return;
    nextCourseIcon->picture = next->icon;
    nextCourseLock->setActive(isLocked(*next));
    nextLevel->show();
    if (!isLocked(*next)) guide->finished = "next-course";
}

void UpdateMapsForKelvaroReading::goToNextCourse() {
    if (const KelvaroCourseSO* next = nextCourse()) open(*next, *nextCourseLock);
}

// Leaving

bool UpdateMapsForKelvaroReading::isLocked(const KelvaroCourseSO& other) const {
    return isBehindClosedGate(other, courseList->courses, *UserManagerScript::instance);
}

void UpdateMapsForKelvaroReading::open(const KelvaroCourseSO& other, SceneObject& lock) {
    // The lock is worked out again at the tap, whatever the picture shows. For a refusal, the lock
    // object needs an Animator and an AudioSource.
    if (!isLocked(other)) return get<SceneHelper>()->ChangeSceneTo(other.scene);
    lock.get<Animator>()->playFromStart("wobble");
    lock.get<AudioSource>()->play();
    guide->say("gate");
}

}  // namespace Kelvaro
