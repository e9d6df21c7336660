/*
 * Keeps the drum board's boxes, switches them and sounds them. `drums_` is one flat list with room
 * for every possible page, in which a box holds the note it strikes, or 0 when off. Taps go
 * through `toggleDrum`, while the player hands `playDrums` one stretch of the loop after another;
 * both end in `strike`, which applies volume and season.
 */
#include <algorithm>

#include "creation/composer/board/KelvaroRhythmBoard.h"
#include "creation/composer/stage/Kelvaromal.h"
#include "engine/midi/Midi.h"

using namespace engine;

namespace Kelvaro {

namespace {

// Applied only when a note is struck, so the boxes keep their plain notes and the season can be
// switched back at once.
int inSeason(int note) { return note == 39 ? 83 : note == 49 ? 84 : note == 50 ? 78 : note; }

}  // namespace

void KelvaroRhythmBoard::setupRhythmLines() {
    // Otherwise the drums of another number of beats would come back with the next `setBeats`.
    otherDrums_.clear();
    clearDrums();
    kelvaromal->syncScene();
}

bool KelvaroRhythmBoard::isSilent() const { return std::ranges::count(drums_, 0) == std::ssize(drums_); }

std::vector<int> KelvaroRhythmBoard::rhythmNotes(int pages) const {
    // Pages lie one after the other, so the first ones are simply the front of the list.
    return {drums_.begin(), drums_.begin() + pages * Perform::drumRows * beats};
}

void KelvaroRhythmBoard::setRhythmNotes(const std::vector<int>& notes) {
    // Overwrites the front only and leaves the rest as it is. The notes must fit the present
    // `beats` and be no longer than `drums_`.
    std::ranges::copy(notes, drums_.begin());
}

void KelvaroRhythmBoard::clearDrums() { drums_.assign(Perform::mostPages * Perform::drumRows * beats, 0); }

int& KelvaroRhythmBoard::drumAt(int row, int box) {
    // Page by page, then row by row, then box by box. With 8 beats and, say, 5 rows, box 11 of row
    // 2 is column 3 of the second page: (1 * 5 + 2) * 8 + 3 = 59.
    return drums_[(box / beats * Perform::drumRows + row) * beats + box % beats];
}

void KelvaroRhythmBoard::toggleDrum(int row, int box) {
    int& note = drumAt(row, box);
    note = note ? 0 : drumNotes[row];
    if (note) strike(note, MidiOut::atOnce);
    kelvaromal->syncScene();
}

void KelvaroRhythmBoard::playDrums(const LoopStretch& stretch) {
    const auto startOf = [this](int box) { return box * boxLength() / 100.; };
    // Begins with the box in which the stretch starts, though that box's own start may lie before
    // it; `holds` sorts this out. If a box lasted 0.5, a stretch from 1.2 to 2.1 would look at
    // boxes 2, 3 and 4.
    for (int box = int(stretch.from / startOf(1)); startOf(box) < stretch.to; ++box) {
        if (!stretch.holds(startOf(box))) continue;
        for (int row = 0; row < Perform::drumRows; ++row)
            if (const int note = drumAt(row, box)) strike(note, stretch.ago(startOf(box)));
    }
}

void KelvaroRhythmBoard::strike(int note, double ago) const {
    // 127 is the highest velocity in MIDI. At 0 nothing is sent, since a note-on without velocity
    // counts as a note-off.
    const int velocity = std::min(kelvaromal->kelvaroPerform->volumes[Perform::drumVolume], 127);
    if (velocity > 0)
        midi().out.noteOn(christmasify ? inSeason(note) : note, velocity, percussionChannel, ago);
}

void KelvaroRhythmBoard::Christmasify() {
    christmasify = !christmasify;
    for (const Part& decoration : christmasifyGOs) decoration->setActive(christmasify);
}

void KelvaroRhythmBoard::drawDrums(int row) {
    for (int column = 0; column < beats; ++column) {
        const bool isOn = drumAt(row, boxNumber(column)) != 0;
        boxAt(row, column).show({.onColour = isOn ? std::optional(onColours[row]) : std::nullopt});
    }
}

}  // namespace Kelvaro
