/*
 * Runs a level of the quiz as a chain of rounds. onStart picks the level's questions, and
 * StartNewRound shows one and opens it for an answer. Answer closes it and starts
 * startNewRoundAfterDelay, which reads the choice aloud, marks the buttons and, after its waits,
 * either starts the next round or saves. questionAnswered is the lock between them: set by the
 * first accepted tap and cleared once the new buttons stand, it also holds back hints and gestures
 * in the meantime.
 */
#include "wordgames/quiz/QuizManager.h"

#include <algorithm>

#include "engine/core/Random.h"
#include "shared/Speech.h"
#include "wordgames/content/LevelChoice.h"
#include "wordgames/host/Furniture.h"

namespace Kelvaro {

using namespace engine;

REGISTER(QuizManager);

namespace {

/// Nothing where the list is too short.
template <class T>
T entryOf(const std::vector<T>& list, std::size_t index) {
    return index < list.size() ? list[index] : T();
}

}  // namespace

// The level

void QuizManager::onStart() {
    takeSelectedLevel();
    UpdateScoreText(false);
    // Without questions StartNewRound would take a remainder by zero, so the level is refused
    // before it.
    if (totalQuestionCount == 0) return gameStatusUI->refuseLevel();
    host->nextGesture = [this] { return nextGesture(); };
    host->greet();
    StartNewRound();
}

void QuizManager::takeSelectedLevel() {
    const auto [level, levelNr] = LevelChoice::current();
    if (level && level->quizDataSO) {
        quizDataSO = level->quizDataSO;
        quizDataSoundsSO = level->quizDataSoundsSO;
        if (quizDataSO->pictureMode || quizDataSO->storyMode) totalQuestionCount = 5;
    }
    totalQuestionCount = std::min(totalQuestionCount, int(questionCount()));
    firstQuestionNr = int(firstEntryOfLevel(levelNr, totalQuestionCount, questionCount()));
}

std::size_t QuizManager::questionCount() const {
    if (!quizDataSO) return 0;
    // The shortest list counts: 12 questions with 11 wrong answers make 11. That keeps the
    // unchecked indexing of these three in range; optional lists go through entryOf.
    return std::min(
        {quizDataSO->questions.size(), quizDataSO->correctAnswer.size(), quizDataSO->wrongAnswer.size()});
}

void QuizManager::UpdateScoreText(bool animateScore) {
    gameStatusUI->score->text = std::to_string(correctAnswers);
    if (animateScore) scoreAnimator->playFromStart("hop");
}

void QuizManager::SaveProgress() {
    storyTextBackground->hide();
    gameStatusUI->saveProgress();
}

// A question

Narrator::Clip QuizManager::clipOf(std::size_t question, std::string_view ending,
                                   const std::string& text) const {
    if (!quizDataSoundsSO) return nullptr;
    const QuizDataSoundsSO& bank = *quizDataSoundsSO;
    // For file name "sea", question 0 and ending "a" this looks for "sea_1a". Without a recording
    // spokenWord is asked for the text.
    const auto recording = bank.findAudioClip(fmt::format("{}_{}{}", bank.fileName, question + 1, ending));
    return recording ? recording : spokenWord(text);
}

void QuizManager::StartNewRound() {
    // The list is a ring: from question 8 of 10, round 3 shows 11 % 10 = 1.
    const std::size_t question = std::size_t(firstQuestionNr + currentRoundNr) % questionCount();
    showQuestion(question);
    ShuffleButtons(question);
    questionAnswered = false;
    firstSight.begin();
    gameStatusUI->expectRounds(totalQuestionCount);
    gameStatusUI->startTimer();
    host->narrator->sayNext(listenToStory->clip());
    host->ask({listenToQuestion->clip()});
}

void QuizManager::showQuestion(std::size_t question) {
    const QuizDataSO& quiz = *quizDataSO;
    questionText->text = quiz.questions[question];
    // In story mode the bare number belongs to the story, so the question takes the ending "q":
    // "sea_3" and "sea_3q".
    listenToQuestion->offer(clipOf(question, quiz.storyMode ? "q" : "", questionText->text), *host->narrator);

    storyText->text = quiz.storyMode ? entryOf(quiz.story, question) : "";
    storyTextBackground->setActive(!storyText->text.empty());
    listenToStory->offer(quiz.storyMode ? clipOf(question, "", storyText->text) : nullptr, *host->narrator);

    quizImage->picture = quiz.pictureMode ? entryOf(quiz.QuestionImages, question) : nullptr;
    pictureFrame->setActive(quizImage->picture != nullptr);
    popUp(quizImage->object());
}

void QuizManager::ShuffleButtons(std::size_t question) {
    struct Choice {
        std::string text;
        const char* clipEnding;
    };
    const QuizDataSO& quiz = *quizDataSO;
    std::vector<Choice> choices{{quiz.correctAnswer[question], "a"}, {quiz.wrongAnswer[question], "b"}};
    if (quiz.hardMode)
        for (const Choice& more : {Choice{entryOf(quiz.wrongAnswer2, question), "c"},
                                   Choice{entryOf(quiz.wrongAnswer3, question), "d"}})
            if (!more.text.empty()) choices.push_back(more);
    // Each text carries its clip ending with it, so shuffling can't part an answer from its
    // recording.
    Random::shuffle(choices);

    for (std::size_t i = 0; i < answerButtons.size(); ++i) {
        QuizAnswerButton& button = *answerButtons[i];
        button.object().setActive(i < choices.size());
        // Hidden buttons are cleared too, as marking and hints go through all of them and would
        // meet a right answer from an earlier round.
        button.isCorrectAnswer = false;
        if (i >= choices.size()) continue;
        button.show(choices[i].text, choices[i].text == quiz.correctAnswer[question]);
        button.listenButton->offer(clipOf(question, choices[i].clipEnding, choices[i].text), *host->narrator);
        popUp(button.object(), 0.08f * float(i));
    }
}

// What the child does

void QuizManager::Answer(QuizAnswerButton& quizAnswerButton) {
    // A tap before firstSight is answered returns without setting the flag, so it doesn't use up
    // the round. The exchange then lets one tap through and turns later ones away.
    if (!firstSight.isAnswered() || std::exchange(questionAnswered, true)) return;
    host->isHandWanted = !quizAnswerButton.isCorrectAnswer;
    quizAnswerButton.showAsChosen();
    if (quizAnswerButton.isCorrectAnswer) {
        ++correctAnswers;
        UpdateScoreText(true);
    }
    gameStatusUI->timer->stopTimer();
    gameStatusUI->stopTimer();
    host->narrator->hush();
    // The round is counted here, so StartNewRound finds the next number; with 5 rounds the fifth
    // answer makes 5 and ends the level.
    run(startNewRoundAfterDelay(&quizAnswerButton, ++currentRoundNr >= totalQuestionCount));
}

void QuizManager::judge(const QuizAnswerButton& chosen) {
    if (!chosen.isCorrectAnswer) return gameStatusUI->closeRound(RoundEnd::Lost);
    gameStatusUI->Correct();
    host->cheer();
}

Routine QuizManager::startNewRoundAfterDelay(Ref<QuizAnswerButton> chosen, bool gameFinished) {
    const Narrator::Clip reading = chosen->listenButton->clip();
    if (gameFinished) {  // the level counts from its last answer on
        judge(*chosen);
        gameStatusUI->keepResult();
    }
    co_await seconds(0.5);
    host->narrator->say(reading);
    // A clip of 2 s gives 3.5 s; without one it is 1.5 s.
    co_await seconds(1.5 + (reading ? reading->length() : 0));

    if (!gameFinished) judge(*chosen);
    for (const auto& button : answerButtons) {
        button->showMark();
        if (button->isCorrectAnswer && !chosen->isCorrectAnswer)
            host->narrator->say(button->listenButton->clip());  // so that it is right the next time
    }
    co_await seconds(1.25);

    if (gameFinished)
        SaveProgress();
    else
        StartNewRound();
}

Gesture QuizManager::nextGesture() const {
    if (questionAnswered || !host->narrator->isSilent()) return {};
    Gesture gesture{.isTap = true};
    for (const auto& answer : answerButtons) {
        const ListenButton& listen = *answer->listenButton;
        if (!answer->button->canBeUsed()) continue;
        // One usable answer that was already listened to, or has no clip, is enough to show no
        // gesture at all.
        if (listen.wasTapped || !listen.clip()) return {};
        if (!gesture.from)
            gesture.from = &listen.object();
        else if (!gesture.to)
            gesture.to = &listen.object();
    }
    return gesture;
}

void QuizManager::getAHint() {
    if (questionAnswered) return;
    int left = 2;
    // At most two wrong answers go, in button order. Of four choices one wrong one is left beside
    // the right one; of two only the right one remains.
    for (const auto& button : answerButtons)
        if (!button->isCorrectAnswer && left-- > 0) button->ruleOut();
    gameStatusUI->HintGiven();
}

}  // namespace Kelvaro
