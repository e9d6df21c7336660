#pragma once

#include <optional>

namespace Kelvaro {

/// What shows sung pitches on a song's notation, and judges them.
class ISungPitches {
public:
    /// Where the song was being heard that many seconds ago; none without a song.
    virtual std::optional<double> songTime(double ago) const = 0;
    /// `time` is seconds into the song; 0: now.
    virtual void AddShowNoteHeightFreqSpan(int midiNote, int midiCents, double time) = 0;

protected:
    ~ISungPitches() = default;
};

}  // namespace Kelvaro
