/*
 * Keeps a notation's place in its song and finds the note behind a MIDI event.
 * UpdatePositionsFromMidi copies what is heard into those positions whose options ask for it,
 * while the Current methods choose between the player and the stored values when they are asked.
 * The note cache must be sized by ResetTrackEventNoteCache, with the player set, before notes are
 * added. The pause methods look their notes up through that cache.
 */
#include "notation/view/NotationPlayState.h"

#include "notation/MidiLinking.h"

namespace Kelvaro::Notation {

std::optional<MidiSeqStates> NotationPlayState::MidiState() const {
    return midiSeqKaraokeScript ? std::optional(midiSeqKaraokeScript->state()) : std::nullopt;
}

// In 6/8 a beat is 4 / 8 = 0.5 quarter notes and a measure 6 * 0.5 = 3, which at a PPQN of 480
// makes 1440 ticks.
float NotationPlayState::MidiQuarterNotesPerBeat() const {
    return midiSeqKaraokeScript ? 4.f / float(midiSeqKaraokeScript->timeSignatureDenominator) : 0;
}

float NotationPlayState::MidiQuarterNotesPerMeasure() const {
    return midiSeqKaraokeScript
               ? MidiQuarterNotesPerBeat() * float(midiSeqKaraokeScript->timeSignatureNumerator)
               : 0;
}

int NotationPlayState::MidiTicksPerMeasure() const {
    return midiSeqKaraokeScript ? int(MidiQuarterNotesPerMeasure() * float(midiSeqKaraokeScript->PPQN)) : 0;
}

void NotationPlayState::ResetPosition(double ticks) {
    positionTime = int(ticks);
    positionTicks = ticks;
}

void NotationPlayState::UpdatePositionsFromMidi() {
    if (!midiSeqKaraokeScript) return;
    // Read once, so that all positions set below agree within a frame.
    const double heard = midiSeqKaraokeScript->heardTicks();
    if (useMidiPosition) {
        positionTime = int(std::lrint(midiSeqKaraokeScript->heardTime() * 1000));
        positionTicks = heard;
    }
    // Each flag stands alone: a position whose flag is off keeps the value it was last given from
    // elsewhere.
    if (useMidiHitWindowPosition) hitWindowPositionTicks = heard;
    if (useMidiFocusHitWindowPosition) focusHitWindowPositionTicks = heard;
    if (useNotationBallPositionTicks) notationBallPositionTicks = heard;
}

double NotationPlayState::CurrentMidiTicks() const {
    return notesFollowPlayer() ? midiSeqKaraokeScript->heardTicks() : positionTicks;
}

int NotationPlayState::CurrentMidiTime120() const {
    // The ticks are converted anew instead of using heardTime(), because the notes' times assume a
    // fixed tempo and the song's may differ.
    return notesFollowPlayer() ? NotationHelper::TicksToMs120(*midiSeqKaraokeScript, CurrentMidiTicks())
                               : positionTime;
}

void NotationPlayState::ResetTrackEventNoteCache() {
    // One empty map for each track. Without a player there are none, and notes added after that
    // are dropped.
    trackEventNoteCache_.assign(midiSeqKaraokeScript ? midiSeqKaraokeScript->tracks().size() : 0, {});
}

void NotationPlayState::AddTrackEventNoteCache(int trackNr, int midiEventNr, Note& note) {
    if (trackNr >= 0 && trackNr < std::ssize(trackEventNoteCache_))
        trackEventNoteCache_[trackNr].emplace(midiEventNr, &note);
}

Note* NotationPlayState::GetNoteByMidiEventNr(int trackNr, int midiEventNr) const {
    // Without a player nothing is found, even if the cache still holds notes.
    if (!midiSeqKaraokeScript || trackNr < 0 || trackNr >= std::ssize(trackEventNoteCache_)) return nullptr;
    const auto found = trackEventNoteCache_[trackNr].find(midiEventNr);
    return found == trackEventNoteCache_[trackNr].end() ? nullptr : found->second.get();
}

bool NotationPlayState::takePauseBefore(int trackNr, int eventNr) {
    Note* note = GetNoteByMidiEventNr(trackNr, eventNr);
    if (!note || !note->pauseBefore()) return false;
    // The pause is used up here, so a second call for the same event returns false and the song
    // isn't held twice.
    note->setPauseBefore(false);
    return true;
}

bool NotationPlayState::takePauseAfter(int trackNr, int eventNr) {
    Note* note = GetNoteByMidiEventNr(trackNr, eventNr);
    if (!note || !note->pauseAfter()) return false;
    note->setPauseAfter(false);
    return true;
}

Color NotationPlayState::NoteColorByHitStatus(HitStatus status) const {
    // A status that was removed from the colour table is drawn black.
    const auto found = noteHitStatusColors().find(status);
    return found == noteHitStatusColors().end() ? Color::black() : found->second;
}

NotationPlayState::HitStatusColors NotationPlayState::defaultColors() {
    using enum Note::NoteHitStatus;
    return {{NONE, Color::black()},
            {SKIP, {0.5f, 0.5f, 0.5f}},
            {UPCOMING, Color::black()},
            {HITTABLE, Note::ORANGE_COLOR},
            {CORRECT, {60 / 255.f, 174 / 255.f, 163 / 255.f}},
            {WRONG, {237 / 255.f, 85 / 255.f, 59 / 255.f}},
            {MISSED, {1, 235 / 255.f, 4 / 255.f}},
            {PAUSED, Note::ORANGE_COLOR}};
}

NotationPlayState::HitStatusColors NotationPlayState::debugColors() {
    constexpr Color cyan{0, 1, 1}, magenta{1, 0, 1};
    // Starts from a copy, so statuses that aren't replaced below, such as CORRECT and WRONG, look
    // the same in both tables.
    HitStatusColors colors = defaultColors();
    colors[HitStatus::UPCOMING] = cyan;
    colors[HitStatus::HITTABLE] = colors[HitStatus::PAUSED] = magenta;
    return colors;
}

}  // namespace Kelvaro::Notation
