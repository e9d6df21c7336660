#pragma once

#include "challenges/picture/JLevel.h"
#include "challenges/steps/JChallenge.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "shared/FirstSight.h"

namespace Kelvaro {

enum class JQuestionType { YesNo = 0, Point = 1, PointInOrder = 2 };

struct JQuestion {
    std::shared_ptr<engine::AudioClip> audioClip;
    std::string question;
    JQuestionType type = JQuestionType::YesNo;
    bool correctAnswer = false;
    JChallenge::Objects correctObjects;  // to point at
    int numberOfExtraObjects = 0;        // so many of them needn't be found

    FIELDS(audioClip, question, type, correctAnswer, correctObjects, numberOfExtraObjects)
};

/// Makes the image of its object answer to a tap while a question asks for it.
class JQuestionPointScript : public engine::Component {
public:
    static constexpr int background = -1;
    int itemNumber = background;  // among the right objects

    void onEnable() override { get<engine::Image>()->takesHits = true; }
    void onDisable() override { get<engine::Image>()->takesHits = false; }
    void onClick(engine::PointerEvent&) override;
};

/// One of the two cards on the shelf.
class JQuestionYesNoAnswer : public engine::Component {
public:
    bool answer = false;

    void choose();

    FIELDS(answer)
    OPERATIONS(choose)
};

/// A level of questions about the picture.
class JQuestions : public JLevel {
public:
    std::vector<JQuestion> questions;
    engine::Ref<engine::SceneObject> paper;  // the background, which is never right
    std::shared_ptr<engine::Template> foundMarker;
    int activeQuestion = 0;
    FirstSight firstSight;  // of the open question

    /// None between two questions.
    const JQuestion* openQuestion() const {
        return waitForNextQuestion ? nullptr : &questions[activeQuestion];
    }
    void startNewQuestionChallenge();
    void answerToQuestion(JQuestionPointScript& tapped);
    /// Whether it was right; none where no yes or no is asked for.
    std::optional<bool> questionAnswered(bool answer);

    void begin() override;
    int scoredRounds() const override;
    bool help() override;
    void setupShelf() override;

    FIELDS(questions, paper, foundMarker)

private:
    void closeQuestion();
    engine::Routine animateShelfOffScreenAfterDelay(float delayTime);
    std::vector<JQuestionYesNoAnswer*> cards() const;

    bool canBeAnswered() const;

    bool waitForNextQuestion = true;
    int correctAnswers = 0;  // objects found for the open question
};

}  // namespace Kelvaro
