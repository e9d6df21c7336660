#pragma once

#include <vector>

#include "courses/learningcards/LearningCard.h"
#include "shared/FirstSight.h"
#include "skillgames/cards/CardSkillGameManager.h"

namespace Kelvaro {

/// Five questions, each answered by one of a few learning cards. It begins when it is shown.
class EduCardGuessSkillGame : public engine::Component {
public:
    engine::Ref<KelvaroLevelSO> kelvaroLevel;  // unless one was chosen on a map
    engine::Ref<CardSkillGameManager> cardSkillGameManager;
    engine::Ref<engine::SceneObject> learningCardsView;  // a row, which shrinks until it fits its parent
    std::shared_ptr<engine::Template> learningCardPrefab;
    engine::Ref<engine::Label> questionText;

    std::vector<engine::Ref<LearningCard>> learningCards;
    FirstSight firstSight;  // while they turn

    void sayQuestion();

    void onStart() override;
    void onLateFrame() override;

    FIELDS(kelvaroLevel, cardSkillGameManager, learningCardsView, learningCardPrefab, questionText)
    OPERATIONS(sayQuestion)

private:
    void setupNextRound();
    bool checkIfGameIsFinished() const;
    int cardCount() const;
    void setupQuestion();
    std::string question() const;
    void spawnLearningCards();
    void destroyAllLearningCards();
    void userAnswer(const LearningCard& learningCard);
    /// The right card is marked; after a mistake the others too. Only the tapped one sounds.
    void showCorrectAndWrongAnswers(const LearningCard& tapped);
    bool isCorrect(const LearningCard& card) const {
        return card.learningCard.get() == correctAnswerLearningCard.get();
    }

    engine::Ref<LearningCardSO> correctAnswerLearningCard;
    int cardNrFromCorrectCardList = -1;
    bool userHasAnswered = false;
};

}  // namespace Kelvaro
