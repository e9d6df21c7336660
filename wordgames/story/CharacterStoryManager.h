#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/Template.h"
#include "engine/ui/forms/InputField.h"
#include "shared/Narrator.h"
#include "wordgames/content/WordGameData.h"
#include "wordgames/story/SelectCell.h"
#include "wordgames/story/StoryText.h"

namespace Kelvaro {

/// A child makes a story: picks a character, names it, and fills the gaps by answering questions. All is read
/// aloud; the voice can't say a typed name, and calls the character by what it is.
class CharacterStoryManager : public engine::Component {
public:
    using Part = engine::Ref<engine::SceneObject>;
    using Pictures = std::vector<std::shared_ptr<engine::Picture>>;

    engine::Ref<CharacterStoryDataSO> characterStoryData;
    Part characterNameView, questionView, storyView, closeStoryButton;

    Pictures selectableCharacters;
    engine::Ref<engine::Image> selectionViewCharacterDisplay, questionViewCharacterDisplay;
    engine::Ref<engine::InputField> nameField;

    std::shared_ptr<engine::Template> selectTemplate;
    Part viewportContent;  // holds the answers
    engine::Ref<engine::Label> questionTextDisplay, fullTextDisplay;

    /// An answer that ends in the name of one of these has it as its picture, and it joins the character.
    Pictures illustrations;
    std::shared_ptr<engine::Template> keepsakeTemplate;
    Part keepsakes;

    engine::Ref<Narrator> narrator;
    engine::Event<> onNameAccepted, onNameRefused, onStoryMade;

    int selectedCharacterIndex = 0, currentQuestionIndex = 0;
    std::shared_ptr<engine::Picture> characterImage;
    std::optional<std::string> characterName;
    GapFillings selections;  // the latest answer of each type

    /// Made where the scene has none.
    static CharacterStoryManager& Instance();

    void characterSelectLeft() { showCharacter(selectedCharacterIndex - 1); }
    void characterSelectRight() { showCharacter(selectedCharacterIndex + 1); }
    void continueToQuestionView();
    void SetupQuestion();
    void OnSelect(const SelectCell& answerCell);
    void EndSession();
    void DestroyQuestions();
    void ResetScene();
    /// The question with its answers, or the finished story.
    void readAloud();

    void onCreate() override { _instance = this; }
    void onStart() override;

    FIELDS(characterStoryData, characterNameView, questionView, storyView, closeStoryButton,
           selectableCharacters, selectionViewCharacterDisplay, questionViewCharacterDisplay, nameField,
           selectTemplate, viewportContent, questionTextDisplay, fullTextDisplay, illustrations,
           keepsakeTemplate, keepsakes, narrator, onNameAccepted, onNameRefused, onStoryMade)
    OPERATIONS(characterSelectLeft, characterSelectRight, continueToQuestionView, ResetScene, readAloud)

private:
    const CharacterStoryDataSO::CharacterStoryQuestion& question() const;
    void showCharacter(int index);
    void addAnswer(const std::string& answer);
    void addKeepsake(const std::shared_ptr<engine::Picture>& picture);
    void speak(const std::string& text, const GapFillings& answers);
    engine::Routine readAnswers();

    static inline engine::Ref<CharacterStoryManager> _instance;
    GapFillings told_;           // in the story the first answer of each type stays
    std::string suggestedName_;  // for a child who can't type yet
};

}  // namespace Kelvaro
