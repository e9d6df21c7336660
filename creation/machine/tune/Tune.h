#pragma once

#include <algorithm>
#include <array>

namespace Kelvaro::Machine {

/// How a slot's time is filled.
struct Rhythm {
    int noteBeats = 0;                       // notes in the slot; 0: it is empty
    float noteLengthInRefToQuarterNote = 0;  // of each of them
    bool isRest = false;

    /// How many slots it takes up.
    int width() const { return noteLengthInRefToQuarterNote > 1 ? int(noteLengthInRefToQuarterNote) : 1; }
    bool operator==(const Rhythm&) const = default;
};

constexpr Rhythm twoEighths{2, 0.5f}, quarterNote{1, 1}, halfNote{1, 2}, wholeNote{1, 4}, silence{1, 1, true};

/// One quarter note's room in the grid.
struct Slot {
    Rhythm rhythm;
    bool noteValueSet = false;
    int noteValue = 0;        // C is 0, B is 11
    int noteValueOffset = 0;  // 1 for a sharp

    bool hasBeats() const { return rhythm.noteBeats > 0; }
    bool hasNotes() const { return hasBeats() && !rhythm.isRest; }
    /// A rhythm without a pitch is clapped.
    bool isClapped() const { return hasNotes() && !noteValueSet; }
    int semitones() const { return noteValue + noteValueOffset; }
    bool operator==(const Slot&) const = default;
};

constexpr int channelCount = 4, pageCount = 4, slotsPerPage = 16, slotCount = pageCount * slotsPerPage;

/// What one instrument plays. Slots count through all pages. Those that a long note covers are empty, and
/// what is dropped on one of them goes to that note.
class Channel {
public:
    const Slot& operator[](int index) const { return slots_.at(std::size_t(index)); }
    /// The slot whose long note covers this one, or else itself.
    int controllerOf(int index) const;
    bool isCovered(int index) const { return controllerOf(index) != index; }
    /// Up to the end of the last slot that has beats.
    int length() const;
    /// How many slots a note may take that begins here: none reaches into the next bar.
    static int roomAt(int index, int barLength) { return barLength - index % slotsPerPage % barLength; }

    /// A long note begins earlier where it wouldn't fit, and the note at `index` with it. Gives the slot
    /// where it begins.
    int takeRhythm(int index, Rhythm rhythm, int barLength = 4);
    /// Just there, whatever it covers.
    void setRhythm(int index, Rhythm rhythm);
    /// What was empty or a rest becomes a quarter note.
    void takePitch(int index, int noteValue);
    /// Only a slot with a pitch takes one.
    void takeSharp(int index);
    void clear(int index) { slotFor(index) = {}; }

    bool operator==(const Channel&) const = default;

private:
    Slot& slotFor(int index) { return slots_.at(std::size_t(controllerOf(index))); }

    std::array<Slot, slotCount> slots_;
};

/// All that stands in the machine's grid.
struct Tune {
    int timeSignature = 4;  // beats in a bar: 3 or 4
    std::array<Channel, channelCount> channels;

    /// A page has four bars: in 3/4 time its last four slots stay empty.
    int shownSlots() const { return 4 * timeSignature; }
    bool isShown(int index) const { return index % slotsPerPage < shownSlots(); }
    /// Where a slot is heard, in quarter notes; a page lasts as long as what is shown of it.
    int quartersBefore(int index) const {
        return index / slotsPerPage * shownSlots() + std::min(index % slotsPerPage, shownSlots());
    }
    int slotAt(int quarter) const { return quarter / shownSlots() * slotsPerPage + quarter % shownSlots(); }
    bool hasBeats() const;
    /// The first slot with notes in any channel; 0 without any.
    int firstNote() const;
    /// Nothing beyond the first page of the first channel.
    bool isSimple() const;

    bool operator==(const Tune&) const = default;
};

}  // namespace Kelvaro::Machine
