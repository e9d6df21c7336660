/*
 * Draws the label with its selection and caret, moves it within the box around it, and translates
 * between points in the world and places in the text. What `marks` holds is given from outside and
 * read here against the present layout, so text and marks must be set together.
 */
#include "engine/ui/forms/FieldText.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/ui/Box.h"

namespace engine {

REGISTER(FieldText);

namespace {
constexpr float caretWidth = 3;  // canvas units
}

void FieldText::draw(Painter& painter) {
    const Mat4& place = transform().matrix();
    const float alpha = shownColor().a;
    auto paint = [&](const Rect& rect, const Color& tone) {
        // The label's own opacity counts too, so caret and selection fade along with the text.
        painter.quad({}, place, rect, tone.withAlpha(tone.a * alpha));
    };
    // The selection goes beneath the letters, underline and caret above them.
    for (const Rect& rect : layout().selection(marks.selectionBegin, marks.selectionEnd))
        paint(rect, selectionColor);
    Label::draw(painter);
    for (const Rect& rect : layout().selection(marks.composedBegin, marks.composedEnd))
        paint({rect.min, {rect.size.x, 2}}, color);
    if (!showsCaret) return;
    const Rect caret = layout().caret(marks.caret);
    paint({caret.min - Vec2(caretWidth / 2, 0), {caretWidth, caret.size.y}}, caretColor);
}

void FieldText::onBeforeDraw() { followCaret(); }

/// Of a text that is longer than its window, the part around the caret is shown, and no empty room
/// beside it.
void FieldText::followCaret() {
    const SceneObject* parent = object().parent();
    const Box* window = parent ? parent->get<Box>() : nullptr;
    if (!window) return;
    const Rect room = window->area(), own = area(), caret = layout().caret(marks.caret);
    Vec2 low = caret.min - Vec2(caretWidth, 0), high = caret.max() + Vec2(caretWidth, 0);
    const Vec2 caretLow = low, caretHigh = high;
    for (const TextLayout::Line& line : layout().lines()) {
        // Widened by the caret with its margin, so that a caret at the end of the longest line has
        // room too.
        low = glm::min(low, line.area.min);
        high = glm::max(high, line.area.max());
    }
    Vec3 place = transform().localPosition();
    for (int axis = 0; axis < 2; ++axis) {
        if (high[axis] - low[axis] <= room.size[axis]) {
            place[axis] = room.center()[axis] - own.center()[axis];
            continue;
        }
        // The text is larger than the room here, so the lower bound is below the upper one, as
        // `clamp` needs. For a room from 0 to 100 and a text from 0 to 250 the position stays
        // between -150 and 0.
        place[axis] = std::clamp(place[axis], room.max()[axis] - high[axis], room.min[axis] - low[axis]);
        // Then the caret is brought into view by the shortest way: in that room, a caret from 180
        // to 186 moves a text at 0 to -86, where its right edge touches 100.
        place[axis] = std::min(std::max(place[axis], room.min[axis] - caretLow[axis]),
                               room.max()[axis] - caretHigh[axis]);
    }
    if (place != transform().localPosition()) transform().setLocalPosition(place);
}

Bounds FieldText::caretBounds() {
    const Rect caret = layout().caret(marks.caret);
    return Bounds::between(transform().toWorld(Vec3(caret.min, 0)),
                           transform().toWorld(Vec3(caret.max(), 0)));
}

int FieldText::placeAt(Vec3 worldPoint) { return layout().placeAt(Vec2(transform().toLocal(worldPoint))); }

int FieldText::placeInLine(int place, int linesBelow) {
    const Rect caret = layout().caret(place);
    // Aims one caret's height away from the middle of the caret; y grows upwards, so lines below
    // are subtracted.
    return layout().placeAt(caret.center() - Vec2(0, caret.size.y * float(linesBelow)));
}

}  // namespace engine
