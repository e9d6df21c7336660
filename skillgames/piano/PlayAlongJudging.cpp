// Keys against the hit window, and waiting at a note that was missed.

#include <algorithm>

#include "engine/audio/Audio.h"
#include "notation/addons/NoteHighlighter.h"
#include "playalong/hits/NotationKeyHitResult.h"
#include "skillgames/piano/PlayAlongRun.h"
#include "skillgames/piano/SkillGameManagerPiano.h"

using namespace engine;

namespace Kelvaro::SkillGame {

using Notation::NotationKeyHitResult;

/// How far the child's time is from the position that is heard. That rests before the start and after the
/// end, and a sound that comes through the microphone was made a moment ago.
double PlayAlongRun::ticksBesideSong() const {
    constexpr double longestCountIn = 60;
    const double now = audio().now();
    const double before = std::clamp(startHeardAt_ - now, 0., longestCountIn);
    const double after = std::max(0., now - endHeardAt_.value_or(now));
    // As a count-in begins, the end of the teacher's pass is still being heard.
    const double toStart = before > 0 ? double(window().firstTicks) - player().heardTicks() : 0;
    return toStart + player().TimeToTicks((after - before - game().hearingDelay) * player().speed);
}

/// A stroke belongs to the nearest beat. Though the window is open, a late one may still be the count-in's.
bool PlayAlongRun::isCountedIn() const {
    const double now = player().heardTicks() + ticksBesideSong();
    return now >= double(window().firstTicks) - player().TicksPerBeat() / 2.;
}

std::optional<NoteToPlay> PlayAlongRun::noteToPlay() const {
    Note* note = isJudging_ && isCountedIn() ? window().firstNotHitNote() : nullptr;
    const MidiEvent* start =
        note ? player().GetMidiEventForTrack(trackNr(), note->midiEventNoteOnNr) : nullptr;
    if (!start) return {};
    return NoteToPlay{start->data1, note};
}

bool PlayAlongRun::isWaiting() const {
    const Note* note = isJudging_ ? window().firstNotHitNote() : nullptr;
    return note && note->IsPaused();
}

int PlayAlongRun::faults() const {
    return game()._wrongNoteCount + game()._missedNoteCount + game().strayStrokeCount;
}

int PlayAlongRun::judgedNotes() const {
    return game()._correctNoteCount + game()._wrongNoteCount + game()._missedNoteCount;
}

bool PlayAlongRun::takesAnyOctave() const { return game().useAnyOctCorrect; }

/// Who claps all the time hits every note, and so each clap too many costs one. To clap along with the
/// count-in is no fault.
void PlayAlongRun::struckInVain() {
    const bool hasBegun = judgedNotes() > judgedBeforeTurn_;
    if (isJudging_ && !usePauseOnMissedNote && hasBegun) takeBack();
}

bool PlayAlongRun::fits(int midiNoteNr, Note* note) const {
    const int key = game().useAnyNoteCorrect ? NotationKeyHitResult::anyKey : midiNoteNr;
    return NotationKeyHitResult::NoteHit(note, player(), trackNr(), key, game().useAnyOctCorrect).success;
}

/// The first in the window that the key is right for, whatever has been left out. One that a slip has spoiled
/// can be put right until it is time for the next of its pitch. A song that waits does so for one note.
Notation::Note* PlayAlongRun::noteFor(int midiNoteNr) const {
    Note* spoiled = nullptr;
    for (const Ref<Note>& note : window().activeNotes) {
        // A song that goes back brings those that were played, too.
        if (note->IsSkipped() || note->hitStatus() == HitStatus::CORRECT) continue;
        if (!fits(midiNoteNr, note.get())) {
            if (usePauseOnMissedNote) break;
        } else if (note->hitStatus() == HitStatus::WRONG) {
            if (!spoiled) spoiled = note.get();
        } else {
            const double sinceSlip = window().lastTicks - slippedAt_;
            return spoiled && sinceSlip < double(note->ticksOn - spoiled->ticksOn) / 2 ? spoiled : note.get();
        }
    }
    return spoiled;
}

const Notation::Note* PlayAlongRun::keyPressed(int midiNoteNr) {
    if (!isJudging_) return nullptr;
    if (Note* note = noteFor(midiNoteNr)) {
        hits_.push_back({note, window().lastTicks});
        const bool wasAwaited = note->IsPaused();
        note->SetNoteHitStatus(HitStatus::CORRECT);
        if (wasAwaited) MidiAndScrollContinue();
        return note;
    }
    judgeWrong(midiNoteNr);
    if (!game().useAnyNoteCorrect) notation().AddShowNoteHeight(midiNoteNr);
    return nullptr;
}

/// In any octave, and just now: rooms echo.
bool PlayAlongRun::isHeardFromBand(int midiNoteNr) const {
    constexpr double echoBeats = 0.5;
    const MidiSeqKaraokeScript& song = player();
    const double now = song.heardTicks();
    for (int track = 0; track < std::ssize(song.tracks()); ++track) {
        if (song.muteTrack[track]) continue;
        for (const MidiEvent* note :
             song.FindMidiOnEventsBetweenTick(track, now, now - echoBeats * song.TicksPerBeat()))
            if (note->channel != percussionChannel && (note->data1 - midiNoteNr) % 12 == 0) return true;
    }
    return false;
}

/// A slip may have hit a note that was still to come. When that has its own key after all, the slip has cost
/// the note before, in whose place it was made.
bool PlayAlongRun::isPaidFor(int midiNoteNr) {
    const double now = window().lastTicks;
    const auto noteOf = [](const Hit& hit) { return hit.note.get(); };
    for (Hit& hit : hits_) {
        Note* note = hit.note.get();
        const auto distance = [&](double ticks) { return std::abs(double(note->ticksOn) - ticks); };
        if (!note || !fits(midiNoteNr, note) || distance(now) > distance(hit.ticks)) continue;
        const double slippedAt = std::exchange(hit.ticks, now);
        return std::ranges::any_of(notation().notationData().FindSortedNoteList(), [&](const Note* other) {
            return other->ticksOn < note->ticksOn && other->hitStatus() != HitStatus::CORRECT &&
                   !other->IsSkipped() && !std::ranges::count(hits_, other, noteOf) &&
                   std::abs(double(other->ticksOn) - slippedAt) < window().ticksOffsetRight;
        });
    }
    return false;
}

/// It costs one note at the most: it spoils the next, and when that has its own key all the same, it takes
/// the right one back.
void PlayAlongRun::playedWrong(int midiNoteNr) {
    if (!isJudging_ || usePauseOnMissedNote || (isFromMicrophone() && isHeardFromBand(midiNoteNr))) return;
    if (isPaidFor(midiNoteNr)) return;
    if (Note* next = window().firstNotHitNote()) {
        slippedAt_ = window().lastTicks;
        next->SetNoteHitStatus(HitStatus::WRONG);
    } else if (judgedNotes() > judgedBeforeTurn_) {
        takeBack();
    }
}

/// The latest that was right is seen to be so no longer.
void PlayAlongRun::takeBack() {
    ++game().strayStrokeCount;
    const auto isRight = [](const Hit& hit) {
        return hit.note && hit.note->hitStatus() == HitStatus::CORRECT;
    };
    const auto latest = std::find_if(hits_.rbegin(), hits_.rend(), isRight);
    if (latest != hits_.rend()) latest->note->SetNoteHitStatus(HitStatus::WRONG);
    game().UpdateNoteHitScoreCount(/*useStars=*/false);
}

void PlayAlongRun::keyReleased(int midiNoteNr) { notation().RemoveShowNoteHeight(midiNoteNr); }

void PlayAlongRun::Note_OnNoteHitStatusChange(Note& note, HitStatus before, HitStatus status) {
    note.setHighlightColor(note.ColorByHitStatus(status));
    switch (status) {
        case HitStatus::CORRECT:
            notation().initHitGO(note);
            if (before == HitStatus::WRONG) {
                --game()._wrongNoteCount;
                ++game().strayStrokeCount;
            }
            return count(note, game()._correctNoteCount);
        case HitStatus::WRONG:
            notation().initMissGO(note);
            if (before == HitStatus::CORRECT) return;  // taken back, which is counted as a stray stroke
            return count(note, game()._wrongNoteCount);
        case HitStatus::MISSED:
            return count(note, game()._missedNoteCount);
        case HitStatus::PAUSED:
            MidiAndScrollPause(note);
            [[fallthrough]];
        case HitStatus::HITTABLE:
            if (game().useHints &&
                Notation::NoteHighlighter::isKeyShown(note, game().gameManagerScript()).value_or(false))
                piano().highlightPianoNote(note.noteNumber);
            return;
        default:
            return piano().deHighlightPianoNote(note.noteNumber);
    }
}

/// One that is spoiled stays in the window, for its own key.
void PlayAlongRun::count(Note& note, int& counter) {
    ++counter;
    piano().deHighlightPianoNote(note.noteNumber);
    note.hitStatus() == HitStatus::WRONG ? window().UpdateNotes() : void(window().RemoveNote(note));
    game().UpdateNoteHitScoreCount(/*useStars=*/true);
}

// Waiting

void PlayAlongRun::MidiAndScrollPause(const Note& missed) {
    Notation::NotationController& view = notation();
    window().SetSpriteEnabled(false);
    view.focusHitWindowPositionTicks = double(missed.ticksOn);
    view.useFocusHitWindow = true;
    view.ScrollPause();
    endHeardAt_.reset();
    MoveNotationBallToTicks(double(missed.ticksOn), 0.25f);
    player().Pause();
    player().SetBarFromTicks(double(missed.ticksOn), /*play=*/false, /*withPickUpBar=*/true);
}

void PlayAlongRun::MidiAndScrollContinue() {
    Notation::NotationController& view = notation();
    ballMove_.stop();
    window().SetSpriteEnabled(true);
    view.useFocusHitWindow = false;
    view.useNotationBall = view.useNotationBallPositionTicks = true;
    view.useNotationBallRealPosX = usePlayInSections;
    player().Continue();
    view.ScrollResume();
}

/// It hops back to the note, and leaves that to be seen.
void PlayAlongRun::MoveNotationBallToTicks(double ticks, float seconds) {
    Notation::NotationController& view = notation();
    view.useNotationBallRealPosX = true;
    view.useNotationBallPositionTicks = false;
    ballMove_ = tween(view)
                    .value(float(view.notationBallPositionTicks), float(ticks), seconds,
                           [&view](float place) { view.notationBallPositionTicks = place; })
                    .then([&view] { view.useNotationBall = false; });
}

}  // namespace Kelvaro::SkillGame
