#pragma once

#include "engine/text/Label.h"
#include "engine/ui/Box.h"

namespace Kelvaro {

/// The button that has the instruction read again.
class JReReadInstructButton : public engine::Component {
public:
    bool canReread = true;

    void reReadInstructions();

    void onBeginDrag(engine::PointerEvent&) override { reReadInstructions(); }

    OPERATIONS(reReadInstructions)
};

/// Shows the instruction at the upper edge. It rests out of sight, and takes turns with the listen button.
class JChalkBoard : public engine::Component {
public:
    engine::Ref<engine::Label> instructionLabel;
    engine::Ref<engine::Box> chalkGoTo;  // anchored as the board is
    engine::Ref<JReReadInstructButton> listenButton;

    void animateChalkBoardOnScreen();
    void animateChalkBoardOffScreen();
    void updateInstructionText(const std::string& newInstructionText) {
        instructionLabel->text = newInstructionText;
    }
    /// With its listen button.
    void switchOn(bool isOn);

    void onCreate() override;

    FIELDS(instructionLabel, chalkGoTo, listenButton)
    OPERATIONS(animateChalkBoardOffScreen)

private:
    engine::Vec2 startPos{0}, listenButtonStartPos{0};
};

}  // namespace Kelvaro
