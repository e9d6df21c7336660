/*
 * Carries out the orders given to a song player: play, continue, pause, stop, jump and change
 * settings, with the bar that is counted in before a start. An order of the transport raises
 * `orders_`, then moves the place, changes the state and sets the recordings going or silences
 * them. Listeners are called in between, and a false result means that one of them has given an
 * order of its own, so the rest is dropped. The place, the clock and the list of sounding notes
 * are shared with the code that hands out what falls due.
 */
#include "instruments/songs/MidiSeqKaraoke.h"

#include <algorithm>

#include "engine/audio/Audio.h"
#include "engine/midi/Midi.h"

using namespace engine;

namespace Kelvaro {

using enum MidiSeqStates;

// The state

void MidiSeqKaraoke::setState(MidiSeqStates next) {
    // Compared with the coming state, so a listener of `OnStateChange` that asks again for the
    // state it has just been told of changes nothing.
    if (next == comingState_) return;
    ++orders_;
    countIn_ = {};
    skipLostTime();
    changeState(next);
}

// `comingState_` is set before the listeners are told and `state_` after, so they can still read
// the state that is being left. A change to `Finished` gives false even if nobody interferes,
// since the caller has nothing to go on with.
bool MidiSeqKaraoke::changeState(MidiSeqStates next) {
    state_ = comingState_;  // a listener of `OnStateChange` goes on from the state that it was told of
    if (next == state_) return true;
    const MidiSeqStates previous = state_;
    const unsigned change = ++stateChanges_;
    comingState_ = next;
    const bool goesOn = tell(OnStateChange, next);
    // A listener has changed the state once more. What that later change has set stands, and this
    // older one must not write over it.
    if (change != stateChanges_) return false;
    state_ = next;
    switch (next) {
        case None:
            return goesOn;
        case PickUpBar:
            return tell(OnPickUpBar, bar) && goesOn;
        case Playing:
            return tell(previous == Pausing ? OnResume : OnPlay) && goesOn;
        case Pausing:
            return tell(OnPause) && goesOn;
        case Finished:
            if (tell(OnFinished)) finished();
    }
    return false;
}

// Playing

void MidiSeqKaraoke::Play(bool withPickUpBar) {
    // Set before `play`, where it holds back the first counted beat and the recordings. A repeat
    // calls `play` directly and doesn't ask again.
    waitsForInstruments_ = lacksInstruments();
    play(withPickUpBar, 0);
}

/// Asks for them too. A clock that someone else keeps can't be made to wait.
bool MidiSeqKaraoke::lacksInstruments() {
    if (!midiOut || !IsInitialized()) return false;
    prepareInstruments();
    return midi().out.isLoading() && synchronizationContext != SynchronizationContext::Manual &&
           synchronizationContext != SynchronizationContext::MidiTimeline;
}

/// Sets the song going once its instruments are there. All players that wait begin in the same frame.
bool MidiSeqKaraoke::isHeldBack() {
    // Just one call gets past this line for each wait: the first that finds the instruments
    // loaded.
    if (!waitsForInstruments_ || midi().out.isLoading()) return waitsForInstruments_;
    waitsForInstruments_ = false;
    if (state_ == PickUpBar) {
        // The time spent loading must not count as beats. `secondsToNextBeat` is still 0, so the
        // first beat falls due right now.
        clock_.startAt(audio().now());
    } else {
        skipLostTime();
        if (!kelvaroPlanets) playRecordings();
    }
    return false;
}

// `ago` tells how long before now the song should have begun. For a repeat that was due 0.01 s ago
// the clock is set back by 0.01 s, so the next reading makes up for it and the loop keeps time.
void MidiSeqKaraoke::play(bool withPickUpBar, double ago) {
    cancelAllWaits();
    if (!IsInitialized()) return;
    ++orders_;
    if (comingState_ == Finished) rewind();
    applySettings();
    if (!goToSelection()) return;

    waitsUntil_ = audio().now() - ago + playingDelay;
    // A tempo or time signature set meanwhile gives way to the song's own at this place. The
    // count-in below takes its number of beats from it.
    static_cast<Conducting&>(*this) = song_->conductingAt(ticks);
    if (!tell(OnTempoChange, tempo)) return;
    if (!withPickUpBar) return startPlaying(ago);

    countIn_ = {.beatsLeft = timeSignatureNumerator};
    clock_.startAt(audio().now() - ago);
    if (changeState(PickUpBar) && !waitsForInstruments_) countBeat(ago);
}

/// By way of a pause, so that what follows is told as `OnResume`.
bool MidiSeqKaraoke::goToSelection() {
    if (useBarSelection && !(jumpToBar(startBar) && changeState(Pausing))) return false;
    // Looked at after the bars, so a selection by ticks wins where both are on. A start outside
    // the song leaves the place alone.
    if (!useTicksSelection || startTicks < 0 || startTicks >= totalTicks) return true;
    return jumpToTicks(startTicks) && changeState(Pausing);
}

void MidiSeqKaraoke::startPlaying(double ago) {
    // With `playingDelay` 0.5, now 10 and `ago` 0.02, `waitsUntil_` is 10.48 and the clock starts
    // there. The place is then marked with an `ago` of -0.48, as something still to come.
    clock_.startAt(std::max(audio().now() - ago, waitsUntil_));
    lastTimelineTime_ = timelineTime_;
    markPlace(audio().now() - clock_.lastReading());
    // With `kelvaroPlanets` on, only a start out of a count-in sets the recordings going. They are
    // started before the state changes, so a listener that pauses in answer to `OnPlay` has the
    // last word.
    if (!kelvaroPlanets || comingState_ == PickUpBar) playRecordings();
    changeState(Playing);
}

// Selections and the count-in are passed over, and the tempo stays as it is.
void MidiSeqKaraoke::Continue() {
    applySettings();
    if (comingState_ == Playing) return;
    ++orders_;
    skipLostTime();
    playRecordings();
    changeState(Playing);
}

// Without this the next reading would take in the time spent standing still and hand out a burst
// of events. A start that `waitsUntil_` still delays stays delayed.
void MidiSeqKaraoke::skipLostTime() {
    clock_.startAt(std::max(audio().now(), waitsUntil_));
    lastTimelineTime_ = timelineTime_;
    markPlace(audio().now() - clock_.lastReading());
}

void MidiSeqKaraoke::Pause() {
    if (!IsInitialized()) return;
    ++orders_;
    applySettings();
    pauseRecordings();
    // The notes are handed out ahead of what is heard. If `time` is 12 and 11.9 is being heard,
    // the recordings stop 0.1 s behind the notes, and `playRecordings` makes up for that later.
    if (comingState_ == Playing)
        unheardRecording_ = std::clamp(time - heardTime(), 0., MidiOut::delay * speed);
    // With `usePauseOnNote` the notes ring on while the song waits.
    if (!usePauseOnNote) cutSound();
    changeState(Pausing);
}

void MidiSeqKaraoke::Stop() {
    cancelRepeat();
    if (!IsInitialized()) return;
    ++orders_;
    // A listener that starts the song anew must not have its sound cut off by what follows.
    if (!changeState(None)) return;
    rewind();
    musicSlot_.stop();
    vocalsSlot_.stop();
    if (midiOut) midi().out.allPedalsOff();
    cutSound();
    freeChannels();
    if (repeatBarSelection && !(jumpToBar(startBar) && changeState(Pausing))) return;
    tell(OnStop);
}

void MidiSeqKaraoke::cutSound() {
    // Once all sound is off these notes need no end. If they stayed listed, `releaseNotes` would
    // send one later.
    sounding_.clear();
    if (midiOut) midi().out.allSoundOff();
}

// The count-in

void MidiSeqKaraoke::countIn() {
    if (state_ != PickUpBar || isHeldBack()) return;
    // Beats are counted in song seconds. At speed 2, with 0.03 to go and 0.05 read, -0.02 is left,
    // so the beat fell due 0.01 s ago. A long frame may hold several beats; at speed 0 none is
    // counted.
    countIn_.secondsToNextBeat -= clock_.read(audio().now(), speed);
    while (speed > 0 && countIn_.secondsToNextBeat <= 0)
        if (!countBeat(-countIn_.secondsToNextBeat / speed)) return;
}

/// The song begins one beat after the last that is counted.
bool MidiSeqKaraoke::countBeat(double ago) {
    // In 4/4 the first four calls count beats 1 to 4, and the fifth comes here.
    if (countIn_.beatsLeft == 0) {
        if (tell(OnPickupBarEnd)) startPlaying(ago);
        return false;
    }
    // Added, not set, so a beat that is handed out late doesn't delay those after it.
    countIn_.secondsToNextBeat += TicksToTime(beatLength());
    const int beatsLeft = --countIn_.beatsLeft;
    // The flag is set only where someone listens, so a listener that joins in the middle of the
    // bar is still told once.
    const bool begins = OnPickupBarBegin.hasListeners() && !std::exchange(countIn_.isBeginTold, true);
    if (begins && !tell(OnPickupBarBegin, bar)) return false;
    return tell(OnPickupBarChange, bar, beatsLeft) && tellBeat(timeSignatureNumerator - beatsLeft, ago);
}

bool MidiSeqKaraoke::tellBeat(int number, double ago) {
    TimeKeeper& keeper = midi().timeKeeper;
    // Not among the arguments of `onBeat`, so it has to be in place before the listeners are
    // called.
    keeper.beatAgo = ago;
    return tell(keeper.onBeat, number, timeSignatureNumerator, timeSignatureDenominator);
}

// Jumps

void MidiSeqKaraoke::SetBar(int barIndex, bool play, bool withPickUpBar) {
    if (!IsInitialized()) return;
    ++orders_;
    // Read before the jump, which sets the state to `None`. A count-in isn't `Playing`: a jump
    // during it pauses, unless `play` is set.
    const bool plays = play || comingState_ == Playing;
    if (jumpToBar(barIndex)) goOn(plays, withPickUpBar);
}

void MidiSeqKaraoke::SetBarFromTicks(double place, bool play, bool withPickUpBar) {
    // Put this way round, the check also turns away a place that is not a number.
    if (!(place >= 0 && place < totalTicks) || !IsInitialized()) return;
    ++orders_;
    const bool plays = play || comingState_ == Playing;
    if (jumpToTicks(place)) goOn(plays, withPickUpBar);
}

void MidiSeqKaraoke::SetBarFromTime(double seconds, bool play, bool withPickUpBar) {
    // Rounded, lest a note that stands just there is missed by a hair.
    SetBarFromTicks(std::round(song_->ticksAt(seconds)), play, withPickUpBar);
}

void MidiSeqKaraoke::Seek(double seconds, bool play, bool withPickUpBar) {
    if (tell(OnSeek, float(seconds))) SetBarFromTime(seconds, play, withPickUpBar);
}

// `Play` goes by the selections, so with `useBarSelection` on the song starts from `startBar`, not
// from the place just jumped to.
void MidiSeqKaraoke::goOn(bool plays, bool withPickUpBar) { plays ? Play(withPickUpBar) : Pause(); }

bool MidiSeqKaraoke::jumpToBar(int barIndex) {
    pauseRecordings();
    if (!changeState(None) || !IsInitialized()) return false;
    renewTracks(setInstrumentByTrackName);
    // Counted from 0 here, and raised by the beat that opens the bar: after a jump to 4 that beat
    // makes it 5.
    bar = std::clamp(barIndex, 0, barCount() - 1);
    placeAt(bars()[bar].ticks);
    placeRecordings();
    // Comes last because the add-on may answer with an order of its own, and by now the new place
    // is complete.
    return releaseNotes(0);
}

bool MidiSeqKaraoke::jumpToTicks(double place) {
    pauseRecordings();
    if (!changeState(None)) return false;
    placeInsideBeat(place);
    placeRecordings();
    return releaseNotes(0);
}

/// Tempo, time signature and key stay as they are.
void MidiSeqKaraoke::rewind() {
    ++jumps_;
    ticks = time = 0;
    // While `moveOn` runs, earlier places are still on their way to the ear and must stay. At a
    // standstill `heard` has to give the new place at once.
    if (!isMovingOn_) trail_.clear();
    bar = beat = beatCount = 0;
    renewTracks(setInstrumentByTrackName);
    placeCues(song_->lyrics, 0);
    placeRecordings();
}

/// All that stands at that place is still to come, its beat too.
void MidiSeqKaraoke::placeAt(double place) {
    ++jumps_;
    if (!isMovingOn_) trail_.clear();
    ticks = place;
    time = song_->secondsAt(place);
    static_cast<Conducting&>(*this) = song_->conductingAt(place);
    placeTracks(place);
    placeCues(song_->lyrics, place);
    beat = 0;
    // A beat exactly at `place` is left to come. With beats at 0, 480 and 960, place 480 gives 1
    // here, while `placeInsideBeat` makes it 2.
    beatCount =
        int(std::ranges::lower_bound(song_->beats, place, {}, &Song::Beat::ticks) - song_->beats.begin());
}

/// The same, but its beat and bar count as begun.
void MidiSeqKaraoke::placeInsideBeat(double place) {
    placeAt(place);
    const auto next = std::ranges::upper_bound(song_->beats, place, {}, &Song::Beat::ticks);
    if (next == song_->beats.begin()) return;
    beatCount = int(next - song_->beats.begin());
    beat = std::prev(next)->number;
    bar = std::prev(next)->bar;
}

// Settings

void MidiSeqKaraoke::applySettings() {
    musicSlot_.setEnabled(music);
    vocalsSlot_.setEnabled(vocals);
    if (speed != applied_.speed) SetSpeed(speed);
    if (semitone != applied_.semitone) SetSemitone(semitone);
    if (musicVolume != applied_.musicVolume) SetMusicVolume(musicVolume);
    if (vocalsVolume != applied_.vocalsVolume) SetVocalsVolume(vocalsVolume);
}

void MidiSeqKaraoke::SetSpeed(float newSpeed) {
    // The clamped value goes into both, so a field set to 12 becomes 10 and `applySettings` finds
    // no difference next time.
    applied_.speed = speed = std::clamp(newSpeed, 0.f, 10.f);
    musicSlot_.setSpeed(speed);
    vocalsSlot_.setSpeed(speed);
}

void MidiSeqKaraoke::SetSemitone(int semitones) {
    applied_.semitone = semitone = semitones;
    musicSlot_.setSemitone(semitone);
    vocalsSlot_.setSemitone(semitone);
    cutSound();
}

void MidiSeqKaraoke::SetMusicVolume(float volume) {
    musicSlot_.setVolume(applied_.musicVolume = musicVolume = volume);
}

void MidiSeqKaraoke::SetVocalsVolume(float volume) {
    vocalsSlot_.setVolume(applied_.vocalsVolume = vocalsVolume = volume);
}

// The recordings

void MidiSeqKaraoke::SetMusic(bool on) {
    musicSlot_.setEnabled(music = on);
    joinIn(musicSlot_, vocalsSlot_);
}

void MidiSeqKaraoke::SetVocals(bool on) {
    vocalsSlot_.setEnabled(vocals = on);
    joinIn(vocalsSlot_, musicSlot_);
}

// `time` runs ahead of a recording that is the clock, so one that joins it takes that recording's
// own time, without delay.
void MidiSeqKaraoke::joinIn(AudioSourceWrapper& slot, const AudioSourceWrapper& other) {
    if (other.isPlaying() && &other == leadingRecording())
        slot.playFrom(other.time(), 0);
    else if (state_ == Playing && !waitsForInstruments_)
        slot.playFrom(time, recordingDelay());
}

void MidiSeqKaraoke::playRecordings() {
    // Left before `unheardRecording_` is used up, since the call after the loading needs it.
    if (waitsForInstruments_) return;
    // They go on from where they were paused, and meet the notes as those come through the port.
    const double unheard = std::exchange(unheardRecording_, 0);
    // With 0.1 s unheard at speed 1 and a delay of 0.25, the recordings start after 0.15 s and are
    // level with the notes when those sound.
    const double delay = std::max(0., recordingDelay() - (speed > 0 ? unheard / speed : 0));
    for (AudioSourceWrapper* slot : {&musicSlot_, &vocalsSlot_})
        slot->playFrom(leadingRecording() ? slot->time() : time - unheard, delay);
}

void MidiSeqKaraoke::placeRecordings() {
    // The stretch left unheard belongs to the old place.
    unheardRecording_ = 0;
    musicSlot_.setTime(time);
    vocalsSlot_.setTime(time);
}

void MidiSeqKaraoke::pauseRecordings() {
    musicSlot_.pause();
    vocalsSlot_.pause();
}

/// Unless one of them is the clock, the recordings wait for the notes to come through the port.
double MidiSeqKaraoke::recordingDelay() const {
    if (leadingRecording()) return 0;
    // `time` belongs to the last clock reading, not to now. If that is 0.02 s old and the port
    // takes 0.1 s, the recording starts in 0.08 s.
    return clock_.lastReading() + MidiOut::delay - audio().now();
}

}  // namespace Kelvaro
