// Keys against the hit window, and waiting at a note that was missed.

#include <algorithm>

#include "engine/audio/Audio.h"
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

std::optional<NoteToPlay> PlayAlongRun::noteToPlay() const {
    Note* note = isJudging_ ? window().firstNotHitNote() : nullptr;
    const MidiEvent* start =
        note ? player().GetMidiEventForTrack(trackNr(), note->midiEventNoteOnNr) : nullptr;
    if (!start) return {};
    return NoteToPlay{start->data1, note};
}

int PlayAlongRun::faults() const {
    return game()._wrongNoteCount + game()._missedNoteCount + game().strayStrokeCount;
}

int PlayAlongRun::judgedNotes() const {
    return game()._correctNoteCount + game()._wrongNoteCount + game()._missedNoteCount;
}

/// Small hands often clap twice where they mean to once.
bool PlayAlongRun::isSecondHalfOfStroke() {
    constexpr double longestStroke = 0.18;  // the quickest notes are twice as far apart
    const double madeAt = audio().now() - piano().pressAge;
    if (madeAt - lastStrokeAt_ < longestStroke) return true;
    lastStrokeAt_ = madeAt;
    return false;
}

/// Who claps all the time hits every note, and so each clap too many costs one. To clap along with the
/// count-in is no fault.
void PlayAlongRun::struckInVain() {
    if (!isJudging_ || usePauseOnMissedNote || isSecondHalfOfStroke() || judgedNotes() == judgedBeforeTurn_)
        return;
    ++game().strayStrokeCount;
    game().UpdateNoteHitScoreCount(/*useStars=*/false);
}

/// Who has left out a note, or wasn't heard, and goes on in time plays the next ones right: a key that fits
/// a later note, and is nearer to it, isn't judged against those before.
void PlayAlongRun::passOverMissedNotes(int key) {
    const auto fits = [&](Note* note) {
        return NotationKeyHitResult::NoteHit(note, player(), trackNr(), key, game().useAnyOctCorrect).success;
    };
    const auto distanceTo = [&](const Note& note) {
        return std::abs(double(note.ticksOn) - window().lastTicks);
    };
    Note* first = window().firstNotHitNote();
    if (!first || fits(first)) return;
    std::vector<Ref<Note>> missed;
    for (const Ref<Note>& note : window().activeNotes) {
        if (note->IsHit() || note->IsSkipped()) continue;
        if (!fits(note.get())) {
            missed.push_back(note);
        } else if (distanceTo(*note) < distanceTo(*first)) {
            for (const Ref<Note>& each : missed) each->SetNoteHitStatus(HitStatus::MISSED);
            return;
        }
    }
}

bool PlayAlongRun::keyPressed(int midiNoteNr) {
    if (!isJudging_ || (piano().rhythmDrumActive && isSecondHalfOfStroke())) return false;
    const int key = game().useAnyNoteCorrect ? NotationKeyHitResult::anyKey : midiNoteNr;
    if (!usePauseOnMissedNote) passOverMissedNotes(key);
    const auto hit =
        NotationKeyHitResult::NotationHit(&notation(), player(), trackNr(), key, game().useAnyOctCorrect);
    if (hit.success && (hit.note->IsHittable() || usePauseOnMissedNote)) {
        const bool wasAwaited = hit.note->IsPaused();
        hit.note->SetNoteHitStatus(HitStatus::CORRECT);
        if (wasAwaited) MidiAndScrollContinue();
        return true;
    }
    // A microphone also hears talk and remains of the band: what comes from there spoils no note.
    const bool wasTouched = piano().pressAge == 0;
    if (!hit.success && hit.note && !usePauseOnMissedNote && wasTouched)
        hit.note->SetNoteHitStatus(HitStatus::WRONG);
    if (!game().useAnyNoteCorrect) notation().AddShowNoteHeight(midiNoteNr);
    return false;
}

void PlayAlongRun::keyReleased(int midiNoteNr) { notation().RemoveShowNoteHeight(midiNoteNr); }

void PlayAlongRun::Note_OnNoteHitStatusChange(Note& note, HitStatus status) {
    note.setHighlightColor(note.ColorByHitStatus(status));
    switch (status) {
        case HitStatus::CORRECT:
            notation().initHitGO(note);
            return count(note, game()._correctNoteCount);
        case HitStatus::WRONG:
            notation().initMissGO(note);
            return count(note, game()._wrongNoteCount);
        case HitStatus::MISSED:
            return count(note, game()._missedNoteCount);
        case HitStatus::PAUSED:
            MidiAndScrollPause(note);
            [[fallthrough]];
        case HitStatus::HITTABLE:
            // Where the song would wait for it anyway, the key is shown.
            if (game().useHints && usePauseOnMissedNote) piano().highlightPianoNote(note.noteNumber);
            return;
        default:
            return piano().deHighlightPianoNote(note.noteNumber);
    }
}

void PlayAlongRun::count(Note& note, int& counter) {
    ++counter;
    piano().deHighlightPianoNote(note.noteNumber);
    window().RemoveNote(note);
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
