/*
 * Runs a quiz as an endless loop of question, answer and pause. A round picks correctAnswer, shows
 * its notes and hands a range of wrong answers to offerAnswers, which fills the buttons and
 * unlocks them after a delay. checkAnswer locks them again and schedules the next round. Answers
 * are plain numbers, a place in notationWholeNotes or a sum in quarter notes, and textOf turns
 * them into what the child reads.
 */
#include "skillgames/theory/SkillGameManager2Script.h"

#include "app/localization/NoteNames.h"
#include "courses/musicians/GameHelper.h"
#include "engine/core/Random.h"
#include "engine/text/Label.h"
#include "engine/ui/Button.h"
#include "shared/FirstSight.h"

namespace Kelvaro {

using namespace engine;
using enum SkillGameManager2Script::LevelTypeEnum;

REGISTER(SkillGameManager2Script);

namespace {

void showOnly(const SkillGameManager2Script::Things& things, int shown) {
    for (int i = 0; i < std::ssize(things); ++i) things[i]->setActive(i == shown);
}

/// Returns its place.
int showAnyOf(const SkillGameManager2Script::Things& things) {
    const int shown = Random::whole(0, int(things.size()) - 1);
    showOnly(things, shown);
    return shown;
}

}  // namespace

void SkillGameManager2Script::onStart() { levelType == sumNotes ? setupSumNotes() : setupGuessCorrectNote(); }

void SkillGameManager2Script::setupGuessCorrectNote() {
    guessCorrectNoteCanvas->show();
    startNewRoundGuessCorrectNote();
}

void SkillGameManager2Script::setupSumNotes() {
    sumNotesCanvas->show();
    startNewSumNotesChallenge();
}

/// With another name than before, or it would seem that the answer hadn't counted.
void SkillGameManager2Script::startNewRoundGuessCorrectNote() {
    std::vector<int> others;
    // Compares names, not places, so after a low C the high one is left out too. At least one note
    // with another name is needed to pick from.
    for (int note = 0; note < std::ssize(notationWholeNotes); ++note)
        if (textOf(note) != nameAsked_) others.push_back(note);
    correctAnswer = Random::pick(others);
    nameAsked_ = textOf(correctAnswer);
    showOnly(notationWholeNotes, correctAnswer);
    constexpr int namesOfNotes = 7;
    // Wrong answers come from the lowest seven notes, which already cover every name; the right
    // one may lie higher.
    offerAnswers(namesOfNotes, 0);
}

void SkillGameManager2Script::resetQuestion() {
    for (const Things* place : {&leftMostNotes, &leftNotes, &rightNotes, &rightMostNotes, &plusSigns})
        showOnly(*place, -1);
}

/// Another one than before, too.
void SkillGameManager2Script::startNewSumNotesChallenge() {
    // showSum overwrites correctAnswer, so the old one is kept for comparison. It starts at 0 and
    // the smallest sum is 2, so the first question needs one draw.
    const int answerBefore = correctAnswer;
    int terms = 0;
    while (correctAnswer == answerBefore) showSum(terms = Random::whole(2, 4));
    // A note lasts one to four quarters, so the sum lies between `terms` and four times that. For
    // two notes the wrong answers run from 2 to 7, and 8 appears when it is right.
    offerAnswers(4 * terms, terms);
}

void SkillGameManager2Script::showSum(int terms) {
    // Indexed by a note's place in its list, so the lists must keep the order quarter, half, whole
    // and hold no more than three.
    constexpr int notesAsQuarterNotes[] = {1, 2, 4};
    // Two terms fill the middle, a third goes to the far left and a fourth to the far right. A
    // half, a quarter and a whole note make 2 + 1 + 4 = 7.
    const Things* inOrderOfUse[] = {&leftNotes, &rightNotes, &leftMostNotes, &rightMostNotes};
    resetQuestion();
    correctAnswer = 0;
    for (int term = 0; term < std::ssize(inOrderOfUse); ++term) {
        inOrderOfUse[term]->at(0)->parent()->setActive(term < terms);  // so that their row closes up
        if (term < terms) correctAnswer += notesAsQuarterNotes[showAnyOf(*inOrderOfUse[term])];
    }
    // The signs stand from left to right: the first belongs to the leftmost note, the middle one
    // to every sum and the last to the rightmost note.
    plusSigns.at(0)->setActive(terms > 2);
    plusSigns.at(1)->show();
    plusSigns.at(2)->setActive(terms > 3);
}

std::string SkillGameManager2Script::textOf(int answer) const {
    constexpr std::string_view notationToStringArray = "cdefgabcdefgab";
    if (levelType == sumNotes) return std::to_string(answer);
    // Place 9 is the letter e and gives "{piano_note_e}", which withNoteNames replaces. There are
    // fourteen letters; at() throws for a place beyond them.
    return withNoteNames(fmt::format("{{piano_note_{}}}", notationToStringArray.at(answer)));
}

std::vector<int> SkillGameManager2Script::randomlyGeneratePossibleAnswersWithCorrectAnswer(
    int answersCount, int maxRange, int minRange) const {
    std::vector<int> choices;
    // By their text, or a high D would stand beside a low one.
    for (int wrong = minRange; wrong < maxRange; ++wrong)
        if (textOf(wrong) != textOf(correctAnswer)) choices.push_back(wrong);
    // Shuffled before the right answer goes to the front, so that the cut drops random wrong ones
    // and keeps the right one. With four buttons and six wrong answers, three of those remain.
    Random::shuffle(choices);
    choices.insert(choices.begin(), correctAnswer);
    choices.resize(std::min(int(choices.size()), answersCount));
    return choices;
}

void SkillGameManager2Script::offerAnswers(int maxRange, int minRange) {
    const auto buttons = Util::GameHelper::findAllPlayerOptionButtons();
    auto choices = randomlyGeneratePossibleAnswersWithCorrectAnswer(int(buttons.size()), maxRange, minRange);
    // Needed because the right answer comes back in first place and would otherwise be on the
    // first button each time.
    Random::shuffle(choices);
    for (std::size_t i = 0; i < choices.size(); ++i) {
        buttons[i]->getBelow<Label>()->text = textOf(choices[i]);
        OnClickScript& click = *buttons[i]->get<OnClickScript>();
        click.overWrittenAnswer = choices[i];
        click.changeBackgroundToDeselected();
        click.setButtonUnPressedState();
    }
    // Locked until the child has had time to see the question; takeAnswers unlocks them.
    setAnswerable(false);
    callLater(&SkillGameManager2Script::takeAnswers, FirstSight::length);
}

void SkillGameManager2Script::setAnswerable(bool canAnswer) {
    for (SceneObject* button : Util::GameHelper::findAllPlayerOptionButtons())
        button->get<Button>()->interactable = canAnswer;
}

bool SkillGameManager2Script::checkAnswer(int answer) {
    // The buttons stay locked through the pause and into the next question, until its takeAnswers.
    setAnswerable(false);
    // The right button is marked whatever was chosen, so a wrong answer shows the solution.
    for (SceneObject* button : Util::GameHelper::findAllPlayerOptionButtons())
        if (auto* click = button->get<OnClickScript>(); click->overWrittenAnswer == correctAnswer)
            click->changebackgroundToCorrect();
    callLater(levelType == sumNotes ? &SkillGameManager2Script::startNewSumNotesChallenge
                                    : &SkillGameManager2Script::startNewRoundGuessCorrectNote,
              2);
    answer == correctAnswer ? onRight() : onWrong();
    return answer == correctAnswer;
}

}  // namespace Kelvaro
