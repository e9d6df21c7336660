#include "app/GameManagerScript.h"
#include "engine/files/Files.h"
#include "engine/ui/painting/PaintSurface.h"
#include "playerdata/UserManagerScript.h"
#include "shared/PaintingFile.h"

namespace Kelvaro {

/// Lays the chosen course's line drawing on the surface beside it, over what the player has painted before,
/// and has what is painted kept whenever the child rests.
class ColoringPage : public engine::Component {
public:
    engine::Ref<engine::SceneObject> keeper;  // with a `TakeScreenshot`

    void onStart() override {
        auto& surface = *get<engine::PaintSurface>();
        surface.onStepFinished.connect(*this, [this] {
            constexpr float rest = 1.5f;  // seconds
            cancelCalls();
            callLater(&ColoringPage::keep, rest);
        });
        const auto game = GameManagerScript::instance;
        if (!game || !game->kelvaroCourse) return;
        const KelvaroCourseSO& course = *game->kelvaroCourse;
        const std::string maker = game->userManagerScript->whoPlays().maker();
        const auto painting = loadPainting(course.title, maker);
        if (painting) surface.beginWith(*painting);
        if (const auto lines = loadLineDrawing(course.iD())) surface.setOutline(*lines);
        // Nothing but its lines was kept.
        if (painting && surface.isBlank()) engine::files().remove(paintingFile(course.title, maker));
    }
    /// No time passes behind another window, and the app may be ended there.
    void onAppPause(bool isPaused) override {
        if (isPaused) keep();
    }
    void onAppQuit() override { keep(); }

    FIELDS(keeper)

private:
    void keep() {
        keeper->hide();  // it may still be waiting for the disk
        keeper->show();
    }
};
REGISTER(ColoringPage);

}  // namespace Kelvaro
