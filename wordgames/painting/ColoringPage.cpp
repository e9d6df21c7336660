#include "app/GameManagerScript.h"
#include "engine/core/Time.h"
#include "engine/files/Files.h"
#include "engine/ui/painting/PaintSurface.h"
#include "playerdata/UserManagerScript.h"
#include "wordgames/painting/EarlierPaintings.h"
#include "wordgames/painting/PaintingFile.h"

namespace Kelvaro {

/// Lays the chosen course's line drawing on the surface beside it, over what the player has painted before,
/// and has what is painted kept whenever the child rests.
class ColoringPage : public engine::Component {
public:
    engine::Ref<engine::SceneObject> keeper;  // with a `TakeScreenshot`

    void onStart() override {
        auto& surface = *get<engine::PaintSurface>();
        surface.onStrokeBegan.connect(*this, [this] {
            hasPainted_ = true;
            choose();
            beginToChange();
        });
        surface.onStepFinished.connect(*this, [this, &surface] {
            choose();
            beginToChange();
            constexpr float rest = 1.5f;  // seconds
            cancelCalls();
            if (earlier_ && !surface.isChanged()) return earlier_->putFoundBack();
            callLater(&ColoringPage::keep, rest);
        });
        const auto game = GameManagerScript::instance;
        if (!game || !game->kelvaroCourse) return;
        const KelvaroCourseSO& course = *game->kelvaroCourse;
        const std::string maker = game->userManagerScript->whoPlays().maker();
        earlier_.emplace(course.title, maker);
        atFirst_ = engine::files().read(paintingFile(course.title, maker));
        if (const auto painting = loadPainting(course.title, maker)) surface.beginWith(*painting);
        if (const auto lines = loadLineDrawing(course.iD())) surface.setOutline(*lines);
    }
    void onAppQuit() override { keep(); }

    void keep() {
        keeper->hide();  // it may still be waiting for the disk
        keeper->show();
    }

    /// Once nothing is left to undo, unless somebody has begun to paint on what is there: who taps undo once
    /// too often keeps their painting. Nor does a double tap pass over one.
    void showEarlier() {
        constexpr double pause = 1;  // seconds
        auto& surface = *get<engine::PaintSurface>();
        if (!earlier_ || engine::Time::now - shownAt_ < pause || (hasPainted_ && !surface.isBlank())) return;
        const auto painting = earlier_->bringBack();
        if (!painting) return;
        surface.beginWith(*painting);
        shownAt_ = engine::Time::now;
        isLooking_ = true;
    }
    /// By the tick, or by painting on it.
    void choose() { isLooking_ = false; }

    /// Whoever only took the arrow for the way back finds what was there, if anything was.
    void onDestroy() override {
        if (isLooking_ && atFirst_) earlier_->putBack(atFirst_);
    }

    FIELDS(keeper)
    OPERATIONS(keep, showEarlier, choose)

private:
    /// The painting as this visit found it can be had back on another day.
    void beginToChange() {
        if (earlier_ && !std::exchange(isFoundKept_, true)) earlier_->addFound();
    }

    std::optional<EarlierPaintings> earlier_;
    std::optional<std::string> atFirst_;
    bool hasPainted_ = false, isFoundKept_ = false;
    bool isLooking_ = false;  // at an earlier one
    double shownAt_ = -1;
};
REGISTER(ColoringPage);

}  // namespace Kelvaro
