#pragma once

#include <memory>
#include <vector>

#include "courses/content/KelvaroCourseList.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Template.h"
#include "engine/ui/forms/ScrollView.h"
#include "shared/Narrator.h"

namespace Kelvaro {

class KelvaroCourse;

/// The row of courses on the start screen. It makes a card for each course and a gate for each gate, keeps
/// them in step with the player's progress, and speaks for them.
class KelvaroCourses : public engine::Component {
public:
    std::vector<engine::Ref<KelvaroCourseSO>> kelvaroCourses;  // and gates, from left to right
    engine::Ref<KelvaroCourseList> courseList;                 // they are those of this, if there is one
    std::shared_ptr<engine::Template> kelvaroCourseTemplate, kelvaroLockTemplate;
    engine::Ref<engine::SceneObject> coursesParentGO;  // the scroll view's content: a row
    engine::Ref<engine::SceneObject> camerasParent;    // of those that film a card's picture; may be none
    engine::Ref<engine::SceneObject> previousButton, nextButton;  // hidden at the row's ends; may be none
    int selectedCourse = 0;                                       // the place that was last scrolled to
    /// The player's `currentCourse` is a place in one list only. Another opens at the course last visited.
    bool ownsCurrentCourse = true;

    engine::Ref<Narrator> voice;
    std::shared_ptr<engine::AudioClip> keyHint;  // the title of the course with the key follows it
    std::shared_ptr<engine::AudioClip> soonHint, gateOpenedSpeech;
    engine::Event<> onGateOpened;

    /// Every course behind a closed gate is locked.
    void checkAllCoursesAndLocks();
    /// Over that many seconds, or at once; a finger takes over.
    void scrollToCourseNr(int courseNr, float scrollTime = 0);
    void scrollToPreviousCourse() { step(-1); }
    void scrollToNextCourse() { step(1); }

    /// Says the course's title as the scene is left for it. False if another was quicker.
    bool leaveFor(const KelvaroCourseSO& course);
    /// Shows and says in which course the missing key is.
    void tellWhereTheKeyIs();
    void tellItComesSoon() { voice->say(soonHint); }

    void onCreate() override;
    void onEnable() override { checkAllCoursesAndLocks(); }
    void onStart() override;
    void onFrame() override;

    FIELDS(kelvaroCourses, courseList, kelvaroCourseTemplate, kelvaroLockTemplate, coursesParentGO,
           camerasParent, previousButton, nextButton, ownsCurrentCourse, voice, keyHint, soonHint,
           gateOpenedSpeech, onGateOpened)
    OPERATIONS(checkAllCoursesAndLocks, scrollToPreviousCourse, scrollToNextCourse)

private:
    void UpdateCourses();
    void addGate(KelvaroCourseSO& gateAsset);
    std::vector<KelvaroCourse*> cards() const;
    int currentPlace() const;
    int lastPlace() const { return std::max(coursesParentGO->childCount() - 1, 1); }
    void step(int by);
    void pointOutNextCourse();
    /// Whatever tag was chosen.
    void showAll();
    void updateUserStatus() const;
    engine::Routine waveKeyAfterHint(engine::Ref<KelvaroCourse> card);

    engine::Ref<engine::ScrollView> scrollRect;
    engine::Tween scrolling_;
    bool isLeaving_ = false;
};

}  // namespace Kelvaro
