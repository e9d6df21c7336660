#include "app/GameManagerScript.h"
#include "engine/ui/painting/PaintSurface.h"
#include "playerdata/UserManagerScript.h"
#include "wordgames/painting/PaintingFile.h"

namespace Kelvaro {

/// Lays the chosen course's line drawing on the surface beside it, over what the player has painted before.
class ColoringPage : public engine::Component {
public:
    void onStart() override {
        const auto game = GameManagerScript::instance;
        if (!game || !game->kelvaroCourse) return;
        const KelvaroCourseSO& course = *game->kelvaroCourse;
        auto& surface = *get<engine::PaintSurface>();
        if (const auto earlier = loadPainting(course.title, game->userManagerScript->lpdata.playerId))
            surface.beginWith(*earlier);
        if (const auto lines = loadLineDrawing(course.iD())) surface.setOutline(*lines);
    }
};
REGISTER(ColoringPage);

}  // namespace Kelvaro
