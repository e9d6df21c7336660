#include "app/GameManagerScript.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Graphics.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/painting/PaintSurface.h"
#include "playerdata/UserManagerScript.h"
#include "wordgames/painting/EarlierPaintings.h"
#include "wordgames/painting/PaintingFile.h"

namespace Kelvaro {

using namespace engine;

/// Each time its object is shown, keeps the sheet as the player's painting of the course, and hides the
/// object again. A sheet with nothing on it takes the painting away; one that nobody has touched changes
/// nothing. The camera beside it stands where the main one does.
class TakeScreenshot : public Component {
public:
    Ref<Canvas> canvas;
    Ref<PaintSurface> sheet;
    bool isForBin = false;  // keeps it among the earlier ones, before a new sheet is taken
    Event<> onSaved, onFailed;

    void onEnable() override {
        if (!sheet->isChanged())
            finish(true);
        else if (sheet->isBlank())
            finish(isForBin || takePaintingAway());
        else
            run(save(RenderCamera()));
    }

    FIELDS(canvas, sheet, isForBin, onSaved, onFailed)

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

    /// What the bin took is among the earlier ones already, unless the disk was full.
    static bool takePaintingAway() {
        const bool isSafe = files().exists(earlier().latest()) || earlier().addPresent();
        return isSafe && files().remove(paintingFile(title(), maker()));
    }

    static std::string title() {
        const auto game = GameManagerScript::instance;
        return game && game->kelvaroCourse ? game->kelvaroCourse->title : "TestingCourse";
    }
    static std::string maker() {
        const auto user = UserManagerScript::instance;
        return user ? user->whoPlays().maker() : "";
    }
    static EarlierPaintings earlier() { return {title(), maker()}; }

    Routine save(Bitmap picture) {
        if (isForBin) {
            const std::size_t mark = std::hash<std::string_view>()(
                {reinterpret_cast<const char*>(picture.pixels.data()), picture.pixels.size()});
            if (std::exchange(taken_, mark) == mark) co_return finish(true);  // had back meanwhile
            earlier().makeRoom();
        }
        const std::string kept = isForBin ? earlier().latest() : paintingFile(title(), maker());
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

    std::size_t taken_ = 0;  // tells what the bin has taken last
};
REGISTER(TakeScreenshot);

}  // namespace Kelvaro
