#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/assets/ForgivenContent.h"
#include "engine/core/Describe.h"
#include "engine/graphics/Picture.h"

namespace Kelvaro {

/// The words of a word soup; or the answers of the word puzzle, by the level's number.
class WordSoupData : public engine::ForgivenContent {
public:
    std::vector<std::string> wordlist;

    FIELDS(wordlist)
};

class SentenceDataSO : public engine::ForgivenContent {
public:
    std::vector<std::string> sentence;
    std::vector<std::string> sceneNr;  // of each sentence's picture, from 1; 0 or less: none

    FIELDS(sentence, sceneNr)
};

/// Each list has an entry for each question.
class QuizDataSO : public engine::ForgivenContent {
public:
    std::vector<std::string> questions, correctAnswer, wrongAnswer;
    bool hardMode = false;  // four answers in place of two
    std::vector<std::string> wrongAnswer2, wrongAnswer3;
    bool storyMode = false;  // a story comes before each question
    std::vector<std::string> story;
    bool pictureMode = false;
    std::vector<std::shared_ptr<engine::Picture>> QuestionImages;

    FIELDS(questions, correctAnswer, wrongAnswer, hardMode, wrongAnswer2, wrongAnswer3, storyMode, story,
           pictureMode, QuestionImages)
};

/// A story with gaps that a child fills by answering questions.
class CharacterStoryDataSO : public engine::ForgivenContent {
public:
    struct CharacterStoryQuestion {
        std::string question;      // may hold "{name}"
        std::string questionType;  // the gap that its answer fills
        std::vector<std::string> answers;

        FIELDS(question, questionType, answers)
    };

    std::vector<CharacterStoryQuestion> questions;
    std::string story;  // with "{name}", and each question's gap in such braces

    FIELDS(questions, story)
};

}  // namespace Kelvaro
