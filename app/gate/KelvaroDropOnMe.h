#pragma once

#include <string>

#include "engine/core/Event.h"
#include "engine/text/Label.h"
#include "engine/ui/Control.h"

namespace Kelvaro {

/// The place in a `ParentalWindow` where the answer is dropped, or typed and sent with return.
class KelvaroDropOnMe : public engine::Control {
public:
    bool checkIfDroppedObjectMatchesAnswer = true;
    std::string answer;
    engine::Ref<engine::Label> typed;
    engine::Event<> onWrong;

    void onEnable() override;
    void onFrame() override;
    /// Judges the number that its first child shows.
    void dropped(const engine::SceneObject& number);

    MORE_FIELDS(Control, checkIfDroppedObjectMatchesAnswer, typed, onWrong)

protected:
    void textTyped(const std::string& text) override;
    bool takesText() const override { return true; }
    void keyPressed(const engine::KeyStroke& stroke) override;

private:
    void judge(const std::string& given);
    void showDigits(std::string digits);

    std::string digits_;
};

}  // namespace Kelvaro
