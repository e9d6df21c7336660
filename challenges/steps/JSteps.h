#pragma once

#include "challenges/picture/JLevel.h"
#include "challenges/steps/JChallengesNew.h"
#include "challenges/steps/JColorControls.h"
#include "engine/scene/Template.h"

namespace Kelvaro {

/// On each small pencil that marks a target.
class PencilScript : public engine::Component {
public:
    int pencilNumber = 0;  // its step
};

/// A level of instructions: the challenges one after the other, each step by step, in a picture
/// without colours. The last challenge is played for fun; the child ends it.
class JSteps : public JLevel {
public:
    std::vector<engine::Ref<JChallenge>> challenges;
    engine::Ref<JChallengesNew> challengesNew;  // or none; it takes the place of `challenges`
    engine::Ref<engine::SceneObject> New, Obj;  // the layers that lose their colours
    engine::Ref<JColorControls> colorControls;
    std::shared_ptr<engine::Template> pencilDrawImage;
    engine::Ref<engine::SceneObject> showScoreBoardButton;
    int activeChallenge = 0;
    bool isColored = false;  // since the picture was white

    /// None after the last.
    JChallenge* challenge() const;
    void startNewChallenge();
    /// Whether the drop completed a step.
    bool checkForCorrectChallengeStep(JDragObject& dropped);
    void ColorAll();

    void begin() override;
    int scoredRounds() const override;
    bool help() override;
    void setupShelf() override;

    FIELDS(challenges, challengesNew, New, Obj, colorControls, pencilDrawImage, showScoreBoardButton)
    OPERATIONS(ColorAll)

private:
    void checkIfWeShouldUseNewChallenges();
    void highLightSteps();
    void completeStep(int step, JDragObject& dropped);
    void advanceChallengeStep();
    void advanceChallenge();
    void ShowScoreBoardButtonIfNeeded();
    void makeEverythingWhite();
    /// Of those steps that are of such a kind.
    void showResults(bool (*kind)(JActions), bool areShown);
    void colorNumber(JDragObject& card);
    void resetNumber();

    bool isOpen_ = false;  // a step is waiting for the child
    bool shelfSetupDoneForThisChallenge = false;
    std::vector<engine::Ref<JDragObject>> usedColorGO;
    engine::Ref<JDragObject> numberColored;
};

}  // namespace Kelvaro
