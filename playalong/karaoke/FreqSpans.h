#pragma once

#include <optional>

#include "instruments/detection/ISungPitches.h"
#include "playalong/karaoke/FreqSpan.h"

namespace Kelvaro::Notation {

class KaraokeController;
class NotationController;

/// Judges each sung pitch against the melody, in any octave and a semitone either way, and draws it as
/// spans. It stands beside a notation's controller.
class FreqSpans final : public engine::Component, public ISungPitches {
public:
    /// For every notation at once.
    static inline bool allowFreqSpan = true;

    /// Without one, pitches are dropped.
    Ref<KaraokeController> karaokeController;

    FreqSpan* lastFreqSpan() const { return lastFreqSpan_.get(); }
    /// Whether they are a semitone apart, in whatever octaves.
    static bool IsClosePitch12(int midiNote1, int midiNote2);
    static int FreqSpanCalculateOffsetHeightStrength(int midiCents) {
        return (midiCents > 25) - (midiCents < -25);
    }

    std::optional<double> songTime(double ago) const override;
    void AddShowNoteHeightFreqSpan(int midiNote, int midiCents, double time) override;

private:
    /// A sung pitch, as it is drawn.
    struct Report {
        long ticks;
        int midiNote, midiCents;
        const engine::MidiEvent* matched = nullptr;  // the song's note, where it is right
    };

    NotationController& view() const { return *get<NotationController>(); }
    Report FreqSpanNoteCorrect(Report sung) const;
    bool continuesLastSpan(const Report& report) const;
    void UpdateFreqSpan(FreqSpan& span, const Report& report);
    FreqSpan& CreateFreqSpan(const Report& report);
    void tieToNote(FreqSpan& span, const engine::MidiEvent& noteOn);

    Ref<FreqSpan> lastFreqSpan_;
};

}  // namespace Kelvaro::Notation
