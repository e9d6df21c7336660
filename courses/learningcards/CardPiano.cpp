/*
 * One component colours the keys of a card's octave, the other plays notes on a fixed channel and
 * ends them after a second. `arrayOfStartedNotes` holds what still has to be ended.
 */
#include "courses/learningcards/CardPiano.h"

#include "engine/midi/Midi.h"

namespace Kelvaro {

using namespace engine;

REGISTER(Educard_PianoHighlight);
REGISTER(KelvaroLearningCardPlayNotes);

namespace {
constexpr int cardChannel = 0, cardVelocity = 80, pianoProgram = 0;
}  // namespace

void Educard_PianoHighlight::HighlightNote(const LearningCardNote& note, bool withName) {
    // Notes of any octave fold onto the twelve keys: 64 lights key 4, as does 76.
    RoundedBox& key = *pianoKeys.at(note.midiNote() % 12);
    key.color = LearningCardNote::FindColorFromColorValue(note.colorValue).value_or(highlightColor);
    key.object().child(0)->setActive(withName);
}

void KelvaroLearningCardPlayNotes::onEnable() { midi().out.prepare(pianoProgram); }

void KelvaroLearningCardPlayNotes::playNote(int noteNr) {
    if (midi().out.programOf(cardChannel) != pianoProgram)
        midi().out.programChange(pianoProgram, cardChannel);
    midi().out.noteOn(noteNr, cardVelocity, cardChannel, MidiOut::atOnce);
    arrayOfStartedNotes.push_back(noteNr);
    callLater(&KelvaroLearningCardPlayNotes::stopNote, 1, noteNr);
}

void KelvaroLearningCardPlayNotes::stopNote(int noteToStop) {
    // Removes all copies of the note, so the later timed call for a repeated note finds none and
    // sends nothing.
    if (std::erase(arrayOfStartedNotes, noteToStop) > 0)
        midi().out.noteOff(noteToStop, cardChannel, MidiOut::atOnce);
}

void KelvaroLearningCardPlayNotes::onDisable() {
    // The waiting calls are dropped because the loop ends their notes now.
    cancelCalls();
    while (!arrayOfStartedNotes.empty()) stopNote(arrayOfStartedNotes.back());
}

}  // namespace Kelvaro
