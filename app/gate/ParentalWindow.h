#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/gate/KelvaroDropOnMe.h"
#include "engine/text/Label.h"
#include "engine/ui/Box.h"

namespace Kelvaro {

/// The gate that keeps children from what is for parents: a number times itself, with a new question each
/// time it is shown. A wrong answer closes it. `templates/profile/ParentalGate.json` has it ready to use.
class ParentalWindow : public engine::Component {
public:
    std::vector<engine::Ref<engine::Box>> answerButtons;  // each with its label as first child
    std::vector<int> answers;                             // squares, one for each button
    engine::Ref<engine::Label> question;
    engine::Ref<KelvaroDropOnMe> answer;
    engine::Ref<engine::SceneObject> rest;  // covers the question while the gate rests

    /// A right answer goes to the `SceneHelper`, with `screenToOpen`; else it is told by `onAnswered`.
    bool isStartScreen = true;
    std::string screenToOpen;
    engine::Event<> onAnswered;

    /// The scene's, or none.
    static ParentalWindow* find();

    void setScreenToOpen(const std::string& screen);
    /// Shows it. If it is answered, `action` happens.
    void ask(std::function<void()> action);
    /// If that was right, what has waited behind the gate happens.
    void answered(bool isRight);

    void onEnable() override;
    void onFrame() override;
    void onDisable() override;

    FIELDS(answerButtons, answers, question, answer, rest, isStartScreen, screenToOpen, onAnswered)

private:
    void letThrough();
    engine::Routine closeAfterMistake();
    void askAnew();
    void SetupNumberButtons();
    void randomizeNumbers();

    std::vector<engine::Vec2> locations;  // where the buttons rest
    std::function<void()> action_;
};

}  // namespace Kelvaro
