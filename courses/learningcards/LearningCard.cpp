/*
 * A card grows in with its back to the child, turns over once and then fills the face that suits
 * its asset. `onStart` leads through `appear`, `openCard` and `turn` to `initCorrectCard`, which
 * starts the speech and picks the face. The faces set the closing timer from the length of the
 * speech or song, and its end calls `CloseLearningCard`, which destroys the card. `isMuted_` runs
 * through all of this: it keeps the narrator and the musicians quiet and shortens the waits.
 */
#include "courses/learningcards/LearningCard.h"

#include "app/localization/KelvaroLocalizedText.h"
#include "app/localization/NoteNames.h"
#include "engine/animation/Tween.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"
#include "shared/Narrator.h"

namespace Kelvaro {

using namespace engine;

REGISTER(LearningCard);

namespace {

// No width at all: the moment of the turn at which back and face can be swapped unseen.
constexpr Vec3 edgeOn{0, 1, 1};

}  // namespace

void LearningCard::onStart() {
    if (selfInitCard) InitCard(/*withBackground=*/false, /*muteMidiSound=*/false);
    kelvaroTimer->OnTimerFinished.connect(*this, [this] { CloseLearningCard(); });
    run(appear());
}

void LearningCard::InitCard(bool withBackground, bool muteMidiSound) {
    isMuted_ = muteMidiSound;
    blackBackground->setActive(withBackground);
}

// Opening and closing

Routine LearningCard::appear() {
    constexpr float growing = 0.25f, patience = 2;
    cardBack->transform.setLocalScale({0, 0, 1});
    // The card may be destroyed while it still grows, so the callback holds a `Ref` and checks it.
    tween(*cardBack).scaleTo(1, growing).ease(Ease::OutCubic).then([card = Ref(this)] {
        if (card) card->openCard();
    });
    co_await seconds(patience);
    hand->setActive(!cardOpened);
}

void LearningCard::openCard() {
    // Both the end of the growth and `CloseLearningCard` can come here, and the card must turn
    // just once.
    if (!std::exchange(cardOpened, true)) run(turn());
}

Routine LearningCard::turn() {
    constexpr float half = 0.15f;  // seconds
    hand->hide();
    co_await tween(*cardBack).scaleTo(edgeOn, half).ease(Ease::OutCubic);
    cardBack->hide();
    card->transform.setLocalScale(edgeOn);
    card->show();
    // A notation takes its measure from a face that has a width.
    const Tween widening = tween(*card).scaleTo(1, half).ease(Ease::InQuart);
    co_await until([widening] { return !widening.isRunning(); });
    // Without an asset the card turns over and its face stays as it is.
    if (learningCard) initCorrectCard();
}

void LearningCard::CloseLearningCard() {
    // Closing a card that hasn't been turned yet turns it instead, so it takes a second call to
    // close it.
    if (!cardOpened) return openCard();
    // The timer and a call from elsewhere may both close the card; the second finds it doomed, and
    // `onClosed` isn't raised again.
    if (object().isDoomed()) return;
    if (auto* voice = world().find<Narrator>(); voice && !isMuted_) voice->hush();
    object().hide();
    world().destroy(object());
    onClosed();
}

void LearningCard::closeAfter(float time) {
    // With the flag off the card stays until something else closes it.
    if (showTimerAndCloseClearningTime) kelvaroTimer->startCountDownTimer(time);
}

// The faces

void LearningCard::initCorrectCard() {
    // The speech has to be queued before a face is shown, since the faces ask `timeForSpeech` how
    // long it will last.
    if (auto* voice = world().find<Narrator>(); voice && !isMuted_) {
        const bool isSung = areNotesSung() && learningCard->sungSpeech;
        voice->sayNext(isSung ? learningCard->sungSpeech : learningCard->speech);
    }
    const LearningCardType type = learningCard->learningCardType;
    if (type == LearningCardType::Prefab) return showPrefab();
    // The routines take their asset as a `Ref` by value, because they go on after this method has
    // returned. `showInformation` is done at once and takes a plain reference.
    if (auto* instrument = as<LearningCardInstrumentSO>()) run(playInstrument(instrument));
    if (auto* information = as<LearningCardInformationSO>()) showInformation(*information);
    if (auto* notes = as<LearningCardNotesSO>())
        run(type == LearningCardType::Pianokey ? showPianoKeys(notes) : showNotation(notes));
}

float LearningCard::timeForSpeech(float least) const {
    const auto* voice = isMuted_ ? nullptr : world().find<Narrator>();
    // With 4.2 seconds of speech left and at least 1.5 wanted this gives 4.2; a muted card or a
    // scene without a narrator gives 1.5.
    return voice ? std::max(least, float(voice->secondsLeft())) : least;
}

void LearningCard::setTitle(const std::string& displayName) {
    const std::string name = withNoteNames(displayName);
    KelvaroLocalizedText::write(*noteNameText, name, name);
    showTitle(!hideCardTitle);
}

void LearningCard::showTitle(bool isShown) {
    constexpr float roomForTitle = 70;
    noteNameText->object().setActive(isShown);
    // The notation and the piano keys move up to make room for the title, and back to the middle
    // without it.
    for (SceneObject* face : {&learningCardNotationManager->object(), &educard_PianoHighlight->object()})
        face->get<Box>()->position.y = isShown ? roomForTitle : 0;
}

void LearningCard::makeCharacter(KelvaroCharacter who) {
    // A character beyond the list leaves `characterScript` null, which callers have to check.
    if (std::size_t(who) >= characterPrefabs.size()) return;
    characterScript = characterPrefabs[std::size_t(who)]->make(stage.get()).get<CharacterScript>();
    characterScript->transform().setLocalScale({characterScale, characterScale, 1});
}

Routine LearningCard::playInstrument(Ref<LearningCardInstrumentSO> asset) {
    using enum KelvaroCharacterInstruments;
    constexpr float breath = 0.3f, afterSong = 2.5f;
    setTitle(asset->displayName);
    makeCharacter(asset->character);
    if (!characterScript) co_return;
    characterScript->currentActiveInstrumentName = asset->instrument;
    // A muted card shows the musician with the instrument but gets neither a song nor a closing
    // timer.
    if (isMuted_) co_return;
    co_await seconds(timeForSpeech(breath));

    const Ref player = characterScript->midiSeqKaraokeScript();
    const bool isKit = asset->instrument == Drums || asset->instrument == Standard;
    // The level's own song comes before the player's. It is loaded here because both `Play` and
    // the duration below depend on it.
    player->Initialize(kelvaroLevel && kelvaroLevel->fileAsset ? kelvaroLevel->fileAsset
                                                               : player->midiFileTextAsset);
    if (isKit) player->overridePercussionNote = asset->overridePercNote;
    player->Play();
    // The name was already set above so that the musician is seen with the instrument during the
    // speech, hence the force.
    characterScript->changeToInstrument(asset->instrument, /*force=*/true);
    if (isKit) characterScript->callLater(&CharacterScript::highlightSVGInstrument, 0.05f);
    // A song of 8 seconds closes the card after 10.5.
    closeAfter(float(player->duration()) + afterSong);
}

Routine LearningCard::showNotation(Ref<LearningCardNotesSO> asset) {
    setTitle(asset->displayName);
    if (!isMuted_) makeCharacter(asset->kelvaroCharacter);
    if (characterScript) {
        characterScript->overrideMidi = true;
        characterScript->get<Box>()->position = {300, 8000};  // only to be heard
    }
    // The manager gets its notation and musician before it is shown. On a muted card the musician
    // is null.
    learningCardNotationManager->learningCardNotation = asset;
    learningCardNotationManager->characterScript = characterScript;
    learningCardNotationManager->object().show();
    constexpr float beforeNotes = 1.5f, fromNotes = 4;  // seconds
    const float speech = timeForSpeech(beforeNotes);
    // Started before the wait, so it counts the speech too: 1.5 seconds of it make 5.5, which
    // leaves 4 from the first note.
    closeAfter(speech + fromNotes);
    co_await seconds(speech);
    learningCardNotationManager->Midi_PlayMidi();
}

Routine LearningCard::showPianoKeys(Ref<LearningCardNotesSO> asset) {
    setTitle(asset->displayName);
    educard_PianoHighlight->object().show();
    for (const auto& note : asset->multipleNotesList)
        educard_PianoHighlight->HighlightNote(note, !hideCardTitle);
    constexpr float beforeNotes = 3, fromNotes = 2;  // seconds
    const float speech = timeForSpeech(beforeNotes);
    closeAfter(speech + fromNotes);
    // Comes after `closeAfter`, so that a silent card still closes by itself.
    if (isMuted_ || asset->muteMIDI) co_return;
    co_await seconds(speech);
    // The notes start together, as a chord, and end after a second, within the two that the card
    // stays open.
    for (const auto& note : asset->multipleNotesList)
        educard_PianoHighlight->get<KelvaroLearningCardPlayNotes>()->playNote(note.midiNote());
}

void LearningCard::showInformation(const LearningCardInformationSO& asset) {
    informationCardTitle->text = asset.title;
    InformationCardBody->text = asset.body;
    informationCardImage->picture = asset.titleImage;
    informationCard->show();
    closeAfter(timeForSpeech(5));
}

void LearningCard::showPrefab() {
    SceneObject& holder = card->addChild("holder");
    holder.transform.setLocalScale({0.3f, 0.3f, 1});
    if (learningCard->learningCardPrefab) learningCard->learningCardPrefab->make(&holder).show();
    // Goes straight to the timer, so such a card closes even where
    // `showTimerAndCloseClearningTime` is off.
    kelvaroTimer->startCountDownTimer(learningCard->learningCardPrefabTime);
}

// As an answer

void LearningCard::showAnswer(bool correct, bool playSound) {
    SceneObject& mark = correct ? *correctAnswerGO : *incorrectAnswerGO;
    mark.show();
    if (auto* sound = mark.get<AudioSource>(); sound && playSound) sound->play();
}

void LearningCard::showNotationCardText() {
    // The flag is changed as well, or a later `setTitle` would hide the title again.
    hideCardTitle = false;
    showTitle(true);
}

}  // namespace Kelvaro
