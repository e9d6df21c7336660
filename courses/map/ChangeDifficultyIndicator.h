#pragma once

#include <vector>

#include "engine/graphics/shapes/RoundedBox.h"
#include "engine/text/Label.h"

namespace Kelvaro {

/// Where the player's difficulty is chosen, and what notes are played on.
class ChangeDifficultyIndicator : public engine::Component {
public:
    using Buttons = std::vector<engine::Ref<engine::RoundedBox>>;
    using Marks = std::vector<engine::Ref<engine::SceneObject>>;

    // Easy, medium, advanced.

    engine::Ref<engine::Label> text;
    engine::Ref<engine::RoundedBox> difficultyBackground;  // behind the text
    Buttons diffs;
    Marks indicators;
    std::vector<engine::Color> chosenColors, otherColors;

    // The keyboard on the screen, note recognition, a USB keyboard.

    Buttons inputs;
    Marks inputIndicators;
    engine::Color input{0, 0.7725491f, 0.5686275f, 1}, inputSelected{1, 0.8135679f, 0, 1};
    engine::Ref<engine::SceneObject> midiInput;  // seen with the last

    /// A number that is no difficulty changes nothing.
    void ChangeTitle(int type);
    /// Shows what is stored.
    void ChangeSelection();
    void setDifficulty(int difficulty);
    void setInputMethod(int method);

    void onEnable() override { ChangeSelection(); }

    FIELDS(text, difficultyBackground, diffs, indicators, chosenColors, otherColors, inputs, inputIndicators,
           input, inputSelected, midiInput)
    OPERATIONS(ChangeSelection, setDifficulty, setInputMethod)
};

}  // namespace Kelvaro
