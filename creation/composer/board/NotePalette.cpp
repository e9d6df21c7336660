/*
 * Keeps the choice of note, third, octave and eraser, and builds from it the keys and the label
 * for what is written. A choice of note, third or octave goes through setNote, which turns the
 * eraser off and sounds the result; onFrame brings the highlights into line.
 */
#include "creation/composer/board/NotePalette.h"

#include "engine/midi/Midi.h"
#include "instruments/keyboard/NoteColor.h"

using namespace engine;

namespace Kelvaro {

REGISTER(NotePalette);

void NotePalette::setNote(int pitchClass) {
    selectedMidiNoteNr = pitchClassOf(pitchClass);
    eraserIsOn = false;
    preview();
}

void NotePalette::toggle(int& setting, int value) {
    // Choosing what is already on turns it off. Major and minor share one setting, as do the two
    // octaves, so one replaces the other.
    setting = setting == value ? 0 : value;
    setNote(selectedMidiNoteNr);
}

void NotePalette::toggleEraser() {
    eraserIsOn = !eraserIsOn;
    octave_ = 0;
}

void NotePalette::preview() const {
    constexpr int channel = 15, piano = 0, middleC = 60, velocity = 80;
    if (player->isRecording()) return;
    midi().out.programChange(piano, channel);
    for (int note : chord(middleC)) midi().out.noteOn(note, velocity, channel, MidiOut::atOnce);
}

std::vector<int> NotePalette::chord(int offset) const {
    constexpr int fifth = 7;
    // With an offset of 60, note 2, the octave above and a minor third, the chord is 74, 77 and
    // 81.
    const int root = offset + selectedMidiNoteNr + octave_;
    if (eraserIsOn) return {};
    return third_ ? std::vector{root, root + third_, root + fifth} : std::vector{root};
}

std::string NotePalette::label() const {
    return noteTexts[selectedMidiNoteNr]->text + (third_ == majorThird   ? "M"
                                                  : third_ == minorThird ? "m"
                                                                         : "");
}

std::string NotePalette::labelOf(const KelvaroSoundClipNote& note) const {
    const bool isChord = note.n.ends_with('M') || note.n.ends_with('m');
    // The name is looked up by the root's number, so it follows the names now in use; the old
    // label gives just its ending, M or m.
    return noteTexts[pitchClassOf(note.c)]->text + (isChord ? note.n.substr(note.n.size() - 1) : "");
}

void NotePalette::onFrame() {
    for (int note = 0; note < std::ssize(noteHighlights); ++note)
        noteHighlights[note]->setActive(!eraserIsOn && note == selectedMidiNoteNr);
    major->setActive(third_ == majorThird);
    minor->setActive(third_ == minorThird);
    octaveUp->setActive(octave_ > 0);
    octaveDown->setActive(octave_ < 0);
    eraser->setActive(eraserIsOn);
}

}  // namespace Kelvaro
