/*
 * Runs a piece as two turns. The coroutine started by begin() lets the sequencer play the whole
 * song, then hands over to beginUsersTurn(), which stops and mutes it and leaves the rest to the
 * key callbacks. From there eventNr_ is the shared state: wanted() looks up the awaited note by
 * it, a right key moves it on through CheckNextPianoMidiNote(), and once no event belongs to it
 * the piece is played. A wrong key goes through judgeWrong(), so its cost in playedWrong() may
 * come later or not at all.
 */
#include "skillgames/piano/IPlayYouPlayRun.h"

#include <algorithm>

#include "courses/musicians/GameHelper.h"
#include "engine/audio/Audio.h"
#include "skillgames/piano/SkillGameManagerPiano.h"

using namespace engine;

namespace Kelvaro::SkillGame {

REGISTER(IPlayYouPlayRun);

using Notation::NotationController;
using Notation::Note;

void IPlayYouPlayRun::shapeNotation(NotationController& view) {
    view.adjustmentRule = NotationController::AdjustmentRule::FIT_INSIDE;
    view.adjustPosition = NotationController::AdjustPosition::POSITION_CENTER;
    view.showPositionLine = false;
}

void IPlayYouPlayRun::begin() {
    notation().PauseOnAllNotesOff();
    notation().ResetPosition(0);
    notation().state = NotationController::State::PLAYING;
    notation().useMidiPosition = notation().highlightIfPlayingNote = true;
    player().setInstrumentByTrackName = player().useMidiRouter = player().usePauseOnNote = false;
    offerKeys(player().FindUsedNotesForTrack(trackNr()));
    run(playInTurns());
}

// The coroutine has to stop, or it would go on into the child's turn of a piece that was given up.
// Without an event wanted() is empty, so isWaiting() turns false and keyPressed() ignores keys.
void IPlayYouPlayRun::end() {
    stopRoutines();
    eventNr_ = -1;
}

Routine IPlayYouPlayRun::playInTurns() {
    game().passTurn(PianoGameState::PlayingBeforeUser);
    const auto nobodySpeaks = [this] { return isQuiet(); };
    co_await seconds(2);
    co_await until(nobodySpeaks);
    player().Play(/*withPickUpBar=*/false);
    // beginUsersTurn() mutes every track, which has to be undone when another piece follows.
    player().UnMuteAllTracks();
    co_await until([this] { return player().state() == MidiSeqStates::Finished; });
    game().onTeacherDone();
    if (game().isHeard()) {  // a microphone would hear little beside the coach
        eventNr_ = Util::GameHelper::FindNextMidiNoteOnEventNr(&player(), trackNr(), -1);
        ShowHintForNextMidiNote();
        co_await until(nobodySpeaks);
    }
    beginUsersTurn();
}

/// The song stands, muted, at the note that is wanted, which is why that is lit on the page.
void IPlayYouPlayRun::beginUsersTurn() {
    notation().PauseOnAllNotesOn();
    player().usePauseOnNote = true;
    player().Stop();
    player().MuteAllTracks();
    piano().deHighlightAllPianoNotes();
    game().passTurn(PianoGameState::UserPlaying);
    turnBeganAt_ = audio().now();
    // Back before the first event: playInTurns() may have moved eventNr_ to the first note for its
    // hint, and the search, which starts after eventNr_, would skip that note. A track without
    // notes finishes at once.
    eventNr_ = playedOnTo_ = -1;
    CheckNextPianoMidiNote();
    wanted() ? ShowHintForNextMidiNote() : finishPiece();
}

void IPlayYouPlayRun::CheckNextPianoMidiNote() {
    eventNr_ = Util::GameHelper::FindNextMidiNoteOnEventNr(&player(), trackNr(), eventNr_);
    // With no note left the song is put on its last tick, and the page lights nothing.
    const double place = wanted() ? double(wanted()->absoluteTime) : player().totalTicks - 1;
    player().SetBarFromTicks(place, /*play=*/false, /*withPickUpBar=*/false);
    notation().highlightIfPlayingNote = wanted();
}

void IPlayYouPlayRun::ShowHintForNextMidiNote() {
    if (game().useHints && wanted()) piano().highlightPianoNote(wanted()->data1);
}

std::optional<NoteToPlay> IPlayYouPlayRun::noteToPlay() const {
    if (!wanted()) return {};
    return NoteToPlay{wanted()->data1, notation().GetNoteByMidiEventNr(trackNr(), eventNr_)};
}

// The remainder is 0 for whole octaves in both directions: for a wanted 60, both 72 (12 % 12) and
// 48 (-12 % 12) count, while 61 leaves 1.
bool IPlayYouPlayRun::isKeyOf(const MidiEvent& note, int midiNoteNr) const {
    const int apart = midiNoteNr - note.data1;
    return (takesAnyOctave() ? apart % 12 : apart) == 0;
}

/// The last note still hangs in the room as the child's turn begins.
bool IPlayYouPlayRun::isLeftOfTeacher(int midiNoteNr) const {
    constexpr double echo = 0.1;
    // The age of the press takes off the delay until it was reported. In a turn begun at 10.0, a
    // tone reported at 10.35 with an age of 0.3 sounded at 10.05, before 10.1, and is dropped if
    // it matches the track's last note. With an age of 0.2 it is judged like any other.
    if (!isFromMicrophone() || audio().now() - piano().press.age > turnBeganAt_ + echo) return false;
    const MidiTrack& track = player().tracks().at(trackNr());
    const auto last = std::ranges::find_if(track.rbegin(), track.rend(), &MidiEvent::isNoteOn);
    return last != track.rend() && isKeyOf(*last, midiNoteNr);
}

const Note* IPlayYouPlayRun::keyPressed(int midiNoteNr) {
    if (!wanted() || isLeftOfTeacher(midiNoteNr)) return nullptr;
    if (!isKeyOf(*wanted(), midiNoteNr)) {
        judgeWrong(midiNoteNr);
        return nullptr;
    }
    playedOnTo_ = -1;
    ++game()._correctNoteCount;
    // Looked up before CheckNextPianoMidiNote() moves eventNr_ on. The page may have no note for
    // the event; the song advances all the same, but the caller gets null.
    Note* note = notation().GetNoteByMidiEventNr(trackNr(), eventNr_);
    if (note) {
        note->color = note->ColorByHitStatus(Note::NoteHitStatus::CORRECT);
        notation().initHitGO(*note);
    }
    piano().deHighlightAllPianoNotes();
    CheckNextPianoMidiNote();
    return note;
}

/// Whoever has left out a note, or wasn't heard, and plays on has slipped once, and not with each key.
bool IPlayYouPlayRun::playsOn(int midiNoteNr) {
    // Say C is wanted and D and E follow. D matches the note after C, so it is remembered but
    // still costs a wrong key; E then matches the note after D and is free. A key that doesn't
    // continue the line resets playedOnTo_ and costs again.
    const bool hasSlipped = playedOnTo_ >= 0;
    const int nextNr = Util::GameHelper::FindNextMidiNoteOnEventNr(&player(), trackNr(),
                                                                   hasSlipped ? playedOnTo_ : eventNr_);
    const MidiEvent* next = player().GetMidiEventForTrack(trackNr(), nextNr);
    playedOnTo_ = next && isKeyOf(*next, midiNoteNr) ? nextNr : -1;
    return hasSlipped && playedOnTo_ >= 0;
}

void IPlayYouPlayRun::playedWrong(int midiNoteNr) {
    if (!playsOn(midiNoteNr)) game().wrongKey();
    game().useReplay ? game().ReplaySection() : ShowHintForNextMidiNote();
}

// The last right key leaves wanted() empty, and the release after it ends the piece.
void IPlayYouPlayRun::keyReleased(int) { wanted() ? ShowHintForNextMidiNote() : finishPiece(); }

/// The page stays for a moment, so that the last note is seen to be right. Whoever leaves meanwhile has
/// played the piece all the same.
void IPlayYouPlayRun::finishPiece() {
    game().passTurn(PianoGameState::Initializing);
    game().countPieces(1);
    game().callLater(&SkillGameManagerPiano::FinishedPlayingAllNotes, 0.8f, 0);
}

}  // namespace Kelvaro::SkillGame
