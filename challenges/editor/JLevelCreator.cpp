#include "challenges/editor/JLevelCreator.h"

#include "engine/core/EnumNames.h"
#include "engine/scene/World.h"
#include "engine/text/Label.h"

namespace Kelvaro {

using namespace engine;

REGISTER(JAction);
REGISTER(JLevelCreator);

void JLevelCreator::updateActionsDropDownList() {
    actionListDropDown->clearOptions();
    for (int action = 0; action <= int(JActions::DragToolbarItemSecondary); ++action)
        actionListDropDown->addOption(std::string(EnumNames<JActions>::of(JActions(action))));
    actionListDropDown->selectedIndex = 0;
}

void JLevelCreator::setNewBackgroundImage(Component* button) {
    selectedBackgroundImage->picture = selectedBackgroundImage2->picture = button->get<Image>()->picture;
    selectedBackgroundImage->color = Color::white();
    selectNewBackgroundImageView->hide();
}

void JLevelCreator::createNewChallenge() {
    SceneObject& entry = challengeTemplate->make(challengesOverview.get());
    entry.setSiblingIndex(0);
    selectedChallenge = jChallenges.emplace_back(entry.get<JChallenge>());
    resetActionsOverview();
}

void JLevelCreator::resetActionsOverview() {
    for (int i = actionsOverview->childCount() - 1; i >= 0; --i)
        if (SceneObject& row = *actionsOverview->child(i); row.isActive()) world().destroy(row);
}

void JLevelCreator::ShowNewChallengeView() {
    createNewChallenge();
    for (auto* field : newChallengesView->getAll<InputField>(/*inactiveToo=*/true)) field->text.clear();
    newChallengesView->show();
}

void JLevelCreator::addSelectedAction() {
    SceneObject& row = actionTemplate->make(actionsOverview.get());
    row.getBelow<Label>(/*inactiveToo=*/true)->text = actionListDropDown->selectedText();
    row.get<JAction>()->JActionItem = JActions(actionListDropDown->selectedIndex);
}

void JLevelCreator::setSelectedChallengeActions() {
    std::string caption;
    selectedChallenge->actions.clear();
    for (const auto& row : actionsOverview->children()) {
        if (!row->isActive()) continue;
        const JActions action = selectedChallenge->actions.emplace_back(row->get<JAction>()->JActionItem);
        caption.append(caption.empty() ? "" : "->").append(EnumNames<JActions>::of(action));
    }
    selectedChallenge->object().getBelow<Label>()->text = caption.empty() ? "Tóm áskorun" : caption;
    newChallengesView->hide();
}

}  // namespace Kelvaro
