#pragma once

#include "engine/text/Label.h"

namespace engine {

/// The text of an `InputField` as it is seen: a label with a caret and a selection. It moves within
/// the box around it so that the caret is always in view; there it needs a mask.
class FieldText : public Label {
public:
    /// In places of the label's own text.
    struct Marks {
        int caret = 0;
        int selectionBegin = 0, selectionEnd = 0;
        int composedBegin = 0, composedEnd = 0;  // what an input method is still at; underlined
        bool operator==(const Marks&) const = default;
    };
    Marks marks;
    bool showsCaret = false;
    Color selectionColor{0.72f, 0.85f, 0.98f};
    Color caretColor{0.18f, 0.5f, 0.84f};

    void draw(Painter& painter) override;
    void onBeforeDraw() override;

    /// In the world.
    Bounds caretBounds();
    int placeAt(Vec3 worldPoint);
    /// The place one line above (-1) or below (1).
    int placeInLine(int place, int linesBelow);

    MORE_FIELDS(Label, selectionColor, caretColor)

private:
    void followCaret();
};

}  // namespace engine
