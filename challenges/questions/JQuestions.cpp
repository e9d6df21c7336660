/*
 * Runs a level as a row of questions, answered by tapping things in the picture or by choosing a
 * yes or no card. Points and cards find JQuestions through the world and hand it their answer,
 * which it judges before it closes the question. From closeQuestion until
 * startNewQuestionChallenge, waitForNextQuestion is true, so openQuestion gives null and answers
 * are ignored. After the last question the score board is shown.
 */
#include "challenges/questions/JQuestions.h"

#include "challenges/picture/JScene.h"
#include "engine/scene/World.h"

namespace Kelvaro {

using namespace engine;

REGISTER(JQuestionPointScript);
REGISTER(JQuestionYesNoAnswer);
REGISTER(JQuestions);

void JQuestionPointScript::onClick(PointerEvent&) { world().find<JQuestions>()->answerToQuestion(*this); }

void JQuestionYesNoAnswer::choose() {
    // Judging also closes the question, so a second tap during the pause gets none and leaves the
    // tints alone.
    const auto isRight = world().find<JQuestions>()->questionAnswered(answer);
    if (!isRight) return;
    // The other card tells, too.
    for (auto* card : object().parent()->getAll<JQuestionYesNoAnswer>())
        card->get<Graphic>()->color = (card == this) == *isRight ? JShelf::rightTint : Color::white();
    // After a wrong choice the loop has tinted the other card as right and left this one white.
    if (!*isRight) get<Graphic>()->color = JShelf::wrongTint;
}

std::vector<JQuestionYesNoAnswer*> JQuestions::cards() const {
    return scene().shelfScript->questionsYesNo->getAll<JQuestionYesNoAnswer>(/*inactiveToo=*/true);
}

int JQuestions::scoredRounds() const {
    int rounds = 0;
    // Five objects with two extra count as three rounds, the number of finds that closes the
    // question. A question without objects counts as one.
    for (const JQuestion& each : questions)
        rounds += std::max(1, int(each.correctObjects.size()) - each.numberOfExtraObjects);
    return rounds;
}

void JQuestions::begin() {
    // The paper keeps the default item number of -1, so a tap on it is a fault in both pointing
    // types.
    paper->add<JQuestionPointScript>();
    startNewQuestionChallenge();
}

void JQuestions::startNewQuestionChallenge() {
    if (activeQuestion >= std::ssize(questions)) return scene().showScoreBoard();
    const JQuestion& next = questions[activeQuestion];
    // Must come before setupShelf, which finds no open question while this is true and would send
    // the shelf away.
    waitForNextQuestion = false;
    correctAnswers = 0;
    firstSight.begin();
    scene().clearMarks();
    scene().instructions->readInstructions(next.audioClip, next.question);
    for (int i = 0; i < std::ssize(next.correctObjects); ++i) {
        auto& point = next.correctObjects[i]->getOrAdd<JQuestionPointScript>();
        point.itemNumber = i;
        point.setEnabled(true);
    }
    for (auto* card : cards()) card->get<Graphic>()->color = Color::white();
    setupShelf();
}

void JQuestions::setupShelf() {
    JShelf& shelf = *scene().shelfScript;
    if (openQuestion() && openQuestion()->type == JQuestionType::YesNo)
        shelf.offer(*shelf.questionsYesNo);
    else
        shelf.animateShelfOffScreen();
}

/// What wasn't found is no answer to the next question.
void JQuestions::closeQuestion() {
    // Needs the open question, so it comes before the flag that hides it.
    for (const auto& asked : openQuestion()->correctObjects)
        asked->get<JQuestionPointScript>()->setEnabled(false);
    waitForNextQuestion = true;
    ++activeQuestion;
    scene().instructions->endInstruction();
}

bool JQuestions::canBeAnswered() const {
    return openQuestion() && firstSight.isAnswered() && scene().acceptsInput();
}

void JQuestions::answerToQuestion(JQuestionPointScript& tapped) {
    const JQuestion* asked = openQuestion();
    if (!canBeAnswered() || asked->type == JQuestionType::YesNo) return;
    // In order, the item number must equal the finds so far: after two finds only item 2, the
    // third object, is right.
    const bool isRight = asked->type == JQuestionType::PointInOrder
                             ? tapped.itemNumber == correctAnswers
                             : tapped.itemNumber != JQuestionPointScript::background;
    if (!isRight) return scene().addFault(/*startingNextChallenge=*/false);
    // A found object takes no more hits, so it can't be counted twice.
    tapped.setEnabled(false);
    scene().playCorrectSound();
    scene().reveal(tapped.object());
    scene().mark(*foundMarker, tapped.object());
    // With five objects and two extra, the second find gives 2 + 2 < 5 and goes on; the third
    // gives 5 and closes the question.
    if (++correctAnswers + asked->numberOfExtraObjects < std::ssize(asked->correctObjects)) return;
    closeQuestion();
    scene().celebrate();
    callLater(&JQuestions::startNewQuestionChallenge, 1);
}

std::optional<bool> JQuestions::questionAnswered(bool answer) {
    const JQuestion* asked = openQuestion();
    if (!canBeAnswered() || asked->type != JQuestionType::YesNo) return std::nullopt;
    const bool isRight = answer == asked->correctAnswer;
    if (isRight) {
        scene().playCorrectSound();
        scene().celebrate();
    } else {
        scene().addFault(/*startingNextChallenge=*/true);
    }
    closeQuestion();
    run(animateShelfOffScreenAfterDelay(1.25f));
    return isRight;
}

Routine JQuestions::animateShelfOffScreenAfterDelay(float delayTime) {
    // The tints can be seen for 1.25 seconds, then the shelf has half a second to leave before the
    // next question.
    co_await seconds(delayTime);
    scene().shelfScript->animateShelfOffScreen();
    co_await seconds(0.5f);
    startNewQuestionChallenge();
}

bool JQuestions::help() {
    const JQuestion* asked = openQuestion();
    if (!asked) return false;
    if (asked->type == JQuestionType::YesNo) {
        for (auto* card : cards())
            if (card->answer == asked->correctAnswer) card->get<Graphic>()->color = JShelf::hintTint;
        return true;
    }
    for (const auto& right : asked->correctObjects) {
        // Found objects are disabled, so the first enabled one is still to be found, and with
        // PointInOrder it is the one expected next.
        if (!right->get<JQuestionPointScript>()->isEnabled()) continue;
        scene().showHelpAt(*right);
        return true;
    }
    return false;
}

}  // namespace Kelvaro
