#pragma once

#include "instruments/songs/MidiSeqKaraokeScript.h"

namespace Kelvaro::SkillGame {

/// One turn's share of a piece. Bars count from 0.
struct MidiSectionInfo {
    int barBegin = 0, barEnd = 0;      // both included
    int ticksBegin = 0, ticksEnd = 0;  // the end isn't
    bool useTicks = false;             // it doesn't begin and end at bar lines
};

/// How a piece is cut into sections.
struct MidiSectionsInfo {
    int sectionBarSize = 2;
    int firstBarNr = 0;
    int lastBarNr = 0;           // where the level stops; 0: with the piece
    int sectionTicksOffset = 0;  // each section is so much later, for a tune with an upbeat

    int FindMidiBarCount(const MidiSeqKaraokeScript& seq) const;
    int totalSections(const MidiSeqKaraokeScript& seq) const;
    MidiSectionInfo section(const MidiSeqKaraokeScript& seq, int nr) const;
};

}  // namespace Kelvaro::SkillGame
