/*
 * Collects marks in world space and paints them as boxes. Gizmos::draw asks marks() for a new list
 * each time it draws, so the marks follow the scene without any stored state. NotationGizmos fills
 * the list from the NotationController above it, through one helper for each kind of mark, and
 * BoundsGizmos from the measured bounds of its parent.
 */
#include "spare/Gizmos.h"

#include <array>
#include <numbers>

#include "engine/graphics/Painter.h"
#include "engine/graphics/shapes/BoxLook.h"
#include "notation/Measuring.h"
#include "playalong/NotationController.h"

namespace Kelvaro::Notation {

REGISTER(NotationGizmos);
REGISTER(BoundsGizmos);

namespace {

constexpr Color yellow{1, 235 / 255.f, 4 / 255.f, 1}, magenta{1, 0, 1, 1}, red{1, 0, 0, 1}, blue{0, 0, 1, 1};
constexpr std::array gizColors{yellow, magenta, Color{0, 1, 0, 1}, Color{0, 1, 1, 1}};
constexpr int ticksBetweenDots = 64;

// The place is a square around the center; draw rounds its corners by the same radius, which makes
// it a circle.
Gizmos::Mark dot(Vec3 center, float radius, Color color) { return {{center, Vec3(radius)}, color, true}; }

/// A line for each sixteenth note; they grow through two beats.
void OnDrawGizmosMeasureTicks(const NotationController& view, Gizmos::Marks& marks) {
    if (!view.scrollPanel) return;
    const engine::Transform& content = view.scrollPanel->scrollerContent->transform;
    const float middle = view.scrollStartPos->transform().position().y;
    // A line every 120 ticks, up to the end of the piece, but never more than 1000 of them.
    for (int i = 0; i < 1000 && float(120 * i) <= view.totalTicks; ++i) {
        // Ticks give a place within the scrolled content, so the lines move along with it.
        const float x = content.toWorld(view.CalculateLocalPositionFromTicks(120 * i)).x;
        marks.push_back(
            {Bounds::between({x - 0.01f, middle - 2, 0}, {x + 0.01f, middle + 2 + 0.2f * (i % 8), 0}),
             gizColors[i % gizColors.size()]});
    }
}

void OnDrawGizmosNotationBallsPath(const NotationController& view, Gizmos::Marks& marks) {
    using enum NotationTiming::TimeNodeAlignX;
    for (int ticks = 0; float(ticks) < view.totalTicks; ticks += ticksBetweenDots) {
        const auto [from, to, share] = view.IndexNodeBetweenTicks(ticks);
        // Without a node on both sides there is no arc to follow; the path ends here, and the dots
        // made so far remain.
        if (!from || !to) return;
        const Vec3 start = view.GetTimeNodePos(*from, LEFT), end = view.GetTimeNodePos(*to, LEFT);
        // The share says how far the tick lies between the two nodes, and so where on the arc its
        // dot goes.
        marks.push_back(dot(NotationHelper::Parabola(start, end, 0.25f, share), 0.1f, yellow));
    }
}

void OnDrawGizmosOfHitWindow(const NotationController& view, Gizmos::Marks& marks) {
    if (!view.notationHitWindow || view.totalTicks <= 0) return;
    const auto mark = [&](double ticks, float radius, Color color) {
        marks.push_back(dot(view.CalculateHitWindowPositionFromTicks(ticks), radius, color));
    };
    for (int ticks = 0; float(ticks) < view.totalTicks; ticks += ticksBetweenDots) mark(ticks, 0.1f, yellow);
    for (const auto& timeNode : view.timeNodes) mark(double(timeNode->absoluteTicks()), 0.2f, red);
    // Added last and so painted over the other dots: the present position, from whichever source
    // the view uses.
    mark(view.useMidiPosition ? view.positionTicks : view.hitWindowPositionTicks, 0.2f, blue);
}

}  // namespace

void Gizmos::draw(engine::Painter& painter) {
    for (const Mark& mark : marks()) {
        const engine::BoxLook look{.isFilled = mark.isFilled,
                                   .cornerRadius = mark.isRound ? mark.place.extents.x : 0,
                                   .borderWidth = mark.isFilled ? 0 : 0.03f,
                                   .borderColor = mark.color};
        // Places are in the world already, hence the identity matrix; their z is dropped.
        painter.box(engine::Mat4(1), {Vec2(mark.place.min()), Vec2(mark.place.size())}, mark.color, look);
    }
}

Gizmos::Marks NotationGizmos::marks() const {
    const auto* view = object().getAbove<NotationController>();
    Marks marks;
    // The helpers read the view's ticks and nodes, so nothing is marked before it has loaded.
    if (!view || !view->loaded) return marks;
    if (showsView) {
        marks.push_back(dot(view->scrollStartPos->transform().position(), 0.1f, magenta));
        OnDrawGizmosMeasureTicks(*view, marks);
        OnDrawGizmosNotationBallsPath(*view, marks);
    }
    if (showsHitWindow) OnDrawGizmosOfHitWindow(*view, marks);
    return marks;
}

Gizmos::Marks BoundsGizmos::marks() const {
    const Bounds box = NotationHelper::estimateGameObjectBounds(*object().parent(), true);
    // With extents of 3 and 4 the radius is 4, while a corner is 5 away. The outer circle, at
    // about 5.66, takes in the corners too.
    const float radius = std::max({box.extents.x, box.extents.y, box.extents.z});
    return {{{box.center, Vec3(radius)}, red, true, false},
            {{box.center, box.extents / 2.f}, red, false, false},
            {{box.center, Vec3(std::numbers::sqrt2_v<float> * radius)}, magenta, true, false}};
}

}  // namespace Kelvaro::Notation
