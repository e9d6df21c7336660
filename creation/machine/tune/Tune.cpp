/*
 * Edits and measures the grid's channels. A long note is stored in its first slot and the slots it
 * covers stay empty, so edits go through controllerOf to reach the note itself.
 */
#include "creation/machine/tune/Tune.h"

#include <algorithm>

namespace Kelvaro::Machine {

int Channel::controllerOf(int index) const {
    // No note is wider than four slots, so three back is far enough. A half note in slot 6 ends at
    // 8 and so covers 7.
    for (int earlier = std::max(index - wholeNote.width() + 1, 0); earlier < index; ++earlier)
        if (earlier + (*this)[earlier].rhythm.width() > index) return earlier;
    return index;
}

int Channel::length() const {
    for (int index = slotCount - 1; index >= 0; --index)
        if ((*this)[index].hasBeats()) return index + (*this)[index].rhythm.width();
    return 0;
}

int Channel::takeRhythm(int index, Rhythm rhythm, int barLength) {
    index = controllerOf(index);
    // A whole note dropped on slot 6 has room for 2 of its 4 slots, so it begins at 4. A note that
    // covers the new start is cleared, and the held pitch moves there before setRhythm empties the
    // slots behind it.
    const int start = index - std::max(rhythm.width() - roomAt(index, barLength), 0);
    if (isCovered(start)) clear(start);
    if (const Slot held = (*this)[index]; held.hasNotes()) slotFor(start) = held;
    setRhythm(start, rhythm);
    return start;
}

void Channel::setRhythm(int index, Rhythm rhythm) {
    std::fill_n(slots_.begin() + index + 1, rhythm.width() - 1, Slot());
    // A rest keeps no pitch.
    if (rhythm.isRest) clear(index);
    slotFor(index).rhythm = rhythm;
}

void Channel::takePitch(int index, int noteValue) {
    Slot& slot = slotFor(index);
    // A new pitch drops an earlier sharp.
    slot = {
        .rhythm = slot.hasNotes() ? slot.rhythm : quarterNote, .noteValueSet = true, .noteValue = noteValue};
}

void Channel::takeSharp(int index) {
    Slot& slot = slotFor(index);
    if (slot.noteValueSet) slot.noteValueOffset = 1;
}

bool Tune::hasBeats() const {
    return std::ranges::any_of(channels, [](const Channel& channel) { return channel.length() > 0; });
}

int Tune::firstNote() const {
    for (int index = 0; index < slotCount; ++index)
        if (std::ranges::any_of(channels, [&](const Channel& channel) { return channel[index].hasNotes(); }))
            return index;
    return 0;
}

bool Tune::isSimple() const {
    return channels[0].length() <= slotsPerPage &&
           std::all_of(channels.begin() + 1, channels.end(), [](auto& other) { return other.length() == 0; });
}

}  // namespace Kelvaro::Machine
