/*
 * Turns one channel of the machine into written notes and swaps the grid for a card that shows and
 * plays them. learningCardNotes() walks the slots and writes each as a rest, a note or a beamed
 * pair. changeNotationView() silences the machine, fills the card's data, and then has the card
 * draw and play it.
 */
#include "creation/machine/MachineNotation.h"

#include <algorithm>

#include "courses/musicians/GameHelper.h"
#include "shared/Reminder.h"

namespace Kelvaro {

using namespace engine;

REGISTER(MachineNotation);

namespace {

void writeSlot(const Machine::Slot& slot, std::vector<LearningCardNote>& notes) {
    using Written = LearningCardNote;
    if (!slot.hasNotes()) return notes.push_back({.type = Written::NoteType::Rest});
    Written note{.note = Written::NoteNames(slot.noteValue),
                 .noteSize = Written::NoteSize(4 / slot.rhythm.noteLengthInRefToQuarterNote),
                 .accidental = slot.noteValueOffset,
                 .colorValue = Written::ColorValue::Black,
                 .isClapped = slot.isClapped()};
    // Two beats in one slot are written as two notes of the same pitch under one beam.
    if (slot.rhythm.noteBeats == 2) {
        note.beamType = Written::BeamType::Beam_Start;
        notes.push_back(note);
        note.beamType = Written::BeamType::Beam_End;
    }
    notes.push_back(note);
}

}  // namespace

std::vector<LearningCardNote> learningCardNotes(const Machine::Tune& tune, int channel) {
    const Machine::Channel& slots = tune.channels.at(std::size_t(channel));
    std::vector<LearningCardNote> notes;
    for (int index = 0; index < Machine::slotCount; ++index) {
        // Bars are counted afresh on each page.
        const bool beginsBar = index % Machine::slotsPerPage % tune.timeSignature == 0;
        // The end is tested only where a bar begins, so the last bar is completed with rests: in
        // 4/4 a length of 5 stops at index 8. An empty channel counts as length 1 and still gives
        // one bar of rests.
        if (beginsBar && index >= std::max(slots.length(), 1)) break;
        if (tune.isShown(index) && !slots.isCovered(index)) writeSlot(slots[index], notes);
    }
    return notes;
}

void MachineNotation::onStart() {
    // Once the tune is over, its first notes come into view again.
    const Ref player = learningCard->characterScript->midiSeqKaraokeScript();
    player->OnFinished.connect(*this, [player] { player->Stop(); });
}

void MachineNotation::changeNotationView(bool changeToNotation) {
    musicMachine->stopPlaying();
    grid->setActive(!changeToNotation);
    view->setActive(changeToNotation);
    if (!changeToNotation) return learningCard->characterScript->midiSeqKaraokeScript()->Stop();

    musicMachine->exportMidi();
    const Machine::Tune& tune = musicMachine->tune();
    learningCardNotation_.beat = LearningCardNotesSO::Beat(tune.timeSignature - 1);
    learningCardNotation_.multipleNotesList = learningCardNotes(tune, musicMachine->currentChannel());
    learningCardNotation_.midiTextAsset =
        TextAsset::of("the music machine's channel", musicMachine->channelAsSong());
    // The card gets a pointer to the member, so this must outlive the card's use of it.
    learningCard->learningCardNotation = &learningCardNotation_;
    learningCard->characterScript->changeToInstrument(
        Util::GameHelper::FindInstrumentByName(musicMachine->activeInstrument().programEnum), true);
    learningCard->DrawAndPlay();
    learningCard->Midi_PlayMidi();

    // Sixteen bars don't fit on a card.
    using Options = Notation::NotationOptions;
    Options& options = *learningCard->notationController;
    options.adjustmentRule = Options::AdjustmentRule::FIT_HEIGHT;
    options.adjustPosition = Options::AdjustPosition::POSITION_LEFT_AND_SCROLL_FULL;
    options.useFixedPanelFullStaffLines = options.showPositionLine = true;
    options.hitWindowRelPos = {25, 31};  // so that more of what is to come is in sight
}

void MachineNotation::remind() {
    if (learningCard->characterScript->midiSeqKaraokeScript()->state() == MidiSeqStates::Playing)
        view->get<Reminder>()->startAnew();
    else
        view->send("say");
}

}  // namespace Kelvaro
