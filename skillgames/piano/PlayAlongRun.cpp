/*
 * Plays a piece as a row of passes and decides when one gives way to the next. begin() connects
 * the song's signals and leads to SetupPianoPlayAlong(), which resets counters, notation and
 * selection before it lets the song play. From then on the signals drive the run: the end of a
 * teacher's pass starts the child's, while the end of the child's is only noted as a time on the
 * audio clock. onFrame() then waits for the hit window to empty and goes on to the next section or
 * reports the piece as finished.
 */
#include "skillgames/piano/PlayAlongRun.h"

#include <algorithm>
#include <limits>

#include "courses/musicians/GameHelper.h"
#include "engine/audio/Audio.h"
#include "engine/midi/Midi.h"
#include "engine/ui/Box.h"
#include "skillgames/piano/SkillGameManagerPiano.h"

using namespace engine;

namespace Kelvaro::SkillGame {

REGISTER(PlayAlongRun);

using Notation::NotationController;

void PlayAlongRun::shapeNotation(NotationController& view) {
    view.useFixedPanelFullStaffLines = true;
    view.adjustmentRule = NotationController::AdjustmentRule::FIT_HEIGHT;
    view.adjustPosition = NotationController::AdjustPosition::POSITION_LEFT_AND_SCROLL_FULL;
    // Per cent of the view. makeRoomForSections() later replaces the first of the two, and leaves
    // the focus window's as it is.
    view.hitWindowRelPos = view.focusHitWindowRelPos = {45, 55};
}

void PlayAlongRun::begin() {
    // This runs again for each notation that is loaded, but the signals are connected the first
    // time only.
    if (!std::exchange(isListening_, true)) listen();
    notation().ResetPosition(0);
    player().setInstrumentByTrackName = true;
    sectionNr = 0;
    if (usePlayInSections) makeRoomForSections();
    if (game().isHeard())
        run(beginOnceTold());
    else
        SetupPianoPlayAlong(/*isUsersTurn=*/!usePlayInSections);
}

/// The music doesn't cover that a microphone is missing.
Routine PlayAlongRun::beginOnceTold() {
    constexpr double timeToFindMicrophone = 0.5;
    co_await seconds(timeToFindMicrophone);
    co_await until([this] { return isQuiet(); });
    SetupPianoPlayAlong(/*isUsersTurn=*/!usePlayInSections);
}

// A round calls this before it loads its piece, so at first nothing has begun and the notation is
// left alone. Stopping the routines matters, too: one that still waits would start a pass after
// the end.
void PlayAlongRun::end() {
    stopRoutines();
    isJudging_ = false;
    endHeardAt_.reset();
    piano().endCountdown();
    if (isListening_)
        notation().useHitWindow = notation().useFocusHitWindow = notation().useNotationBall = false;
}

/// A section stands still, so it begins just after the clef, and the page shrinks until the widest one fits.
void PlayAlongRun::makeRoomForSections() {
    constexpr float margin = 5;  // per cent of the view, before the first note
    NotationController& view = notation();
    if (!view.originalCanvasItem) return;
    const auto percentAt = [&](float x) {
        return 100 * (x - view.backgroundPanelBounds.min().x) / view.backgroundPanelBounds.size().x;
    };
    const auto percentOf = [&](int ticks) { return percentAt(view.CalculatePositionFromTicks(ticks).x); };
    float widest = 0;
    for (int nr = 0; nr < sections.totalSections(player()); ++nr) {
        const MidiSectionInfo section = sections.section(player(), nr);
        widest = std::max(widest, percentOf(section.ticksEnd) - percentOf(section.ticksBegin));
    }
    const float signs = percentAt(view.fixedPanel->signsRightEdge());
    // The signs and the widest section must share what the margin leaves. With signs at 20 and a
    // section 100 wide, the scale is 95 / 120, about 0.79, and together they take up 95. With 20
    // and 40 it would be above 1, so the page keeps its size.
    const float scale = std::min(1.f, (100 - margin) / (signs + widest));
    Box& page = *view.originalCanvasItem->get<Box>();
    page.setHeight(page.area().size.y * scale);
    // The window starts where the shrunken signs end and is 10 per cent wide: in the example
    // above, from about 15.8 to 25.8.
    view.hitWindowRelPos = {signs * scale, signs * scale + 2 * margin};
}

void PlayAlongRun::listen() {
    MidiSeqKaraokeScript& song = player();
    song.OnPlay.connect(*this, [this] { notation().ScrollStart(); });
    song.OnFinished.connect(*this, [this] { reachEnd(); });
    song.OnBarSelectionEnd.connect(*this, [this](int) { reachEnd(); });
    song.OnTicksSelectionEnd.connect(*this, [this](int) { reachEnd(); });
    // The teacher's first pass can be counted in as well, but the countdown is begun for the child
    // only.
    song.OnPickupBarBegin.connect(*this, [this](int bar) {
        if (isJudging_) piano().beginCountdown(bar);
    });
    song.OnPickupBarChange.connect(*this, [this](int bar, int left) { piano().updateCountdown(bar, left); });
    song.OnPickupBarEnd.connect(*this, [this] { piano().endCountdown(); });
    midi().timeKeeper.onBeat.connect(*this,
                                     [this](int beat, int beats, int) { TimeKeeper_OnBeat(beat, beats); });
    notation().OnNoteHitStatusChange.connect(*this, [this](Note* note, HitStatus before, HitStatus status) {
        Note_OnNoteHitStatusChange(*note, before, status);
    });
    followWithBackground();
}

/// A backing song plays while the main one does, from the same place.
void PlayAlongRun::followWithBackground() {
    player().OnStateChange.connect(*this, [this](MidiSeqStates next) {
        MidiSeqKaraokeScript* backing = game().backgroundMidiSeqKaraokeScript.get();
        if (!backing) return;
        // A state other than Playing, the count-in among them, holds the backing, so it can't run
        // ahead of the main song.
        if (next != MidiSeqStates::Playing) return backing->Pause();
        backing->SetBarFromTicks(player().ticks, /*play=*/true, /*withPickUpBar=*/false);
        backing->MuteAllTracks();
    });
}

// A pass

void PlayAlongRun::SetupPianoPlayAlong(bool isUsersTurn) {
    MidiSeqKaraokeScript& song = player();
    if (song.state() == MidiSeqStates::Playing) song.Pause();
    isJudging_ = isUsersTurn;
    // The game's counters run on from pass to pass. What they show now is kept, so that this turn
    // can be told from those before it.
    faultsBeforeTurn_ = faults();
    judgedBeforeTurn_ = judgedNotes();
    hits_.clear();
    // Left over from the last turn, it would let onFrame() end the new one as soon as the window
    // is empty.
    endHeardAt_.reset();
    setUpNotation(isUsersTurn);
    // Both are cleared for a piece in one pass, which would otherwise stop at an old selection.
    // selectSection() sets them again.
    song.useBarSelection = song.useTicksSelection = false;
    if (usePlayInSections)
        selectSection(isUsersTurn);
    else
        offerKeys(song.FindUsedNotesForTrack(trackNr()));
    // reachEnd() goes by this state, so it has to be right before the song plays.
    game().passTurn(isUsersTurn ? PianoGameState::UserPlaying : PianoGameState::PlayingBeforeUser);

    // After its first section the teacher just goes on in time.
    song.pickUpBar = usePickupBar && (isUsersTurn || std::exchange(firstTimeUserNotPlaying, false));
    song.metronome = useMetronome;
    game().SetMidiSpeed(game().speed);
    // Until the first beat of the count-in tells the real time, the start is endlessly far off.
    // ticksBesideSong() cuts that to its longest count-in, and no key is judged too early. Without
    // a count-in, 0 lies in the past and adds nothing.
    startHeardAt_ = song.pickUpBar ? std::numeric_limits<double>::infinity() : 0;
    notation().SetupMidiTimeLineIfNeeded();
    song.Play(song.pickUpBar);
    UpdatePlayAlongMainMidiInstruments(/*muteMainMidiTrack=*/isUsersTurn);
    // Set at once, so that the window doesn't keep the last pass's shift until the next frame.
    window().ticksShift = ticksBesideSong();
    game().UpdateNoteHitScoreCount(/*useStars=*/false);
}

void PlayAlongRun::setUpNotation(bool isUsersTurn) {
    using enum Notation::NotationHitWindow::HitWindowPosCalculationType;
    NotationController& view = notation();
    view.state = isUsersTurn ? NotationController::State::USER_PLAYING : NotationController::State::PLAYING;
    view.ResetBarLineBounds();
    view.usePauseOnMissedNote = isUsersTurn && usePauseOnMissedNote;
    view.highlightHittableNote = view.highlightPausedNote = view.showPositionLine = false;
    view.highlightIfPlayingNote = !isUsersTurn;
    view.useNotationBall = view.useNotationBallPositionTicks = true;
    window().SetSpriteEnabled(true);
    view.useHitWindow = isUsersTurn;
    // A section stands still, and window and ball travel over it.
    view.useMidiPosition = !usePlayInSections;
    view.useCurrentMidiPosition = view.useMidiHitWindowPosition = view.useNotationBallRealPosX =
        usePlayInSections;
    for (auto* each : {view.notationHitWindow.get(), view.notationFocusHitWindow.get()})
        each->hitWindowPosCalculationType = usePlayInSections ? MOVEABLE : BGPANEL_RELATIVE;
    markSkippedNotes();
    window().ResetNotes();
    window().SetUseTrigger(isUsersTurn);
}

/// A note that is struck as softly as can be is only there to be seen.
void PlayAlongRun::markSkippedNotes() {
    notation().ModifyAllNotes([this](Note& note) {
        const MidiEvent* start = player().GetMidiEventForTrack(trackNr(), note.midiEventNoteOnNr);
        // In a note-on event the second data byte is the velocity, and 0 would mean note-off, so 1
        // is the softest. A skipped note is passed over by noteFor() and doesn't hold up the end
        // of the turn in onFrame().
        if (start && start->data2 == 1) note.SetNoteHitStatus(HitStatus::SKIP);
    });
}

void PlayAlongRun::selectSection(bool isUsersTurn) {
    MidiSeqKaraokeScript& song = player();
    const MidiSectionInfo section = sections.section(song, sectionNr);
    song.useBarSelection = true;
    song.startBar = section.barBegin;
    song.endBar = section.barEnd;
    song.useTicksSelection = section.useTicks;
    // The count-in is measured against the window's first tick, so it must be that of the section
    // about to play.
    window().firstTicks = song.startTicks = section.ticksBegin;
    window().endTicks = song.endTicks = section.ticksEnd;
    offerKeys(song.FindUsedNotesForTrack(trackNr(), section.ticksBegin, section.ticksEnd));

    MainMidi_HighlightCurrentSection(section, /*showAllSectionsBefore=*/!isUsersTurn && !game().IsClapGame());
    notation().SetCanScroll(false);
    notation().positionTicks = section.ticksBegin;
}

void PlayAlongRun::MainMidi_HighlightCurrentSection(const MidiSectionInfo& section,
                                                    bool showAllSectionsBefore) {
    const auto show = [](const Component& part, bool isShown) {
        for (auto* node : part.object().getAll<Notation::NodeBase>(/*inactiveToo=*/true))
            node->invisible = !isShown;
    };
    const SceneObject& music = *notation().scrollPanel->scrollerContent;
    // Hidden measures are gone through as well, or the count would no longer match the bar
    // numbers. For a section of bars 4 to 7, these four are shown, or 0 to 7 with those before.
    for (int bar = 0; const auto* measure : music.getAll<Notation::Measure>(/*inactiveToo=*/true)) {
        show(*measure, bar <= section.barEnd && (showAllSectionsBefore || bar >= section.barBegin));
        ++bar;
    }
    // A bar may reach past the section's last tick, so single notes are hidden after the bars have
    // been shown. One that starts exactly at ticksEnd is hidden, too.
    for (const auto* event : music.getAll<Notation::NoteBase>(/*inactiveToo=*/true))
        if (event->ticksOn < sections.sectionTicksOffset || event->ticksOn >= section.ticksEnd)
            show(*event, false);
}

void PlayAlongRun::UpdatePlayAlongMainMidiInstruments(bool muteMainMidiTrack) {
    MidiSeqKaraokeScript& song = player();
    std::vector<int> tracks;
    if (game().useAllInstrumentTracks)
        for (int track = trackNr(); song.IsValidTrackNr(track); ++track) tracks.push_back(track);
    else
        tracks = Util::GameHelper::InstrumentListToTrackNr(song, game().usedInstruments,
                                                           game().instrumentTracksFrom);
    song.UnMuteOnlyTracks(tracks, /*muteOthers=*/true);
    // This comes last, because the main track may be among those just unmuted. In the child's turn
    // it is silent, and the child's keys take its place.
    song.SetMuteTrackStatus(trackNr(), muteMainMidiTrack);
}

int PlayAlongRun::teachersChannel() const { return midi().router.channelOf(player(), trackNr()); }

void PlayAlongRun::TimeKeeper_OnBeat(int beat, int beatsOfBar) {
    const MidiSeqKaraokeScript& song = player();
    if (song.state() != MidiSeqStates::PickUpBar) return;
    // Each beat of the count-in sets the start anew. In a bar of four, beat 1 leaves 4 - 1 + 1 = 4
    // beats to go and beat 4 leaves one. The division by speed turns the song's time into real
    // time: 2 seconds become 4 at half speed.
    startHeardAt_ = MidiOut::heardAt(midi().timeKeeper.beatAgo) +
                    song.TicksToTime((beatsOfBar - beat + 1) * song.TicksPerBeat()) / song.speed;
}

// From pass to pass

/// At the end of a selection the song stands, and says so each frame.
void PlayAlongRun::reachEnd() {
    if (game().pianoGameState == PianoGameState::PlayingBeforeUser)
        SetupPianoPlayAlong(/*isUsersTurn=*/true);
    else if (isJudging_ && !endHeardAt_)
        endHeardAt_ = MidiOut::heardAt(0);
}

/// The last note may be played as late as any other, so the turn lasts until the window is empty.
void PlayAlongRun::onFrame() {
    if (!isJudging_) return;
    // After the end the song's position rests, and this growing shift alone carries the window
    // past the last notes.
    window().ticksShift = ticksBesideSong();
    if (endHeardAt_ &&
        std::ranges::all_of(window().activeNotes, [](const auto& note) { return note->IsSkipped(); }))
        finishUsersTurn();
}

void PlayAlongRun::finishUsersTurn() {
    // With judging off, neither onFrame() nor a repeated report of the end can finish the turn
    // twice.
    isJudging_ = notation().useHitWindow = false;
    window().SetUseTrigger(false);
    if (usePlayInSections && game().IsClapGame())
        run(PlayNextSectionOrFinishClap());
    else
        PlayNextSectionOrFinish();
}

Routine PlayAlongRun::PlayNextSectionOrFinishClap() {
    player().Pause();
    // In this state reachEnd() does nothing, so no pass starts while the characters react.
    game().passTurn(PianoGameState::Initializing);
    // Equal counts mean that this turn added no wrong, missed or stray stroke, whatever happened
    // in earlier ones.
    game().letCharactersReact(faults() == faultsBeforeTurn_);
    co_await seconds(4);
    PlayNextSectionOrFinish();
}

void PlayAlongRun::PlayNextSectionOrFinish() {
    // Sections count from 0: of three, number 2 is the last. The call is put off because it starts
    // a new round, which ends this run and stops its routines, perhaps the very one that is
    // running here.
    if (!usePlayInSections || sectionNr >= sections.totalSections(player()) - 1)
        return game().callLater(&SkillGameManagerPiano::FinishedPlayingAllNotes, 0, 1);
    ++sectionNr;
    SetupPianoPlayAlong(/*isUsersTurn=*/false);
}

}  // namespace Kelvaro::SkillGame
