#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/ui/Image.h"
#include "shared/KelvaroCharacterInstruments.h"

namespace Kelvaro {

/// One card of a board: a memory card that turns over, or an instrument that lies face up.
class Card : public engine::Component {
public:
    enum class CardType { MemoryCard = 0, InstrumentCard = 1 };

    CardType cardType = CardType::MemoryCard;
    std::shared_ptr<engine::Picture> sVGAsset;  // its front
    int memoryCardNr = 0;                       // the two of a pair share it
    KelvaroCharacterInstruments kelvaroMidiInstrument = KelvaroCharacterInstruments::None;
    std::shared_ptr<engine::AudioClip> soundAudioClip;  // heard as it is turned, through the source beside it
    bool cardUsed = false;                              // its pair is found
    engine::Event<> onChosen;

    std::shared_ptr<engine::Picture> backSideAsset;
    engine::Ref<engine::SceneObject> face;  // what moves
    engine::Ref<engine::Image> svgImage;
    engine::Ref<engine::SceneObject> correctFrame, wrongFrame;
    engine::Ref<engine::AudioSource> cardAudioGO;  // the sound of turning
    float cardAnimationSpeed = 0.22f;              // seconds

    void spawnCard();
    /// It was tapped.
    void showCard();
    void hideCard() { run(hideCardCO()); }
    void flashCorrect() { run(flash(correctFrame)); }
    void flashWrong() { run(flash(wrongFrame)); }
    void setCardSelectable(bool isSelectable) { canBeSelected = isSelectable; }
    bool isCardSelectable() const { return canBeSelected && !isFaceUp_ && !cardUsed; }

    FIELDS(backSideAsset, face, svgImage, correctFrame, wrongFrame, cardAudioGO, cardAnimationSpeed)
    OPERATIONS(showCard)

private:
    engine::Routine spawnCardCO();
    engine::Routine showCardCO();
    engine::Routine hideCardCO();
    engine::Routine turnTo(std::shared_ptr<engine::Picture> picture);
    engine::Routine flash(engine::Ref<engine::SceneObject> frame);
    void selectCard();

    bool canBeSelected = false;
    bool isFaceUp_ = false;  // of a memory card, from the tap until it has been turned back
};

}  // namespace Kelvaro
