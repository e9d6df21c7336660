/*
 * Converts ticks and a pitch line into a world rectangle and draws it as a rounded box. Bounds,
 * the test for having passed and the drawing all go through the subclass's area(), so they agree
 * on one shape at any moment.
 */
#include "playalong/karaoke/KaraokeBar.h"

#include "engine/graphics/Painter.h"

namespace Kelvaro::Notation {

engine::Rect KaraokeBar::areaOf(long ticksOn, long ticksOff, int lineBase) const {
    NotationController& view = *notationController;
    // These bounds leave scrolling out; how far the content has moved against its panel is added
    // to x below.
    const Bounds atRest = view.CalculateKaroakeBoundsFromTicks(double(ticksOn), double(ticksOff));
    const float scrolled = view.scrollPanel->scrollerContent->transform.position().x -
                           view.scrollPanel->transform().position().x;
    const float height = view.StaffLineHeight();
    return {{atRest.min().x + scrolled, view.NotePositionHeightFromLineBase(lineBase) - height / 2},
            {atRest.size().x, height}};
}

Bounds KaraokeBar::localBounds() const {
    const engine::Rect all = area();
    Bounds bounds{transform().toLocal(Vec3(all.min, 0))};
    bounds.enclose(transform().toLocal(Vec3(all.max(), 0)));
    return bounds;
}

bool KaraokeBar::hasPassed() const {
    return area().max().x < notationController->backgroundPanelBounds.min().x;
}

void KaraokeBar::drawBar(engine::Painter& painter, const Color& paint, engine::BoxLook look) const {
    const engine::Rect all = area();
    // The rectangle is already in world coordinates, so the matrix is the identity.
    const engine::Mat4 inWorld{1};
    if (!painter.sees(inWorld, all)) return;
    // Half the shorter side, so that a very short bar does not get corners larger than itself.
    look.cornerRadius = std::min(all.size.x, all.size.y) / 2;
    painter.box(inWorld, all, paint, look);
}

}  // namespace Kelvaro::Notation
