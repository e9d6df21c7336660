/*
 * Leads through the making of a story: choosing and naming a character, answering questions,
 * hearing the result. continueToQuestionView opens the questions; from there OnSelect stores an
 * answer, moves the index on and calls SetupQuestion, which puts up the next question or, after
 * the last, hands over to EndSession. The answers go into two maps, one for the wording of later
 * questions and one for the finished story. Which view is active decides what readAloud speaks, so
 * views are switched before it is called.
 */
#include "wordgames/story/CharacterStoryManager.h"

#include <algorithm>
#include <cctype>

#include "app/outside/KelvaroAnalytics.h"
#include "engine/animation/Tween.h"
#include "engine/core/Log.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/World.h"
#include "engine/text/Characters.h"
#include "shared/Speech.h"

namespace Kelvaro {

using namespace engine;

REGISTER(CharacterStoryManager);

namespace {

// Works on a copy, so the stored answers never contain the name. An answer whose type is "name"
// would win over it, because emplace doesn't overwrite.
GapFillings withName(GapFillings answers, const std::string& name) {
    answers.emplace("name", name);
    return answers;
}

Narrator::Clip storySpeech(const std::string& piece) {
    const auto recording = recordingOf("stories", piece);
    return recording ? recording : spokenWord(piece);
}

void bounce(SceneObject& object) { tween(object).punchScale(Vec3(0.12f, 0.12f, 0), 0.4f); }

}  // namespace

CharacterStoryManager& CharacterStoryManager::Instance() {
    return _instance ? *_instance : world().add("CharacterStoryManager").add<CharacterStoryManager>();
}

void CharacterStoryManager::onStart() {
    // A manager that Instance() had to make has no characters, and showCharacter would then take a
    // remainder by zero.
    if (selectableCharacters.empty()) return;
    showCharacter(selectedCharacterIndex);
    nameField->onSelected.connect(*this, [this](InputField* field) {
        // Takes back the red of a refused name. A suggestion is cleared for typing, while a name
        // of the child's own stays.
        field->get<Graphic>()->color = Color::white();
        if (field->text == suggestedName_) field->clear();
    });
    // A child who can't write yet is led on, too.
    nameField->onEnded.connect(*this, [this](InputField* field) {
        if (withoutOuterBlanks(field->text).empty()) field->text = suggestedName_;
    });
}

void CharacterStoryManager::ResetScene() {
    logInfo("------------ RESETTING SCENE ------------");
    scenes().load(scenes().activeName());
}

// The character

void CharacterStoryManager::showCharacter(int index) {
    const int count = int(selectableCharacters.size());
    // Wraps around at both ends: with 5 characters, a step left from 0 gives (-1 + 5) % 5 = 4, and
    // a step right from 4 gives 0.
    selectedCharacterIndex = (index + count) % count;
    selectionViewCharacterDisplay->picture = characterImage = selectableCharacters[selectedCharacterIndex];

    // Has to be worked out before suggestedName_ changes. Compared with the new suggestion, the
    // old one would pass for a typed name and stay in the field.
    const bool hasOwnName = !nameField->text.empty() && nameField->text != suggestedName_;
    suggestedName_ = characterImage->name();
    suggestedName_[0] = char(std::toupper(suggestedName_[0]));
    if (!hasOwnName) nameField->text = suggestedName_;

    if (!characterNameView->isActive()) return;
    bounce(selectionViewCharacterDisplay->object());
    narrator->say(storySpeech(characterImage->name()));
}

void CharacterStoryManager::continueToQuestionView() {
    const std::string name = withoutOuterBlanks(nameField->text);
    // Outer blanks don't count towards the two characters that a name needs. A refusal leaves the
    // view and the earlier characterName as they were.
    if (charactersOf(name).size() < 2) {
        nameField->get<Graphic>()->color = {1, 0, 0, 1};
        return onNameRefused();
    }
    characterName = name;
    // OnSelect never replaces an entry in here, so answers from the story before would otherwise
    // turn up in this one.
    told_.clear();
    questionViewCharacterDisplay->picture = characterImage;
    characterNameView->hide();
    // readAloud would tell the story instead of asking the question if this view were still
    // active.
    storyView->hide();
    questionView->show();
    onNameAccepted();
    SetupQuestion();
}

// Questions

const CharacterStoryDataSO::CharacterStoryQuestion& CharacterStoryManager::question() const {
    return characterStoryData->questions.at(currentQuestionIndex);
}

void CharacterStoryManager::SetupQuestion() {
    // Comes before any call of question(), whose at() throws past the end. A story without
    // questions goes straight to its ending.
    if (currentQuestionIndex >= std::ssize(characterStoryData->questions)) return EndSession();
    DestroyQuestions();
    for (const auto& [type, answer] : selections) logInfo("{0} {1}", type, answer);
    questionTextDisplay->text = filledStory(question().question, withName(selections, *characterName));
    for (const std::string& answer : question().answers) addAnswer(answer);
    readAloud();
}

void CharacterStoryManager::addAnswer(const std::string& answer) {
    auto& cell = *selectTemplate->make(viewportContent.get()).get<SelectCell>();
    cell.object().name = answer;
    cell.text->text = cell.currentAnswer = answer;
    cell.answerNr = cell.object().siblingIndex();
    // Without a blank rfind gives npos, and npos + 1 is 0, so a single word is taken whole; "a red
    // ball" gives "ball".
    const std::string lastWord = answer.substr(answer.rfind(' ') + 1);
    const auto picture = std::ranges::find(illustrations, lastWord, &Picture::name);
    if (picture != illustrations.end()) cell.image->picture = *picture;
    cell.image->object().setActive(picture != illustrations.end());
}

void CharacterStoryManager::DestroyQuestions() {
    // readAnswers walks through these cells between its pauses, so it has to end before they go.
    stopRoutines();
    viewportContent->clear();
}

void CharacterStoryManager::OnSelect(const SelectCell& answerCell) {
    // A second finger may let go of an answer that went with its question.
    if (!questionView->isActive() || answerCell.object().isDoomed()) return;
    // emplace keeps the first answer of a type, the line below the latest. If "cat" and then "dog"
    // answer the same type, the story tells of the cat and later questions of the dog.
    told_.emplace(question().questionType, answerCell.currentAnswer);
    selections[question().questionType] = answerCell.currentAnswer;
    if (answerCell.image->picture) addKeepsake(answerCell.image->picture);
    KelvaroAnalytics::KAmplitude::logEvent(
        "storycreator_select",
        {{"current_question_index", currentQuestionIndex}, {"answer_nr", answerCell.answerNr}});
    // Only now, since question() and the logged index above still mean the answered question.
    // SetupQuestion then clears the cells, answerCell among them, so it mustn't be used after that
    // call.
    ++currentQuestionIndex;
    SetupQuestion();
}

void CharacterStoryManager::addKeepsake(const std::shared_ptr<Picture>& picture) {
    SceneObject& keepsake = keepsakeTemplate->make(keepsakes.get());
    keepsake.getBelow<Image>()->picture = picture;
    bounce(keepsake);
    bounce(questionViewCharacterDisplay->object());
}

void CharacterStoryManager::EndSession() {
    DestroyQuestions();
    // The next story starts from the first question again; continueToQuestionView doesn't set this
    // back.
    currentQuestionIndex = 0;
    fullTextDisplay->text = filledStory(characterStoryData->story, withName(told_, *characterName));
    questionView->hide();
    closeStoryButton->show();
    storyView->show();
    onStoryMade();
    narrator->letChimeRing();
    readAloud();
}

// Speaking

void CharacterStoryManager::readAloud() {
    // A reading of the answers that is still waiting would otherwise go on into the new speech.
    stopRoutines();
    if (storyView->isActive()) return speak(characterStoryData->story, told_);
    speak(question().question, selections);
    run(readAnswers());
}

void CharacterStoryManager::speak(const std::string& text, const GapFillings& answers) {
    // The pieces below queue up one after another, so whatever was being said is dropped first.
    narrator->hush();
    for (const std::string& piece : storyPieces(text, withName(answers, *characterName)))
        narrator->sayNext(storySpeech(piece));
}

/// Each answer swells as it is said.
Routine CharacterStoryManager::readAnswers() {
    // The first wait lets the question finish, the later ones the answer before. The cell is
    // looked up only after the pauses, so no reference to it is held across them.
    for (int number = 0; number < viewportContent->childCount(); ++number) {
        co_await until([this] { return narrator->isSilent(); });
        co_await seconds(0.35f);
        SceneObject& cell = *viewportContent->child(number);
        bounce(cell);
        narrator->say(storySpeech(cell.get<SelectCell>()->currentAnswer));
    }
}

}  // namespace Kelvaro
