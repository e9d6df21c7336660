#pragma once

#include "courses/content/KelvaroLevelSO.h"
#include "courses/learningcards/CardPiano.h"
#include "courses/learningcards/KelvaroTimer.h"
#include "courses/learningcards/LearningCardNotationManager.h"
#include "engine/text/Label.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

/// A card on the screen: it grows in, turns over, shows and plays what it teaches, and goes when its time is
/// up. Make one from its template, give it `learningCard`, and call `InitCard`.
class LearningCard : public engine::Component {
public:
    using Thing = engine::Ref<engine::SceneObject>;

    engine::Ref<LearningCardSO> learningCard;
    engine::Ref<KelvaroLevelSO> kelvaroLevel;  // an instrument card plays its song
    bool selfInitCard = false;
    bool hideCardTitle = false;
    bool showTimerAndCloseClearningTime = true;
    bool cardOpened = false;
    engine::Event<> onSelected, onClosed;

    Thing blackBackground, card, cardBack, hand, correctAnswerGO, incorrectAnswerGO;
    engine::Ref<engine::Label> noteNameText;  // the title, also of an instrument
    engine::Ref<KelvaroTimer> kelvaroTimer;

    // The faces; all are hidden at first.

    Thing stage;                                                      // where a musician stands
    std::vector<std::shared_ptr<engine::Template>> characterPrefabs;  // by `KelvaroCharacter`
    float characterScale = 1;
    engine::Ref<CharacterScript> characterScript;
    engine::Ref<LearningCardNotationManager> learningCardNotationManager;
    Thing informationCard;
    engine::Ref<engine::Label> informationCardTitle, InformationCardBody;
    engine::Ref<engine::Image> informationCardImage;
    engine::Ref<Educard_PianoHighlight> educard_PianoHighlight;

    /// A muted card neither speaks nor plays.
    void InitCard(bool withBackground, bool muteMidiSound);
    void openCard();
    /// One that isn't open yet opens instead.
    void CloseLearningCard();
    void userSelectedCard() {
        if (cardOpened) onSelected();
    }
    void showAnswer(bool correct, bool playSound);
    /// Gives its name away.
    void showNotationCardText();
    /// Plays its notes again.
    void updateCard() { learningCardNotationManager->Midi_PlayMidi(); }

    void onStart() override;
    void onDisable() override { cancelCalls(); }

    FIELDS(learningCard, kelvaroLevel, selfInitCard, hideCardTitle, showTimerAndCloseClearningTime,
           blackBackground, card, cardBack, hand, correctAnswerGO, incorrectAnswerGO, noteNameText,
           kelvaroTimer, stage, characterPrefabs, characterScale, learningCardNotationManager,
           informationCard, informationCardTitle, InformationCardBody, informationCardImage,
           educard_PianoHighlight)
    OPERATIONS(openCard, CloseLearningCard, userSelectedCard, updateCard)

private:
    /// None where the asset is of another class.
    template <class Asset>
    Asset* as() const {
        return dynamic_cast<Asset*>(learningCard.get());
    }

    engine::Routine appear();
    engine::Routine turn();
    void makeCharacter(KelvaroCharacter who);
    void setTitle(const std::string& displayName);
    /// Without it the notes stand in the middle of the card.
    void showTitle(bool isShown);
    void closeAfter(float time);
    /// Until its name has been said, but that long at least.
    float timeForSpeech(float least) const;

    void initCorrectCard();
    engine::Routine playInstrument(engine::Ref<LearningCardInstrumentSO> asset);
    engine::Routine showNotation(engine::Ref<LearningCardNotesSO> asset);
    engine::Routine showPianoKeys(engine::Ref<LearningCardNotesSO> asset);
    void showInformation(const LearningCardInformationSO& asset);
    void showPrefab();

    bool isMuted_ = false;
};

}  // namespace Kelvaro
