#pragma once

#include "challenges/steps/JChallenge.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/forms/DropDown.h"
#include "engine/ui/forms/InputField.h"
#include "shared/Narrator.h"

namespace Kelvaro {

/// One row in the editor's list of actions.
class JAction : public engine::Component {
public:
    JActions JActionItem = JActions::DragToolbarItem;

    FIELDS(JActionItem)
};

/// The picture in the editor: a tap gives the next action its place there.
class JActionPlaces : public engine::Component {
public:
    void onClick(engine::PointerEvent& event) override;
};

/// A screen on which challenges are drafted. Nothing is kept when it is left.
class JLevelCreator : public engine::Component {
public:
    std::string sceneName;
    engine::Ref<engine::Image> selectedBackgroundImage, selectedBackgroundImage2;
    engine::Ref<engine::InputField> nameOfLevelInputField;
    engine::Ref<engine::DropDown> actionListDropDown;
    engine::Ref<engine::SceneObject> challengesOverview, actionsOverview;
    engine::Ref<engine::SceneObject> newChallengesView, selectNewBackgroundImageView, locateActionItemView,
        askLeave;
    engine::Event<> onLeave;
    std::shared_ptr<engine::Template> challengeTemplate, actionTemplate;  // each with a label
    std::shared_ptr<engine::Template> placeTemplate;  // an action's target; its child "result" comes with it
    engine::Ref<engine::SceneObject> places;          // holds them, over the picture
    engine::Ref<engine::Label> placesHint;
    engine::Ref<Narrator> narrator;

    std::vector<engine::Ref<JChallenge>> jChallenges;
    engine::Ref<JChallenge> selectedChallenge;

    void updateActionsDropDownList();
    void setSceneName() { sceneName = nameOfLevelInputField->text; }
    void selectNewBackgroundImage() { selectNewBackgroundImageView->show(); }
    void setNewBackgroundImage(engine::Component* button);

    void createNewChallenge();
    void resetActionsOverview();
    void ShowNewChallengeView();
    void hideNewChallengeView() { newChallengesView->hide(); }
    void addSelectedAction();
    void showlocateActionItemView();
    void hidelocateActionItemView() { locateActionItemView->hide(); }
    /// For the first action that has no place yet.
    void selectActionItemLocation(engine::Vec2 place);
    /// What appears at the place that was chosen last, once its action is done: that button's picture.
    void selectResult(engine::Component* button);
    void resetPlaces();

    void setSelectedChallengeInstructionText(engine::InputField* field) {
        selectedChallenge->instructionText = field->text;
    }
    /// The app's own voice reads it, and that is its sound from then on.
    void hearInstruction();
    void setSelectedChallengeInstructionAudio(std::shared_ptr<engine::AudioClip> clip) {
        selectedChallenge->instructionAudio = std::move(clip);
    }
    void setSelectedChallengeCorrectSteps(JChallenge::Objects objects) {
        selectedChallenge->correctSteps = std::move(objects);
    }
    void setSelectedChallengeResults(JChallenge::Objects objects) {
        selectedChallenge->results = std::move(objects);
    }
    void setSelectedChallengeActions();
    /// Asks first where something would be lost.
    void leave();

    void onStart() override { updateActionsDropDownList(); }

    FIELDS(selectedBackgroundImage, selectedBackgroundImage2, nameOfLevelInputField, actionListDropDown,
           challengesOverview, actionsOverview, newChallengesView, selectNewBackgroundImageView,
           locateActionItemView, askLeave, onLeave, challengeTemplate, actionTemplate, placeTemplate, places,
           placesHint, narrator)
    OPERATIONS(setSceneName, selectNewBackgroundImage, setNewBackgroundImage, ShowNewChallengeView,
               hideNewChallengeView, addSelectedAction, showlocateActionItemView, hidelocateActionItemView,
               selectResult, resetPlaces, setSelectedChallengeInstructionText, hearInstruction,
               setSelectedChallengeActions, leave)

private:
    std::vector<JActions> chosenActions() const;
    void showNextPlace();
};

}  // namespace Kelvaro
