#pragma once

#include <vector>

#include "courses/content/KelvaroCourseList.h"
#include "courses/map/MapGuide.h"
#include "courses/map/MapManagerScript.h"
#include "courses/map/reading/DropDownCourseName.h"
#include "engine/animation/Animator.h"
#include "engine/ui/forms/ProgressBar.h"
#include "engine/ui/forms/ScrollView.h"

namespace Kelvaro {

/// What a map has in the reading app: the title opens a list of the other courses, a finished one has a
/// button to the next, and the child's own painting may be the background. It needs a `SceneHelper` beside
/// it.
class UpdateMapsForKelvaroReading : public engine::Component {
public:
    using Courses = std::vector<engine::Ref<KelvaroCourseSO>>;

    /// Before the avatar, which tells of that button.
    static constexpr int ORDER_EXECUTION = -100;

    engine::Ref<MapManagerScript> mapManagerScript;
    engine::Ref<MapGuide> guide;
    engine::Ref<engine::Label> mapName;
    engine::Ref<engine::Image> courseIcon, trophyImage;
    engine::Ref<engine::ProgressBar> kelvaroStarProgressBar;
    engine::Ref<engine::SceneObject> bookCase;  // with a `BookCaseTrophy` for each course
    /// The pictures of the player's setting, where the map shows them.
    engine::Ref<engine::SceneObject> settingsListenAndRead, settingsListenOnly, settingsReadOnly;

    // The painting.

    engine::Ref<engine::Image> backgroundImage;
    engine::Ref<engine::SceneObject> scenery;  // makes way for it
    engine::Ref<engine::SceneObject> SeePaintingBtn;

    // The other courses.

    engine::Ref<KelvaroCourseList> courseList;           // the start screen's
    Courses kelvaroCoursesLearn, kelvaroCoursesPlay;     // its courses, by their tag
    engine::Ref<DropDownCourseName> dropDownCourseName;  // hidden; the rows are copies beside it
    engine::Ref<engine::Animator> courseDropDownAnimator;
    engine::Ref<engine::ScrollView> dropDownList;
    engine::Ref<engine::Label> learnPlayTitle;
    engine::Color dropDownActiveCourseNameColor;
    engine::Ref<engine::SceneObject> nextLevel;  // the button to the next course
    engine::Ref<engine::Image> nextCourseIcon;
    engine::Ref<engine::SceneObject> nextCourseLock;

    void dragCourseDropDown();
    void changeBetweenLearnAndPlay();
    void goToCourse(const DropDownCourseName& row);
    void goToNextCourse();

    void onStart() override;
    void onFrame() override;

    FIELDS(mapManagerScript, guide, mapName, courseIcon, trophyImage, kelvaroStarProgressBar, bookCase,
           settingsListenAndRead, settingsListenOnly, settingsReadOnly, backgroundImage, scenery,
           SeePaintingBtn, courseList, dropDownCourseName, courseDropDownAnimator, dropDownList,
           learnPlayTitle, dropDownActiveCourseNameColor, nextLevel, nextCourseIcon, nextCourseLock)
    OPERATIONS(dragCourseDropDown, changeBetweenLearnAndPlay, goToNextCourse)

private:
    KelvaroCourseSO& course() const { return *mapManagerScript->kelvaroCourse; }
    void updateMap();
    void updateSettingsImage();
    void changeBGToUserBG();
    void updateTrophy();

    void updateDropDownContent();
    void UpdateDropDown();
    void addRow(KelvaroCourseSO& listed, int place);
    void updateNextCourse();
    KelvaroCourseSO* nextCourse() const;
    bool isLocked(const KelvaroCourseSO& other) const;
    void open(const KelvaroCourseSO& other, engine::SceneObject& lock);

    bool showsPlayList_ = false;
    bool dropDownActive = false;
};

}  // namespace Kelvaro
