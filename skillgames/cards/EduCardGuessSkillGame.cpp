/*
 * Runs the quiz round by round: it draws a question, deals the card that answers it among wrong
 * ones, takes a single tap, and two seconds later clears the board for the next round. The score,
 * the voice and the end screen belong to the CardSkillGameManager, which is asked before each
 * round whether the game is over. cardNrFromCorrectCardList ties question and answer together as
 * an index into two lists of the level, so setupQuestion has to run before cards are dealt or
 * anything is said.
 */
#include "skillgames/cards/EduCardGuessSkillGame.h"

#include <fmt/format.h>

#include "app/GameManagerScript.h"
#include "app/localization/KelvaroLocalizedText.h"
#include "app/localization/NoteNames.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"
#include "playerdata/UserManagerScript.h"
#include "shared/Speech.h"

namespace Kelvaro {

using namespace engine;

REGISTER(EduCardGuessSkillGame);

namespace {

/// A chord shows each of its keys, so it would be right for any of them.
bool holdsKeysOf(const LearningCardSO& card, const LearningCardSO& asked) {
    const auto *keys = dynamic_cast<const LearningCardNotesSO*>(&card),
               *askedKeys = dynamic_cast<const LearningCardNotesSO*>(&asked);
    // Only a question about a piano key rules chords out; for other questions, and for cards
    // without notes, this filter lets the card through.
    if (!keys || !askedKeys || asked.learningCardType != LearningCardType::Pianokey) return false;
    // The octave is dropped, so 60 and 72 both give 0. If key 60 is asked for, a chord of 60, 64
    // and 67 counts as holding it and isn't dealt.
    const auto keyOf = [](const LearningCardNote& note) { return note.midiNote() % 12; };
    return std::ranges::all_of(askedKeys->multipleNotesList, [&](const LearningCardNote& note) {
        return std::ranges::find(keys->multipleNotesList, keyOf(note), keyOf) !=
               keys->multipleNotesList.end();
    });
}

}  // namespace

void EduCardGuessSkillGame::onStart() {
    // A level chosen in the game manager replaces the one set on this component.
    if (const auto game = GameManagerScript::instance; game && game->kelvaroLevel)
        kelvaroLevel = game->kelvaroLevel;
    if (!kelvaroLevel || kelvaroLevel->correctLearningCards.empty() ||
        kelvaroLevel->eduCardGuessInstructions.empty())
        return logError("The guessing game has no question with a card that answers it");
    setupNextRound();
}

bool EduCardGuessSkillGame::checkIfGameIsFinished() const {
    return cardSkillGameManager->scoreScript->isGameOver();
}

void EduCardGuessSkillGame::setupNextRound() {
    // Cleared before the check, so no cards are left behind when the game ends here.
    destroyAllLearningCards();
    if (checkIfGameIsFinished()) {
        object().hide();
        return cardSkillGameManager->endSkillGame();
    }
    userHasAnswered = false;
    setupQuestion();
    spawnLearningCards();
    firstSight.begin();
    sayQuestion();
}

/// Not the same one twice running, which would look as if the answer hadn't counted.
void EduCardGuessSkillGame::setupQuestion() {
    const auto& questions = kelvaroLevel->eduCardGuessInstructions;
    // The shorter list sets the limit, as a question without a card, or a card without a question,
    // can't be used.
    const int count = int(std::min(kelvaroLevel->correctLearningCards.size(), questions.size()));
    int& nr = cardNrFromCorrectCardList;
    // The first draw is free. Later ones step on by 1 to count - 1, which can't lead back to the
    // same number: with count 4 and nr 3, a step of 2 gives 5 % 4 = 1. A single question has to
    // repeat.
    nr = nr < 0 || count < 2 ? Random::whole(0, count - 1) : (nr + Random::whole(1, count - 1)) % count;
    correctAnswerLearningCard = kelvaroLevel->correctLearningCards[nr];
    KelvaroLocalizedText::write(*questionText, question(), question());
}

std::string EduCardGuessSkillGame::question() const {
    return withNoteNames(kelvaroLevel->eduCardGuessInstructions[cardNrFromCorrectCardList]);
}

void EduCardGuessSkillGame::sayQuestion() {
    // The number is -1 until the first question is drawn, and this can be called from outside
    // before that.
    if (cardNrFromCorrectCardList < 0) return;
    cardSkillGameManager->voice->say(recordingOf("questions", question()));
}

int EduCardGuessSkillGame::cardCount() const {
    const auto game = GameManagerScript::instance;
    const int own = game && game->useUserSettingsDifficulty ? userManager().pdata().difficulty : 0;
    // Includes the right card, hence at least 2. A level of 1 with an own difficulty of 3 gives 2
    // + 3 = 5 cards.
    return std::max(kelvaroLevel->difficulty, 2) + std::max(own, 0);
}

void EduCardGuessSkillGame::spawnLearningCards() {
    // A copy, so that erasing and shuffling leave the level's own list as it is.
    KelvaroLevelSO::Cards shown = kelvaroLevel->incorrectLearningCards;
    // So one set of cards may serve for both lists.
    std::erase_if(shown, [this](const auto& card) {
        return !card || card.get() == correctAnswerLearningCard.get() ||
               holdsKeysOf(*card, *correctAnswerLearningCard);
    });
    Random::shuffle(shown);
    // Shuffled before the cut, so the wrong cards vary. One place is kept for the right card; a
    // short list simply gives a smaller board.
    shown.resize(std::min(int(shown.size()), cardCount() - 1));
    shown.push_back(correctAnswerLearningCard);
    // Without this second shuffle the right card would stand last each time.
    Random::shuffle(shown);

    for (const auto& asset : shown) {
        LearningCard& card = *learningCardPrefab->make(learningCardsView.get()).get<LearningCard>();
        card.object().name = fmt::format("card{}", learningCards.size() + 1);
        card.learningCard = asset;
        card.hideCardTitle = true;
        card.InitCard(/*withBackground=*/false, /*muteMidiSound=*/true);
        card.onSelected.connect(*this, [this, &card] { userAnswer(card); });
        learningCards.push_back(&card);
    }
}

/// Fits the cards into their room, whatever shape the window has by now.
void EduCardGuessSkillGame::onLateFrame() {
    if (learningCards.empty()) return;
    const Vec2 card = learningCards.front()->get<Box>()->size;
    const Vec2 room = learningCardsView->parent()->get<Box>()->area().size;
    // The first card stands for all in size. Six cards of 200 by 300 in a room of 900 by 300 give
    // min(900 / 1200, 1) = 0.75.
    const float scale = std::min(room.x / (card.x * float(learningCards.size())), room.y / card.y);
    learningCardsView->transform.setLocalScale({scale, scale, 1});
}

void EduCardGuessSkillGame::destroyAllLearningCards() {
    // The list is emptied before the cards close, so onLateFrame finds nothing to measure until
    // new ones are dealt.
    for (const auto& card : std::exchange(learningCards, {})) card->CloseLearningCard();
}

void EduCardGuessSkillGame::userAnswer(const LearningCard& learningCard) {
    // The order matters: a tap that firstSight refuses doesn't reach the exchange, so it doesn't
    // use up the one answer of the round.
    if (!firstSight.isAnswered() || std::exchange(userHasAnswered, true)) return;
    // Counted at once, so that setupNextRound sees the new score when it asks whether the game is
    // over.
    cardSkillGameManager->addToTurnCounter(isCorrect(learningCard));
    showCorrectAndWrongAnswers(learningCard);
    callLater(&EduCardGuessSkillGame::setupNextRound, 2);
}

void EduCardGuessSkillGame::showCorrectAndWrongAnswers(const LearningCard& tapped) {
    for (const auto& card : learningCards) {
        if (isCorrect(*card) || !isCorrect(tapped))
            card->showAnswer(isCorrect(*card), /*playSound=*/card.get() == &tapped);
        // Every card gets its text, also those left unmarked after a right answer.
        card->showNotationCardText();
    }
}

}  // namespace Kelvaro
