/*
 * Cuts a piece into turns of sectionBarSize bars, counted by totalSections() and described one at
 * a time by section(). With a positive sectionTicksOffset the cuts move off the bar lines, and
 * lengths are measured in ticks instead of bars.
 */
#include "skillgames/piano/MidiSections.h"

#include <algorithm>
#include <cmath>

namespace Kelvaro::SkillGame {

int MidiSectionsInfo::FindMidiBarCount(const MidiSeqKaraokeScript& seq) const {
    // lastBarNr acts as an exclusive end: 8 lets bars 0 to 7 through. The count starts at bar 0,
    // not at firstBarNr.
    return lastBarNr <= 0 ? seq.barCount() : std::min(seq.barCount(), lastBarNr);
}

int MidiSectionsInfo::totalSections(const MidiSeqKaraokeScript& seq) const {
    if (sectionTicksOffset <= 0)
        return int(std::ceil(double(FindMidiBarCount(seq) - firstBarNr) / sectionBarSize));
    const auto ticksOf = [&](int bar) {
        return std::min(sectionTicksOffset + seq.BarToTicksNr0(bar), seq.totalTicks);
    };
    const int length = ticksOf(FindMidiBarCount(seq)) - ticksOf(firstBarNr) - sectionTicksOffset;
    return int(std::ceil(double(length) / (sectionBarSize * seq.TicksPerBar())));
}

MidiSectionInfo MidiSectionsInfo::section(const MidiSeqKaraokeScript& seq, int nr) const {
    const int offset = std::max(0, sectionTicksOffset), lastBar = seq.barCount() - 1;
    // With two-bar sections, bars of 1920 ticks and an offset of 480, section 1 covers bars 2 and
    // 3 and runs from tick 4320 to 8160. That end lies in bar 4, so a long enough piece gets 4 as
    // barEnd.
    const int first = firstBarNr + nr * sectionBarSize;
    const int last = std::min(first + sectionBarSize, FindMidiBarCount(seq)) - 1;
    const int end = seq.BarToTicksNr0(last + 1) + offset;
    MidiSectionInfo info{first, last, seq.BarToTicksNr0(first) + offset, std::min(end, seq.totalTicks),
                         offset > 0};
    if (!info.useTicks) return info;
    // One that would end in the last bar but one shows the rest of the piece too.
    const int barOfEnd = std::min(seq.TicksToBarNr0(end), lastBar);
    info.barEnd = barOfEnd < std::max(lastBar - 1, last) ? barOfEnd : std::max(lastBar, last);
    return info;
}

}  // namespace Kelvaro::SkillGame
