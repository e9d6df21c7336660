/*
 * Opens and closes what lies over the stage: the band menu, one panel at a time, the instrument
 * ring and the notices. Taps are passed on to the stage or the player, while `onFrame` reads the
 * state of both and sets the buttons by it. Opening something that needs a musician goes through
 * `showNotificationNoBandMember`, which tells the child when nobody is selected. Notices share one
 * canvas and one routine, so a new one replaces the last.
 */
#include "creation/composer/stage/StagePanels.h"

#include "app/localization/Worded.h"
#include "creation/composer/board/KelvaroRhythmBoard.h"
#include "creation/composer/records/ClipNotes.h"
#include "engine/animation/Tween.h"
#include "engine/midi/MidiIn.h"
#include "engine/midi/ShortMessage.h"
#include "engine/ui/Box.h"
#include "engine/ui/CanvasGroup.h"
#include "instruments/keyboard/PianoScript.h"
#include "shared/Reminder.h"

using namespace engine;

namespace Kelvaro {

REGISTER(StagePanels);

namespace {

// The scale is set before the tween, as a notice that has closed was left at 0.1. `OutBack` goes a
// little beyond 1 and then settles there.
void popUp(SceneObject& object) {
    object.show();
    object.transform.setLocalScale(Vec3(0.85f));
    tween(object).scaleTo(1, 0.2f).ease(Ease::OutBack);
}

}  // namespace

void StagePanels::onStart() {
    // Whoever plays on a keyboard of their own touches nothing.
    kelvaromal->get<MidiIn>()->onMessage.connect(
        *this, [this](const ShortMessage&) { get<Reminder>()->startAnew(); });
    // A notice on show is left alone, or each further `onFull` would begin the text and the voice
    // anew.
    kelvaromal->kelvaroPerform->onFull.connect(*this, [this] {
        if (!notificationCanvas->isActive())
            tell("full", "No more notes fit in here. Take some away with the sponge.");
    });
}

void StagePanels::onFrame() {
    // This also holds once the last musician has left, so the ring and the panels that need one
    // close by themselves.
    const bool isEmpty = kelvaromal->selectedPosition() < 0;
    if (isEmpty) hideCircleMenuSelection();
    if (isEmpty && (pianoGameObject->isActive() || bandInstrumentAccessories->isActive())) closePanels();
    for (int position = 0; position < Perform::positions; ++position) {
        const bool isTaken = kelvaromal->characterAt(position);
        newCharacterButtons[position]->setActive(bandMenu->isActive() && !isTaken);
        removeCharactersButtons[position]->setActive(bandMenu->isActive() && isTaken);
    }
    // `exchange` hands back the count that was shown last, so this holds once after a change.
    // `canTakeBack` captures and merges whole scenes, too much for every frame. A change without
    // `syncScene` would leave the button as it was.
    if (std::exchange(shownRevision_, kelvaromal->revision()) != kelvaromal->revision()) {
        takeBackButton->interactable = kelvaromal->canTakeBack();
        takeBackButton->get<CanvasGroup>()->alpha = takeBackButton->interactable ? 1 : 0.35f;
    }
    checkForDrums();
    clearCoveredStage();
}

/// Musicians who move behind a board would have it painted anew in every frame. They can't be hidden, since
/// they have to play on; so they step out of the picture.
void StagePanels::clearCoveredStage() {
    constexpr float outOfSight = 100;
    const bool isCovered =
        kelvaromal->kelvaroRhythmBoard->top->isActive() || kelvaromal->kelvaroSequencerBoard->top->isActive();
    kelvaromal->transform().setLocalPosition({0, isCovered ? outOfSight : 0, 0});
}

void StagePanels::checkForDrums() {
    const CharacterScript* selected = kelvaromal->kelvaroPerform->selectedCharacter();
    const bool isDrummer =
        selected && selected->currentActiveInstrumentName == KelvaroCharacterInstruments::Drums;
    drumsButton->setActive(isDrummer);
    drumSetGO->setActive(isDrummer);
    pianoButton->setActive(!isDrummer);
    kelvaromal->pianoScript->object().setActive(!isDrummer);
}

// Panels

void StagePanels::open(SceneObject* panel) {
    // Null brings back the band menu. The panels are all hidden first, so that no two are open
    // together.
    hideCircleMenuSelection();
    for (const Part& other : panels) other->hide();
    bandMenu->setActive(!panel);
    if (panel) popUp(*panel);
}

void StagePanels::openLiveInstrument() {
    if (!showNotificationNoBandMember()) open(pianoGameObject.get());
}

void StagePanels::openNoteBoard() {
    if (!showNotificationNoBandMember()) open(kelvaromal->kelvaroSequencerBoard->top.get());
}

void StagePanels::showBandCustomize() {
    if (!showNotificationNoBandMember()) open(bandInstrumentAccessories.get());
}

// The piano counts its keys from its offset, which is taken off here so that a drum keeps its
// sound: with an offset of 36, note 38 goes in as 2.
void StagePanels::hitDrum(int note) {
    PianoScript& piano = *kelvaromal->pianoScript;
    piano.playPianoNote(note - piano.pianoOffset);
}

void StagePanels::releaseDrum(int note) {
    PianoScript& piano = *kelvaromal->pianoScript;
    piano.stopPianoNote(note - piano.pianoOffset);
}

void StagePanels::beginNewTune() {
    kelvaromal->kelvaroPerform->hardStop();
    // From an empty one nothing is taken that could come back in place of the tune before.
    if (!kelvaromal->isEmpty()) kelvaromal->erase([this] { kelvaromal->removeAllCharactersAndRhythm(); });
    kelvaromal->kelvaroPerform->setDefaultTempo();
    kelvaromal->kelvaroPerform->goToPage(1);
    open(backgroundSelectionUI.get());
    say("backdrop");
}

void StagePanels::selectBackground() {
    closePanels();
    kelvaromal->kelvaroPerform->StartRecording();
    if (kelvaromal->selectedPosition() < 0) say("somebody");
}

// Instruments

void StagePanels::showCircleMenuSelection() {
    if (showNotificationNoBandMember()) return;
    closePanels();
    // The ring is placed by the button for newcomers, which is hidden while the position is taken
    // but still tells where it lies. The guard above keeps the index from being -1.
    const Box& place = *newCharacterButtons[kelvaromal->selectedPosition()]->get<Box>();
    activeCircleMenu->child("ring")->get<Box>()->position.x = place.position.x;
    activeCircleMenu->show();
    popUp(*activeCircleMenu->child("ring"));
}

// Without an item the instrument stays, and the present one is heard.
void StagePanels::chooseInstrument(SceneObject* item) {
    hideCircleMenuSelection();
    kelvaromal->changeCharacterGameObject(item);
    CharacterScript* selected = kelvaromal->kelvaroPerform->selectedCharacter();
    if (!selected) return;
    const auto instrument = selected->currentActiveInstrumentName;
    // Percussion shares one channel; everything else sounds on the channel of its musician's type.
    selected->playNoteForDuration(heardNote(instrument, selected->pianoInstrumentOffset), 90,
                                  isPercussion(instrument) ? percussionChannel : selected->charNr, 0.6f);
}

// Notifications

bool StagePanels::showNotificationNoBandMember() {
    if (kelvaromal->selectedPosition() >= 0) return false;
    tell("somebody", "Oops! There's no-one on stage. Please pick a band member to start playing.");
    return true;
}

void StagePanels::showNotificationNoInternet() {
    tell("gallery_away",
         "Oops! There seems to be a problem exploring new Zindle Tunes. Please check your internet "
         "connection.");
}

void StagePanels::showNotification(const std::string& text) {
    notificationText->text = text;
    // The former routine would hide the new text after its own four seconds: one that begins at 3
    // would be gone after 1.
    stop(notifying_);
    notifying_ = run(notify());
}

void StagePanels::hideNotification() {
    stop(notifying_);
    notificationCanvas->hide();
}

// One name finds both: `full` gives the text `composer_full` and the clip
// `speech/composer/full.ogg`.
void StagePanels::tell(const std::string& notice, const std::string& english) {
    showNotification(worded("composer_" + notice, english));
    say(notice);
}

void StagePanels::say(const std::string& notice) {
    narrator->say(AudioClip::load("speech/composer/" + notice + ".ogg"));
}

// While the loop runs with something in it, the waiting just begins anew. Otherwise the open panel
// is asked to speak, or this object if none is open.
void StagePanels::remind() {
    if (kelvaromal->kelvaroPerform->isRunning() && !kelvaromal->isSilent())
        return get<Reminder>()->startAnew();
    const auto shown = std::ranges::find_if(panels, [](const Part& panel) { return panel->isActive(); });
    (shown == panels.end() ? object() : **shown).send("say");
}

Routine StagePanels::notify() {
    popUp(*notificationCanvas);
    co_await seconds(4);
    co_await tween(*notificationCanvas).scaleTo(0.1f, 0.2f).ease(Ease::InBack);
    notificationCanvas->hide();
}

}  // namespace Kelvaro
