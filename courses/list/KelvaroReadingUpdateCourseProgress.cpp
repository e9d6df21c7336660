#include "courses/content/CourseProgress.h"
#include "courses/list/KelvaroCourse.h"
#include "engine/ui/forms/ProgressBar.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

/// The card of a reading course shows its stars before the first is won, and as a bar too.
class KelvaroReadingUpdateCourseProgress : public engine::Component {
public:
    engine::Ref<KelvaroCourse> kelvaroCourse;
    engine::Ref<engine::Label> progressText;  // its parent is the badge
    engine::Ref<engine::ProgressBar> progressBar;

    void updateProgress() {
        const auto user = UserManagerScript::instance;
        if (!user) return;
        const CourseProgress progress(*kelvaroCourse->kelvaroCourse, user->pdata());
        progressText->text = progress.starsText();
        progressBar->value = progress.share();
        progressText->object().parent()->show();
    }

    FIELDS(kelvaroCourse, progressText, progressBar)
    OPERATIONS(updateProgress)
};
REGISTER(KelvaroReadingUpdateCourseProgress);

}  // namespace Kelvaro
