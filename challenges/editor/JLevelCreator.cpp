/*
 * Drafts challenges on screen. A new challenge becomes the selected one, and its actions are
 * collected as rows, which are copied into it only by setSelectedChallengeActions. Taps on the
 * picture give the actions their places in the order of the rows, and a result picture can be
 * added to the latest place. The methods on the selected challenge need createNewChallenge to have
 * run first.
 */
#include "challenges/editor/JLevelCreator.h"

#include "app/localization/Worded.h"
#include "engine/input/PointerEvent.h"
#include "engine/scene/World.h"
#include "engine/text/Label.h"
#include "engine/ui/Box.h"
#include "shared/Speech.h"

namespace Kelvaro {

using namespace engine;

REGISTER(JAction);
REGISTER(JActionPlaces);
REGISTER(JLevelCreator);

namespace {

/// In plain words.
std::string nameOf(JActions action) {
    // The order must follow the values of JActions, since the action's number is the index. There
    // are 21 names for 0 to 20, and at() throws for a number beyond them, even if a translation
    // exists.
    constexpr std::array names{
        "Bring a thing",        "A thing too many", "Put a ring around it", "Put a box around it",
        "Draw a line under it", "Color it red",     "Color it green",       "Color it yellow",
        "Color it blue",        "Color it brown",   "Color it orange",      "Color it pink",
        "Color it purple",      "Color it black",   "Color it gray",        "Color it as you like",
        "Tap the number",       "Nothing",          "Place a word",         "Answer a question",
        "Bring one more thing",
    };
    return worded(fmt::format("editor_action_{}", int(action)), names.at(std::size_t(action)));
}

std::string emptyCaption() { return worded("editor_empty", "Empty challenge"); }

}  // namespace

void JActionPlaces::onClick(PointerEvent& event) {
    // The target is positioned within the picture, so the pointer is converted to the picture's
    // own coordinates. The component must sit somewhere below a JLevelCreator.
    const Vec3 point = transform().toLocal(event.pointOn(transform()));
    object().getAbove<JLevelCreator>()->selectActionItemLocation(Vec2(point));
}

void JLevelCreator::updateActionsDropDownList() {
    actionListDropDown->clearOptions();
    // Options are added in the order of the enum without gaps, because addSelectedAction turns the
    // selected index straight back into a JActions.
    for (int action = 0; action <= int(JActions::DragToolbarItemSecondary); ++action)
        actionListDropDown->addOption(nameOf(JActions(action)));
    actionListDropDown->selectedIndex = 0;
}

void JLevelCreator::setNewBackgroundImage(Component* button) {
    selectedBackgroundImage->picture = selectedBackgroundImage2->picture = button->get<Image>()->picture;
    selectedBackgroundImage->color = Color::white();
    selectNewBackgroundImageView->hide();
}

void JLevelCreator::createNewChallenge() {
    SceneObject& entry = challengeTemplate->make(challengesOverview.get());
    // The newest entry comes first on screen but last in jChallenges, so the two orders are
    // opposite.
    entry.setSiblingIndex(0);
    entry.getBelow<Label>()->text = emptyCaption();
    selectedChallenge = jChallenges.emplace_back(entry.get<JChallenge>());
    resetActionsOverview();
    // Hidden and not destroyed, because the earlier challenges still refer to these targets in
    // their correctSteps.
    for (const auto& earlier : places->children()) earlier->hide();
}

void JLevelCreator::resetActionsOverview() {
    // Counts down so that the indices still to come stay right if a destroyed row leaves the list.
    // Inactive rows are kept, and chosenActions skips them as well.
    for (int i = actionsOverview->childCount() - 1; i >= 0; --i)
        if (SceneObject& row = *actionsOverview->child(i); row.isActive()) world().destroy(row);
}

void JLevelCreator::ShowNewChallengeView() {
    createNewChallenge();
    // The view is shown only afterwards, so its fields may still be inactive and have to be
    // included.
    for (auto* field : newChallengesView->getAll<InputField>(/*inactiveToo=*/true)) field->text.clear();
    newChallengesView->show();
}

void JLevelCreator::addSelectedAction() {
    SceneObject& row = actionTemplate->make(actionsOverview.get());
    row.getBelow<Label>(/*inactiveToo=*/true)->text = actionListDropDown->selectedText();
    row.get<JAction>()->JActionItem = JActions(actionListDropDown->selectedIndex);
}

std::vector<JActions> JLevelCreator::chosenActions() const {
    std::vector<JActions> actions;
    // Reads the rows on screen and not the challenge, so places can be given before the actions
    // are stored in it.
    for (const auto& row : actionsOverview->children())
        if (row->isActive()) actions.push_back(row->get<JAction>()->JActionItem);
    return actions;
}

void JLevelCreator::setSelectedChallengeActions() {
    std::string caption;
    selectedChallenge->actions = chosenActions();
    for (const JActions action : selectedChallenge->actions)
        caption.append(caption.empty() ? "" : "->").append(nameOf(action));
    selectedChallenge->object().getBelow<Label>()->text = caption.empty() ? emptyCaption() : caption;
    newChallengesView->hide();
}

void JLevelCreator::leave() {
    // Opening the view for a new challenge already adds one to jChallenges, so from then on
    // leaving asks first.
    if (jChallenges.empty() && sceneName.empty())
        onLeave();
    else
        askLeave->show();
}

// The instruction

void JLevelCreator::hearInstruction() {
    if (selectedChallenge->instructionText.empty()) return;
    // Stored before it is played, so the narrator says the same clip that the challenge keeps.
    setSelectedChallengeInstructionAudio(spokenWord(selectedChallenge->instructionText));
    narrator->say(selectedChallenge->instructionAudio);
}

// Where the actions take place

void JLevelCreator::showlocateActionItemView() {
    locateActionItemView->show();
    showNextPlace();
}

void JLevelCreator::showNextPlace() {
    const std::vector<JActions> actions = chosenActions();
    // Places are given in order, so their count is the index of the next action. With three
    // actions and one place it is 1, and the hint speaks of action 2.
    const std::size_t next = selectedChallenge->correctSteps.size();
    if (actions.empty())
        placesHint->text = worded("editor_no_action", "Add an action first.");
    else if (next < actions.size())
        placesHint->text = worded("editor_place", "Tap the place of action {0}: {1}",
                                  std::to_string(next + 1), nameOf(actions[next]));
    else
        placesHint->text = worded("editor_all_placed", "Every action has its place.");
}

void JLevelCreator::selectActionItemLocation(Vec2 place) {
    JChallenge::Objects targets = selectedChallenge->correctSteps;
    // Once each action has its place, further taps do nothing.
    if (targets.size() >= chosenActions().size()) return;
    SceneObject& target = placeTemplate->make(places.get());
    target.get<Box>()->position = place;
    target.getBelow<Label>()->text = std::to_string(targets.size() + 1);
    targets.push_back(&target);
    setSelectedChallengeCorrectSteps(targets);
    showNextPlace();
}

void JLevelCreator::selectResult(Component* button) {
    const JChallenge::Objects& targets = selectedChallenge->correctSteps;
    if (targets.empty()) return;
    // Belongs to the target placed last. The template must have children named "result" and
    // "disc", as neither is checked for.
    SceneObject& result = *targets.back()->child("result");
    result.get<Image>()->picture = button->get<Image>()->picture;
    result.show();
    targets.back()->child("disc")->get<Box>()->position = {-60, -60};  // beside it
    JChallenge::Objects results = selectedChallenge->results;
    // Keeps each result at the index of its target. If only the third of three targets gets one,
    // the first two entries stay empty.
    results.resize(targets.size());
    results.back() = &result;
    setSelectedChallengeResults(results);
}

void JLevelCreator::resetPlaces() {
    // Both lists are emptied right after this, as they would otherwise refer to destroyed objects;
    // the results are children of the targets and go with them.
    for (const auto& target : selectedChallenge->correctSteps) world().destroy(*target);
    setSelectedChallengeCorrectSteps({});
    setSelectedChallengeResults({});
    showNextPlace();
}

}  // namespace Kelvaro
