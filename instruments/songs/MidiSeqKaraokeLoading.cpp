/*
 * Loads a song into the player and swaps it for the old one. `readSong` turns the bytes into a
 * `Song`, `take` makes it the current one and clears what was kept for the old tracks, and only
 * then are listeners told. As a listener may load yet another song, `Initialize` compares `song_`
 * with its own song before each telling. The remaining methods measure against whatever song is
 * loaded.
 */
#include "instruments/songs/MidiSeqKaraoke.h"

#include <algorithm>

#include "engine/midi/Midi.h"

using namespace engine;

namespace Kelvaro {

void MidiSeqKaraoke::Initialize(std::string_view bytes) {
    const std::shared_ptr<Song> song = readSong(bytes);
    Stop();
    take(song);
    changeState(MidiSeqStates::None);  // a listener of `Stop` may have played again
    // Where a listener has loaded another song meanwhile, that inner call has told of its own, so
    // this one stays silent.
    if (song_ == song) IsInitialized() ? tell(OnMidiLoaded) : tell(OnMidiLoadFailed);
    if (song_ == song) tell(OnInitialized);
}

void MidiSeqKaraoke::Initialize(std::string_view bytes, Clip vocalsRecording, Clip musicRecording) {
    applySettings();
    vocalsSlot_.setClip(std::move(vocalsRecording));
    musicSlot_.setClip(std::move(musicRecording));
    Initialize(bytes);
}

/// An empty one where the bytes hold none.
std::shared_ptr<Song> MidiSeqKaraoke::readSong(std::string_view bytes) const {
    // Copies just the `Conducting` part of the player, so the present tempo, time signature and
    // key open the new song until its file changes them. A tempo of 0 or less is replaced, because
    // `Song` divides by it to get seconds.
    Conducting carriedOver = *this;
    if (tempo <= 0) carriedOver.tempo = Conducting().tempo;
    try {
        if (!bytes.empty()) {
            auto song = std::make_shared<Song>(MidiFile::read(bytes), carriedOver);
            // Caught just below, so a file without tracks is logged and ends as the same empty
            // song as an unreadable one.
            if (song->file.tracks.empty()) throw MidiError("it has no tracks");
            song->readLyrics(lyricTrack, *this);
            return song;
        }
    } catch (const MidiError& error) {
        logError("A song can't be played: {0}", error.what());
    }
    // The result is never null; `take` reads `song_->totalTicks` even after a failed load.
    return std::make_shared<Song>(MidiFile(), carriedOver);
}

void MidiSeqKaraoke::take(std::shared_ptr<Song> song) {
    ++orders_;
    song_ = std::move(song);
    sounding_.clear();
    freeChannels();
    muteTrack.clear();
    instrumentTrack.clear();
    characterTrack.assign(tracks().size(), nullptr);
    rewind();
    totalTicks = song_->totalTicks;
    if (!IsInitialized()) return;

    PPQN = song_->file.ticksPerQuarter;
    // Replaces only the `Conducting` part, by what holds at the last tick: a song that goes from
    // 120 to 90 shows 90 once loaded.
    static_cast<Conducting&>(*this) = song_->conductingAt(totalTicks);
    if (setInstrumentByTrackName)
        for (int trackNr = 0; trackNr < std::ssize(tracks()); ++trackNr)
            for (const MidiEvent& event : tracks()[trackNr]) takeInstrumentFrom(event, trackNr);
    if (!midiOut) return;
    midi().out.prepare(song_->file);
    prepareInstruments();
}

/// Those that `instrumentTrack` gives to tracks with notes; a game may have changed them.
void MidiSeqKaraoke::prepareInstruments() {
    if (!useInstrumentTrack) return;
    for (std::size_t trackNr = 0; trackNr < std::min(tracks().size(), instrumentTrack.size()); ++trackNr)
        if (std::ranges::any_of(tracks()[trackNr], &MidiEvent::isNoteOn))
            midi().out.prepare(instrumentTrack[trackNr]);
}

bool MidiSeqKaraoke::KelvaroIncreaseTotalTicks(double addedTicks) {
    if (!IsInitialized() || addedTicks < 0) return false;
    logInfo("KelvaroIncreaseTotalTime: Added Ticks {0}", addedTicks);
    const int before = song_->totalTicks;
    song_->lengthen(std::int64_t(addedTicks));
    totalTicks = song_->totalTicks;
    // The cast drops fractions: 0.5 adds nothing and gives false, though the song is rewound all
    // the same.
    const bool hasGrown = totalTicks > before;
    ++orders_;
    rewind();
    if (releaseNotes(0)) changeState(MidiSeqStates::Finished);
    return hasGrown;
}

int MidiSeqKaraoke::FindBarNrFromTicks(double place) const {
    // Finds the first bar that starts at or after `place`, counted from 0. With bars at 0, 1920
    // and 3840, 1920 gives 1 and 2000 gives 2; beyond the last start it gives 0.
    const auto found = std::ranges::lower_bound(bars(), place, {}, &Bar::ticks);
    return found == bars().end() ? 0 : int(found - bars().begin());
}

/// Both bounds are open where no bars are selected.
std::pair<double, double> MidiSeqKaraoke::selectedTicks() const {
    // Runs from the start of the first bar to the end of the last, so both belong to the selection
    // in full.
    const Bar *first = GetBar(startBar), *last = GetBar(endBar);
    if (!useBarSelection || !first || !last) return {-1, -1};
    return {first->ticks, last->ticksEnd()};
}

std::map<int, int> MidiSeqKaraoke::FindUsedNotesForTrackByBarSelection(int trackNr) const {
    const auto [from, to] = selectedTicks();
    return FindUsedNotesForTrack(trackNr, from, to);
}

SharedUtil::RangeInt MidiSeqKaraoke::FindNoteRangeForTrackByBarSelection(int trackNr) const {
    const auto [from, to] = selectedTicks();
    return FindNoteRangeForTrack(trackNr, from, to);
}

}  // namespace Kelvaro
