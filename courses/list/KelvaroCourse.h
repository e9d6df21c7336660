#pragma once

#include <memory>

#include "courses/content/KelvaroCourseSO.h"
#include "engine/animation/Animator.h"
#include "engine/core/Event.h"
#include "engine/scene/Template.h"
#include "engine/text/Label.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

class CourseImage;
class KelvaroCourses;

/// The card of one course in the list. "templates/start/CourseCard.json" has all its parts.
class KelvaroCourse : public engine::Component {
public:
    /// What the gates before it make of it; each is stricter than the one before.
    enum class Access {
        Open,
        Unlocking,  // it can be chosen, but looks locked until the gate has swung open
        Locked,
    };

    engine::Ref<KelvaroCourseSO> kelvaroCourse;
    bool switchTitles = false;  // title and subtitle change places

    engine::Ref<engine::Label> courseName, courseSubTitle;
    engine::Ref<engine::Image> icon, background;
    engine::Ref<engine::Graphic> frame;
    engine::Ref<CourseImage> thumbnail;  // over those, where a camera films the course
    engine::Ref<engine::SceneObject> playButton, playButtonImage;
    engine::Ref<engine::Label> playButtonText;    // in place of the image, for a course that comes soon
    engine::Ref<engine::Label> starProgressText;  // its parent is the badge
    engine::Ref<engine::SceneObject> starLock;
    engine::Ref<engine::Label> starLockText;
    engine::Ref<engine::Image> keySVGImage;  // its parent is the badge
    engine::Ref<engine::SceneObject> lockSVGImage, newLabel, tags;
    std::shared_ptr<engine::Template> tagTemplate;
    engine::Ref<engine::Animator> animator;

    engine::Event<> onProgressShown;
    engine::Event<> onRefused;  // it was tapped, and can't be chosen

    void updateKelvaroCourse(KelvaroCourseSO& course, KelvaroCourses& list);
    /// Brings all that depends on the player up to date.
    void show(Access access);
    /// Opens the course's map, or says why not.
    void selectKelvaroCourse();

    bool courseIsSelectable() const { return access_ != Access::Locked && !comesSoon(); }
    /// The key to a gate is still to be found in it.
    bool holdsMissingKey() const;
    /// It is open, and something in it is left to do.
    bool invitesToPlay() const;
    /// Draws the eye, or stops that.
    void beckon(bool isNext) { animator->setFlag("Beckons", isNext); }
    void waveKey() { animator->playFromStart("waveKey"); }

    /// For developers: three stars for every level.
    void debugFinishAllLevels();

    FIELDS(switchTitles, courseName, courseSubTitle, icon, background, frame, thumbnail, playButton,
           playButtonImage, playButtonText, starProgressText, starLock, starLockText, keySVGImage,
           lockSVGImage, newLabel, tags, tagTemplate, animator, onProgressShown, onRefused)
    OPERATIONS(selectKelvaroCourse, debugFinishAllLevels)

private:
    bool comesSoon() const { return kelvaroCourse->skillLevel > KelvaroCourseSO::KelvaroSkillLevel::Level10; }
    void updateTags();
    void showPlayButton();
    void showPlayerProgress();
    /// Whether it is shown.
    bool showStarLock();
    void updateKey();
    void setupCourseInPlayerProfile() const;

    engine::Ref<KelvaroCourses> list_;
    Access access_ = Access::Open;
};

}  // namespace Kelvaro
