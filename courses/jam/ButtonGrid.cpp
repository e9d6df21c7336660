/*
 * Turns a button into notes, alone or as a chord, and plays them on the musician's channel.
 * `sounding_` keeps the notes that were really sent, so a release ends the right ones even if
 * `useChords` or `octave` has changed since.
 */
#include "courses/jam/ButtonGrid.h"

#include "engine/midi/Midi.h"

using namespace engine;

namespace Kelvaro {

REGISTER(ButtonGrid);

namespace {

/// Semitones above the root, in the order of the buttons.
const std::vector<std::vector<int>> chordShapes{
    {0, 4, 5, 7},           // added fourth
    {0, 4, 7, 14},          // added ninth
    {0, 2, 4, 7},           // added second
    {0, 4, 8},              // augmented
    {0, 3, 6},              // diminished
    {0, 3, 6, 9},           // diminished seventh
    {0, 4, 7, 10, 14, 17},  // eleventh
    {0, 7},                 // fifth
    {0, 3, 6, 10},          // half diminished
    {0, 4, 7},              // major
    {0, 4, 7, 11, 14, 17},  // major eleventh
    {0, 4, 7, 11, 14},      // major ninth
};

}  // namespace

std::vector<int> ButtonGrid::notesOf(int buttonNr) const {
    std::vector<int> notes = useChords ? chordShapes.at(std::size_t(buttonNr)) : std::vector{buttonNr};
    // In octave 5 the major button's 0, 4, 7 become 60, 64, 67.
    for (int& note : notes) note += 12 * octave;
    return notes;
}

void ButtonGrid::ButtonPressed(int buttonNr) {
    // A second press without a release would otherwise overwrite the list of notes still to be
    // ended.
    ButtonReleased(buttonNr);
    channel_ = characterScript->charNr;
    for (int note : sounding_[buttonNr] = notesOf(buttonNr))
        midi().out.noteOn(note, useChords ? 80 : 100, channel_, MidiOut::atOnce);
    characterScript->strumInstrument(0);
    if (!playedName) return;
    // Found by position, so the buttons must stand in the order of `chordShapes`.
    const SceneObject& button = *object().child("chord")->child(buttonNr);
    playedName->text = useChords ? button.getBelow<Label>()->text : "";
}

void ButtonGrid::ButtonReleased(int buttonNr) {
    // A button that isn't sounding yields an empty handle, and nothing is sent.
    if (const auto button = sounding_.extract(buttonNr))
        for (int note : button.mapped()) midi().out.noteOff(note, channel_, MidiOut::atOnce);
}

void ButtonGrid::onDisable() {
    while (!sounding_.empty()) ButtonReleased(sounding_.begin()->first);
}

}  // namespace Kelvaro
