#include "app/GameManagerScript.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Graphics.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/painting/PaintSurface.h"
#include "playerdata/UserManagerScript.h"
#include "shared/PaintingFile.h"

namespace Kelvaro {

using namespace engine;

/// Each time its object is shown, keeps the sheet as the player's painting of the course, and hides the
/// object again. A sheet with nothing on it takes the painting away; one that nobody has touched changes
/// nothing. The camera beside it stands where the main one does.
class TakeScreenshot : public Component {
public:
    Ref<Canvas> canvas;
    Ref<PaintSurface> sheet;
    Event<> onSaved, onFailed;

    void onEnable() override {
        if (!sheet->isTouched())
            finish(true);
        else if (sheet->isBlank())
            finish(bool(files().remove(file())));
        else
            run(save(RenderCamera()));
    }

    FIELDS(canvas, sheet, onSaved, onFailed)

private:
    /// In the sheet's own shape: a window of another one shows only a part of it.
    Bitmap RenderCamera() {
        Camera& cam = *get<Camera>();
        cam.textureSize = sheet->resolution;
        const Ref<Camera> usual = std::exchange(canvas->camera, &cam);
        canvas->layOut();
        cam.render();
        canvas->camera = usual;
        canvas->layOut();
        return cam.read();
    }

    static std::string file() {
        const auto game = GameManagerScript::instance;
        const auto user = UserManagerScript::instance;
        return paintingFile(game && game->kelvaroCourse ? game->kelvaroCourse->title : "TestingCourse",
                            user ? user->whoPlays().maker() : "");
    }

    Routine save(Bitmap picture) {
        const std::string kept = file();
        const Task<Outcome> writing = files().writeLater(kept, [picture = std::move(picture)] {
            const auto png = encodePng(picture, /*withAlpha=*/true);
            return std::string(png.begin(), png.end());
        });
        co_await until([writing] { return writing.isFinished(); });
        const bool isSaved = writing.isDone() && writing.result();
        if (isSaved) logInfo("Painted scene saved to: {0}", (files().folder() / kept).string());
        finish(isSaved);
    }

    void finish(bool isSaved) {
        if (!isSaved) logError("The painting can't be saved");
        isSaved ? onSaved() : onFailed();
        object().hide();
    }
};
REGISTER(TakeScreenshot);

}  // namespace Kelvaro
