/*
 * Takes sung pitches one by one, snaps each to a melody note sounding at that tick if it is close
 * enough, and then either lengthens the last span or closes it and starts another. A span that
 * matched is tied to the karaoke bar of its note, whose tick counts it raises and from which the
 * controller works out the score. The karaoke controller also supplies the lane that new spans
 * start in.
 */
#include "playalong/karaoke/FreqSpans.h"

#include "playalong/karaoke/KaraokeController.h"

namespace Kelvaro::Notation {

REGISTER(FreqSpans);

namespace {

/// From 0 to 11.
int semitonesUp(int from, int to) { return PitchLanes::Mod(to - from, 12); }

}  // namespace

bool FreqSpans::IsClosePitch12(int midiNote1, int midiNote2) {
    // Both directions are tried, as 60 to 71 is 11 up but 1 the other way round.
    return semitonesUp(midiNote1, midiNote2) == 1 || semitonesUp(midiNote2, midiNote1) == 1;
}

std::optional<double> FreqSpans::songTime(double ago) const {
    const auto& player = view().midiSeqKaraokeScript;
    // The delay is in real seconds, so at speed 0.5 a pitch heard 0.2 s ago lies 0.1 s back in the
    // song.
    return player ? std::optional(player->heardTime() - ago * player->speed) : std::nullopt;
}

void FreqSpans::AddShowNoteHeightFreqSpan(int midiNote, int midiCents, double time) {
    constexpr int lowestHeard = 21;
    if (midiNote < lowestHeard || !allowFreqSpan || !view().useFreqSpan) return;
    if (!view().IsMidiPlaying() || !view().scrollPanel || !karaokeController) return;
    // A time of 0 or less stands for the present position.
    const double ticks = time > 0 ? view().midiSeqKaraokeScript->TimeToTicks(time) : view().positionTicks;
    // Matching comes first, since whether a span goes on depends on its outcome.
    const Report report = FreqSpanNoteCorrect({long(ticks), midiNote, midiCents});
    if (continuesLastSpan(report)) return UpdateFreqSpan(*lastFreqSpan_, report);
    if (lastFreqSpan_) lastFreqSpan_->Close(karaokeController->useFadeOut);
    lastFreqSpan_ = &CreateFreqSpan(report);
}

/// A neighbour is drawn at the edge of the song's note.
FreqSpans::Report FreqSpans::FreqSpanNoteCorrect(Report sung) const {
    const MidiSeqKaraokeScript& player = *view().midiSeqKaraokeScript;
    for (const auto* event :
         player.FindMidiOnEventsBetweenTick(view().mainMidiTrackNr, double(sung.ticks), -1)) {
        // Sung 59 against a written 60 gives 1: the voice is flat, and the report becomes 60 with
        // 50 cents, which count downwards. Sung 61 gives 11 and becomes 60 with -50. The first
        // event that is equal or a neighbour decides.
        const int way = semitonesUp(sung.midiNote, event->data1);
        if (way == 0) return {sung.ticks, sung.midiNote, sung.midiCents, event};
        if (IsClosePitch12(sung.midiNote, event->data1))
            return {sung.ticks, event->data1, way == 1 ? 50 : -50, event};
    }
    return sung;
}

bool FreqSpans::continuesLastSpan(const Report& report) const {
    constexpr long longestGap = 120;
    const FreqSpan* last = lastFreqSpan_.get();
    if (!last || report.ticks - last->ticksOff > longestGap) return false;
    if (last->pitchHeight != karaokeController->pitchHeight) return false;
    // With a maxTicks of 960, a match at 961 starts a new span.
    if (report.matched) return last->correct && report.ticks <= last->maxTicks;
    // The comparison is with the pitch the span began on, so after 60 both 59 and 61 carry on, but
    // 62 does not.
    return !last->correct && (semitonesUp(last->midiNote, report.midiNote) == 0 ||
                              IsClosePitch12(last->midiNote, report.midiNote));
}

void FreqSpans::UpdateFreqSpan(FreqSpan& span, const Report& report) {
    // The exchange hands back the old end while storing the new one: from 100 to 130 adds 30. A
    // report from before the old end adds nothing.
    const long added = std::max(report.ticks - std::exchange(span.ticksOff, report.ticks), 0L);
    span.AddMidiCents(report.ticks, report.midiCents);
    if (!span.note) return;
    span.note->lastCorrectTick = report.ticks;
    span.note->correctTicks += added;
    karaokeController->CalculateScores();
}

FreqSpan& FreqSpans::CreateFreqSpan(const Report& report) {
    auto& span = view().scrollPanel->scrollerContent->addChild("FreqSpan").add<FreqSpan>();
    span.notationController = &view();
    span.midiNote = report.midiNote;
    span.ticksOn = span.ticksOff = report.ticks;
    span.pitchHeight = karaokeController->pitchHeight;
    span.correct = report.matched;
    span.useLine = span.correct || !view().useFreqSpanLineOnlyIfCorrect;
    span.offsetHeightStrength = FreqSpanCalculateOffsetHeightStrength(report.midiCents);
    // Has to precede the next two steps: it may replace the lane that the base line is computed
    // from, and it sets the maxTicks that AddMidiCents checks.
    if (report.matched) tieToNote(span, *report.matched);
    span.lineBaseIn =
        karaokeController->GetAdjustedKaraokeBaseLineFromMidiNoteMod12(span.midiNote, span.pitchHeight);
    span.AddMidiCents(report.ticks, report.midiCents);
    return span;
}

void FreqSpans::tieToNote(FreqSpan& span, const engine::MidiEvent& noteOn) {
    constexpr long firstReportTicks = 30;
    const MidiSeqKaraokeScript& player = *view().midiSeqKaraokeScript;
    const int track = view().mainMidiTrackNr;
    span.maxTicks = player.GetMidiEventForTrack(track, noteOn.noteOffIndex)->absoluteTime;
    const Note* written =
        view().GetNoteByMidiEventNr(track, player.FindMidiEventIndexInTrack(&noteOn, track));
    span.note = karaokeController->karaokeNoteOf(written);
    if (!span.note) return;
    span.pitchHeight = span.note->pitchHeight;
    span.note->firstCorrectTick = span.ticksOn;
    // The first report has no length yet, so it is credited with a fixed amount. When the voice
    // returns to the same note, correctTicks goes on adding up while firstCorrectTick is set anew.
    span.note->correctTicks += firstReportTicks;
}

}  // namespace Kelvaro::Notation
