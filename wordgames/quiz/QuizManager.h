#pragma once

#include <string>
#include <vector>

#include "shared/FirstSight.h"
#include "wordgames/content/QuizDataSoundsSO.h"
#include "wordgames/content/WordGameData.h"
#include "wordgames/host/GameHost.h"
#include "wordgames/quiz/QuizAnswerButton.h"
#include "wordgames/status/GameStatusUI.h"

namespace Kelvaro {

/// Asks questions with two answers or four, after a story or about a picture. The first tap decides, once
/// they could be seen.
class QuizManager : public engine::Component {
public:
    // What is played. A level's own content comes first.

    engine::Ref<QuizDataSO> quizDataSO;
    engine::Ref<QuizDataSoundsSO> quizDataSoundsSO;  // or none
    /// Never more than there are. It may be changed while the quiz is played.
    int totalQuestionCount = 10;
    int firstQuestionNr = 0;

    engine::Ref<engine::Label> questionText, storyText;
    engine::Ref<ListenButton> listenToQuestion, listenToStory;
    engine::Ref<engine::SceneObject> storyTextBackground, pictureFrame;
    engine::Ref<engine::Image> quizImage;
    std::vector<engine::Ref<QuizAnswerButton>> answerButtons;  // the last two only for a hard quiz
    engine::Ref<engine::Animator> scoreAnimator;
    engine::Ref<GameStatusUI> gameStatusUI;
    engine::Ref<GameHost> host;

    int currentRoundNr = 0;  // questions answered so far
    int correctAnswers = 0;
    bool questionAnswered = true;  // also before the first one is asked
    FirstSight firstSight;

    void Answer(QuizAnswerButton& quizAnswerButton);
    void getAHint();
    void SaveProgress();

    void onStart() override;

    FIELDS(quizDataSO, quizDataSoundsSO, totalQuestionCount, questionText, storyText, listenToQuestion,
           listenToStory, storyTextBackground, pictureFrame, quizImage, answerButtons, scoreAnimator,
           gameStatusUI, host)
    OPERATIONS(getAHint)

private:
    void takeSelectedLevel();
    /// Those that have both a right and a wrong answer.
    std::size_t questionCount() const;
    Narrator::Clip clipOf(std::size_t question, std::string_view ending, const std::string& text) const;
    void UpdateScoreText(bool animateScore);
    void StartNewRound();
    void showQuestion(std::size_t question);
    void ShuffleButtons(std::size_t question);
    void judge(const QuizAnswerButton& chosen);
    /// The answers can be heard, too.
    Gesture nextGesture() const;
    engine::Routine startNewRoundAfterDelay(engine::Ref<QuizAnswerButton> chosen, bool gameFinished);
};

}  // namespace Kelvaro
