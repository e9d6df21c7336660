#pragma once

namespace Wendrel {

/// What a step asks for, and what a thing that is dragged does.
enum class JActions {
    DragToolbarItem = 0,
    DragToolbarItemExtra = 1,  // lies on the shelf to distract, and is never right
    DragRing = 2,
    DragBox = 3,
    DragLine = 4,
    ColorRed = 5,
    ColorGreen = 6,
    ColorYellow = 7,
    ColorBlue = 8,
    ColorBrown = 9,
    ColorOrange = 10,
    ColorPink = 11,
    ColorPurple = 12,
    ColorBlack = 13,
    ColorGray = 14,
    ColorFree = 15,  // with any pencil
    Count = 16,      // a tap on the right number
    None = 17,
    WordBookItem = 18,
    QuestionItem = 19,
    DragToolbarItemSecondary = 20,
};

constexpr bool IsColorAction(JActions action) {
    return action >= JActions::ColorRed && action <= JActions::ColorFree;
}
constexpr bool IsFormAction(JActions action) {
    return action >= JActions::DragRing && action <= JActions::DragLine;
}

}  // namespace Wendrel
