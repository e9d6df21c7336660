#pragma once

#include <string>

#include "engine/core/DateTime.h"

namespace Kelvaro::Pitch {

/// What was heard in one block of sound.
struct PitchRecord {
    int RecordIndex = 0;  // counts the blocks
    float Pitch = 0;      // Hz; 0: none
    int MidiNote = 0;     // the nearest; 0: none
    int MidiCents = 0;    // negative when the voice is above the note
    engine::DateTime RecordDateTime;
    double RecordTime = 0;         // seconds into a song, for whoever knows of one
    float EstimatedRawVolume = 0;  // the peak in dB; 0 is full scale, silence is minus infinity

    /// 0 for C up to 11 for B; -1 without a note.
    int ChromaKey() const { return MidiNote == 0 ? -1 : MidiNote % 12; }
    std::string ToString() const;
};

class IPitchProcessor {
public:
    virtual void ProcessPitchRecord(const PitchRecord& record) = 0;

protected:
    ~IPitchProcessor() = default;
};

}  // namespace Kelvaro::Pitch
