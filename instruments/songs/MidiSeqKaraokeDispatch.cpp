/*
 * Walks a playing song forward and hands out what falls due on the way: lyrics, MIDI events,
 * beats, and the ends of selections and of the song. An update reads how far the clock in charge
 * has come, and `advance` goes from one due thing to the next, marking when each place will be
 * heard. Listeners may pause, jump or load in the middle of this, so the steps report whether the
 * walk may go on, and `jumps_` shows whether the place has been changed under it.
 */
#include "instruments/songs/MidiSeqKaraoke.h"

#include <algorithm>

#include "engine/audio/Audio.h"
#include "engine/midi/MidiOut.h"

using namespace engine;

namespace Kelvaro {

using enum MidiSeqStates;

// What is being heard

SongTrail::Place MidiSeqKaraoke::heard() const {
    return trail_.at(audio().now()).value_or(SongTrail::Place{ticks, time});
}

void MidiSeqKaraoke::markPlace(double ago) { trail_.add(MidiOut::heardAt(ago), {ticks, time}); }

void MidiSeqKaraoke::whenHeard(double ago, std::function<void()> call) {
    heardCalls_.add(MidiOut::heardAt(ago), std::move(call));
}

// The clock

void MidiSeqKaraoke::Update(double manualTime) {
    if (synchronizationContext != SynchronizationContext::MidiTimeline) moveOn(manualTime);
}

void MidiSeqKaraoke::moveOn(double manualTime) {
    if (isMovingOn_) return;  // asked for by a listener
    applySettings();
    // `isHeldBack` is more than a question: it sets the song going when the instruments have come.
    // So it stands behind the check for `Playing`.
    if (!IsInitialized() || state_ != Playing || isHeldBack() || audio().now() < waitsUntil_) return;
    // While this is set, jumps keep the trail of places that are yet to be heard.
    isMovingOn_ = true;
    const unsigned jumpsBefore = jumps_;
    // If a selection began anew 0.01 s before now, `play` has set the clock back by that much, and
    // the second reading below plays it. Should the selection end again within that stretch, the
    // remainder waits for the next update.
    readClock(manualTime);
    // A selection that has begun anew within this frame has the rest of the frame to play.
    if (jumps_ != jumpsBefore && state_ == Playing && synchronizationContext == SynchronizationContext::Midi)
        readClock(manualTime);
    // A listener may have moved it and left it standing.
    if (jumps_ != jumpsBefore && state_ != Playing) markPlace(0);
    isMovingOn_ = false;
}

void MidiSeqKaraoke::readClock(double manualTime) {
    // Read whatever leads the song, so that `recordingDelay` counts from this update and a change
    // of `synchronizationContext` doesn't release time that has piled up.
    const double passed = clock_.read(audio().now(), speed);
    // A timeline that goes back from 5 to 4 gives -1, which `advance` ignores. When it then
    // reaches 4.5 the song moves on by 0.5.
    if (synchronizationContext == SynchronizationContext::MidiTimeline)
        advance(timelineTime_ - std::exchange(lastTimelineTime_, timelineTime_));
    else if (synchronizationContext == SynchronizationContext::Manual)
        followTime(manualTime);
    else if (!leadingRecording())
        advance(passed);
    else if (leadingRecording()->isPlaying())
        followTime(leadingRecording()->time() + MidiOut::delay * speed);  // the notes take that long
    else if (releaseNotes(0))
        changeState(Finished);
}

/// The one that is the song's clock, if any.
const AudioSourceWrapper* MidiSeqKaraoke::leadingRecording() const {
    // Without a recording in the slot there is no leader, and `readClock` goes by the audio clock
    // instead.
    if (synchronizationContext == SynchronizationContext::Music && musicSlot_.hasRecording())
        return &musicSlot_;
    if (synchronizationContext == SynchronizationContext::Vocal && vocalsSlot_.hasRecording())
        return &vocalsSlot_;
    return nullptr;
}

void MidiSeqKaraoke::followTime(double songTime) {
    const bool isInSong = songTime >= 0 && songTime <= duration();
    // With a threshold of 0.1 and `time` at 10, a clock at 10.05 is followed event by event, one
    // at 9.95 is waited for, and one at 12 means a jump. Times beyond the song's end are walked
    // to, so that its end is handed out.
    if (!isInSong || std::abs(songTime - time) <= markerTimeThreshold) return advance(songTime - time);
    // What lies between is skipped, not handed out, and the state stays `Playing`. The recordings
    // aren't moved, as they may be the very clock that is followed.
    placeInsideBeat(song_->ticksAt(songTime));
    trail_.clear();
    markPlace(0);
    releaseNotes(0);
}

// From one due thing to the next

void MidiSeqKaraoke::advance(double seconds) {
    constexpr double hair = 1e-9;  // seconds; what stands just at the frame's end belongs to this frame
    if (!(seconds > 0)) return;
    // A listener may load another song, while the steps below still hold references into this one.
    const std::shared_ptr<Song> heldForListeners = song_;
    const double secondsPerSongSecond = speed > 0 ? 1. / speed : 0;
    for (;;) {
        const Next next = nextDue();
        // Asked anew in each round, since an event may have changed the tempo. What lies behind
        // the present place, as after a change of offset, is due at once and doesn't take the song
        // back.
        const double way = TicksToTime(std::max(0., next.ticks - ticks));
        if (way > seconds + hair) break;
        ticks = std::max(ticks, next.ticks);
        time += way;
        seconds -= way;
        // In real seconds: at speed 2, 0.06 song seconds left in the frame mean that this fell due
        // 0.03 s ago.
        const double ago = std::max(0., seconds) * secondsPerSongSecond;
        markPlace(ago);
        // The place may no longer be the one this walk came to, so the rest of the frame must not
        // be added to it.
        if (!handOut(next.what, ago)) return;
    }
    ticks += TimeToTicks(std::max(0., seconds));
    time += std::max(0., seconds);
    markPlace(0);
}

MidiSeqKaraoke::Next MidiSeqKaraoke::nextDue() const {
    const MidiEvent* event = nextEventOf(earliestTrack());
    // Shifts the MIDI events and the song's end, but neither lyrics nor beats. At 120 beats a
    // minute and 480 ticks a beat, an offset of 0.5 s makes an event at 960 due at 1440.
    const double offset = TimeToTicks(eventsOffset);
    const bool hasBeatsLeft = beatCount >= 0 && beatCount < std::ssize(song_->beats);
    const Next all[]{
        {Due::BarSelectionEnd, useBarSelection || repeatBarSelection ? song_->barLineAfter(endBar) : never},
        {Due::TicksSelectionEnd, useTicksSelection ? endTicks : never},
        {Due::Lyric, nextCue(song_->lyrics, *this, TimeToTicks(1)).ticks},
        {Due::Event, event ? double(event->absoluteTime) + offset : never},
        {Due::SongEnd, totalTicks + offset},
        {Due::Beat, hasBeatsLeft ? song_->beats[beatCount].ticks : never},
    };
    // Of equals the first is taken, so the order of the list decides: a note on the closing bar
    // line of a selection isn't played, and a tempo change comes before the beat at the same
    // place.
    return std::ranges::min(all, {}, &Next::ticks);
}

bool MidiSeqKaraoke::handOut(Due what, double ago) {
    switch (what) {
        case Due::Lyric:
            return announce(nextCue(song_->lyrics, *this, TimeToTicks(1)).cue);
        case Due::Event:
            return handOutEvent(earliestTrack(), ago);
        case Due::Beat:
            return passBeat(ago);
        case Due::BarSelectionEnd:
            endBarSelection(ago);
            break;
        case Due::TicksSelectionEnd:
            if (releaseNotes(ago)) tell(OnTicksSelectionEnd, bar);
            break;
        case Due::SongEnd:
            endSong(ago);
            break;
    }
    // An end stops the walk for this update, whatever its listeners have done.
    return false;
}

bool MidiSeqKaraoke::announce(Cue cue) {
    // Orders alone don't tell a pause from a jump, but only a jump sets the cues anew. Passing the
    // cue after one would skip a cue at the new place.
    const unsigned jumpsBefore = jumps_;
    const bool goesOn = undisturbed([&] {
        switch (cue) {
            case Cue::WordFinished:
                return OnWordFinished();
            case Cue::Word:
                return OnWord(words()[wordPos]);
            case Cue::WordOffsetFinished:
                return OnWordOffsetFinished();
            case Cue::WordOffset:
                return OnWordOffset(words()[wordOffsetPos]);
            case Cue::Sentence:
                return OnSentence(sentences()[sentencePos]);
            case Cue::Verse:
                return OnVerse(verses()[versePos]);
        }
    });
    if (jumps_ == jumpsBefore) passCue(cue);  // also after a pause: it has been told
    return goesOn;
}

bool MidiSeqKaraoke::passBeat(double ago) {
    // Beat and bar are moved on before anyone is told, so listeners read the beat that is
    // sounding. A repeated call can't hand out the same beat twice.
    beat = song_->beats[beatCount++].number;
    if (beat == 1) ++bar;
    // The count is copied because `beatCount` may have moved on by the time this is heard. The
    // metronome is told right away and gets `ago` instead.
    whenHeard(ago, [this, count = float(beatCount)] { OnBeatCount(count); });
    return !metronome || tellBeat(beat, ago);
}

// MIDI events

bool MidiSeqKaraoke::handOutEvent(int trackNr, double ago) {
    const int eventNr = eventPos[trackNr];
    const MidiEvent& event = tracks()[trackNr][eventNr];
    const unsigned jumpsBefore = jumps_;
    bool goesOn = true;
    if (IMidiSeqKaraokeScriptAddon* addon = addonFor(trackNr)) {
        bool pauses = false;
        if (usePauseOnNote && !undisturbed([&] { pauses = addon->PauseBeforeEvent(trackNr, eventNr); }))
            return false;
        // The event isn't passed, so it is the next one due when the song goes on, and the add-on
        // is asked about it again.
        if (pauses) {
            Pause();
            return false;
        }
        // Listed before it is sent: if the add-on jumps while it gets the note, `releaseNotes`
        // already knows of it and ends it.
        keepTrackOfNotes(trackNr, eventNr);
        goesOn = undisturbed([&] { addon->SendMidiOut(trackNr, eventNr, event, ago); });
        // `eventPos` now belongs to the new place. After a mere pause the event is still passed
        // below, or it would be sent twice.
        if (jumps_ != jumpsBefore) return false;
    }
    passEvent(trackNr);
    if (setInstrumentByTrackName && trackNr < std::ssize(instrumentTrack)) takeInstrumentFrom(event, trackNr);
    // Outside the add-on's part, so that the tempo is followed on muted tracks too.
    const bool changesTempo = follow(event) && event.is(MidiMeta::Tempo);
    return (!changesTempo || tell(OnTempoChange, tempo)) && goesOn;
}

/// None where the track's events go nowhere.
IMidiSeqKaraokeScriptAddon* MidiSeqKaraoke::addonFor(int trackNr) const {
    if (!midiOut || !(kelvaro || kelvaroPlanets)) return nullptr;
    // With `usePauseOnNote` muted tracks still reach the add-on, since the song may have to wait
    // for their notes.
    return muteTrack[trackNr] && !usePauseOnNote ? nullptr : midiAddon.get();
}

void MidiSeqKaraoke::keepTrackOfNotes(int trackNr, int eventNr) {
    const MidiTrack& track = tracks()[trackNr];
    // Matched by the index of the end, not by pitch, so two notes on the same key are kept apart.
    std::erase_if(sounding_, [&](const SoundingNote& note) {
        return note.trackNr == trackNr && track[note.eventNr].noteOffIndex == eventNr;
    });
    if (track[eventNr].isNoteOn()) sounding_.push_back({trackNr, eventNr});
}

/// The song won't come by the ends of the notes that sound, or a damaged one lacks them: they end now.
bool MidiSeqKaraoke::releaseNotes(double ago) {
    while (!sounding_.empty()) {
        // Taken off the list before the add-on is called, so that an order given from there can't
        // end the same note twice. The list is looked at afresh in each round for the same reason.
        const SoundingNote note = sounding_.back();
        sounding_.pop_back();
        const MidiEvent& start = tracks()[note.trackNr][note.eventNr];
        const MidiEvent end = MidiEvent::noteOff(std::int64_t(ticks), start.channel, start.data1);
        IMidiSeqKaraokeScriptAddon* addon = addonFor(note.trackNr);
        if (addon && !undisturbed([&] { addon->SendMidiOut(note.trackNr, note.eventNr, end, ago); }))
            return false;
    }
    return true;
}

// Ends

void MidiSeqKaraoke::endBarSelection(double ago) {
    // The notes end before `OnRepeat` is told, and the jump back comes only after both events, so
    // their listeners still find the player at the end of the selection.
    if (!releaseNotes(ago)) return;
    if (repeatBarSelection && !tell(OnRepeat, startBar)) return;
    if (tell(OnBarSelectionEnd, bar) && repeatBarSelection) repeatSelection(pickUpBarOnRepeat, ago);
}

/// A recording that is the clock is heard to its own end.
void MidiSeqKaraoke::endSong(double ago) {
    // With a leading recording nothing more happens here: `readClock` finishes the song once that
    // recording no longer plays.
    if (!releaseNotes(ago)) return;
    if (repeatBarSelection)
        repeatSelection(/*withPickUpBar=*/true, ago);
    else if (!leadingRecording())
        changeState(Finished);
}

void MidiSeqKaraoke::repeatSelection(bool withPickUpBar, double ago) {
    if (!jumpToBar(startBar)) return;
    // The jump has kept the trail, so the old end is still heard out, and the start bar takes over
    // at the moment the end was due.
    markPlace(ago);
    play(withPickUpBar, ago);
}

}  // namespace Kelvaro
