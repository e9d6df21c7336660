/*
 * Answers questions about the tracks of a song and keeps, for each track, whether it is muted, its
 * program and how far playing has come. The lists with one entry a track are indexed like
 * `tracks()`, so `renewTracks` has to size them for a new song before `placeTracks` or `passEvent`
 * touches them. Playing merges the tracks by time: `earliestTrack` compares what `nextEventOf`
 * gives for each, and `passEvent` then moves the chosen track on. Event lookups return pointers
 * into the song, not copies.
 */
#include "instruments/songs/SongTracks.h"

#include <algorithm>

#include "engine/midi/GeneralMidi.h"

using namespace engine;

namespace Kelvaro {

// Muting

void SongTracks::SetMuteTrackStatus(int trackNr, bool mute) {
    // The bound is the size of `muteTrack`, the list that is written to, not that of the song.
    if (IsValidMuteTrackNr(trackNr)) muteTrack[trackNr] = mute;
}

void SongTracks::SetMuteTracksStatus(const TrackNumbers& tracksNr, bool mute) {
    for (int trackNr : tracksNr) SetMuteTrackStatus(trackNr, mute);
}

void SongTracks::MuteOnlyTracks(const TrackNumbers& tracksNr, bool muteOthers) {
    // First all, then the named ones; in the other order this line would overwrite them. With
    // `muteOthers` false the others are unmuted, not left as they were.
    SetAllMuteTracksStatus(muteOthers);
    MuteTracks(tracksNr);
}

void SongTracks::UnMuteOnlyTracks(const TrackNumbers& tracksNr, bool muteOthers) {
    SetAllMuteTracksStatus(muteOthers);
    UnMuteTracks(tracksNr);
}

// Instruments

int SongTracks::FindProgramEnum(std::string_view instrumentName) {
    return GeneralMidi::findProgram(instrumentName).value_or(GeneralMidi::noProgram);
}

int SongTracks::FindMidiTrackForProgramEnum(int program, int trackNrFrom, bool includeNone) const {
    constexpr std::size_t eventsOfAnEmptyTrack = 10;  // names, program, volume and the like
    if (program == GeneralMidi::noProgram && !includeNone) return -1;
    // A negative start counts as 0, and one past the last track finds nothing. To look for a
    // further match, pass the last result plus one.
    for (int trackNr = std::max(trackNrFrom, 0); trackNr < std::ssize(instrumentTrack); ++trackNr)
        if (instrumentTrack[trackNr] == program && tracks().at(trackNr).size() > eventsOfAnEmptyTrack)
            return trackNr;
    return -1;
}

int SongTracks::FindMidiTrackForInstrumentName(std::string_view instrumentName, int trackNrFrom,
                                               bool includeNone) const {
    return FindMidiTrackForProgramEnum(FindProgramEnum(instrumentName), trackNrFrom, includeNone);
}

void SongTracks::takeInstrumentFrom(const MidiEvent& event, int trackNr) {
    if (!event.is(MidiMeta::InstrumentName)) return;
    // A name that is neither this kit nor a known program leaves the track's instrument as it was.
    if (event.text == "Orchestral Kit")
        SetInstrument(GeneralMidi::percussionKit, trackNr);
    else if (const auto program = GeneralMidi::findProgram(event.text))
        SetInstrument(*program, trackNr);
}

// Events

const MidiTrack* SongTracks::GetTrackMidiEvents(int trackNr) const {
    return IsValidTrackNr(trackNr) ? &tracks()[trackNr] : nullptr;
}

const MidiEvent* SongTracks::GetMidiEventForTrack(int trackNr, int eventNr) const {
    const MidiTrack* track = GetTrackMidiEvents(trackNr);
    return track && eventNr >= 0 && eventNr < std::ssize(*track) ? &(*track)[eventNr] : nullptr;
}

int SongTracks::FindMidiEventIndexInTrack(const MidiEvent* midiEvent, int trackNr) const {
    // The lookup gives null past the last event and for a missing track, and that ends the loop.
    for (int eventNr = 0; const MidiEvent* event = GetMidiEventForTrack(trackNr, eventNr); ++eventNr)
        if (event == midiEvent) return eventNr;
    return -1;
}

const MidiEvent* SongTracks::FindEndTrackMidiEventInTrack(int trackNr) const {
    return IsValidTrackNr(trackNr) ? &tracks()[trackNr].back() : nullptr;
}

std::map<int, int> SongTracks::FindUsedNotesForTrack(int trackNr, double fromTicks, double toTicks) const {
    std::map<int, int> counts;
    if (!IsValidTrackNr(trackNr)) return counts;
    // With the default of -1 the end is open, and so it is from 480 to 480. Otherwise the start
    // counts and the end doesn't: of 0 to 480 and 480 to 960, only the second counts a note at
    // 480.
    if (toTicks < 0 || fromTicks >= toTicks) toTicks = never;
    for (const MidiEvent& event : tracks()[trackNr])
        if (event.isNoteOn() && event.absoluteTime >= fromTicks && event.absoluteTime < toTicks)
            ++counts[event.data1];
    return counts;
}

SharedUtil::RangeInt SongTracks::FindNoteRangeForTrack(int trackNr, double fromTicks, double toTicks) const {
    SharedUtil::RangeInt range;
    for (const auto& [note, count] : FindUsedNotesForTrack(trackNr, fromTicks, toTicks)) range.AddValue(note);
    return range;
}

std::vector<const MidiEvent*> SongTracks::FindMidiOnEventsBetweenTick(int trackNr, double ticksFrom,
                                                                      double ticksTo) const {
    std::vector<const MidiEvent*> sounding;
    if (!IsValidTrackNr(trackNr)) return sounding;
    const double until = ticksTo >= 0 ? ticksTo : ticksFrom;
    for (const MidiEvent& event : tracks()[trackNr]) {
        // This relies on events standing in order of time: after the first that is too late, none
        // can have begun by `ticksFrom`.
        if (event.absoluteTime > ticksFrom) break;
        // A note without an end is left out. One from 0 to 960 is found at 480 with `ticksTo` at
        // -1 or 900, but not at 960, where it no longer sounds.
        const MidiEvent* off = noteOffOf(tracks()[trackNr], event);
        if (off && off->absoluteTime > until) sounding.push_back(&event);
    }
    return sounding;
}

// Where each track stands

void SongTracks::renewTracks(bool keepsInstruments) {
    const std::size_t count = tracks().size();
    eventPos.assign(count, 0);
    endOfTrack.assign(count, false);
    muteTrack.resize(count);
    // Programs survive only when asked to and when the number of tracks is unchanged; otherwise
    // each track starts with program 0.
    if (!keepsInstruments || instrumentTrack.size() != count) instrumentTrack.assign(count, 0);
}

void SongTracks::placeTracks(double ticks) {
    for (std::size_t trackNr = 0; trackNr < tracks().size(); ++trackNr) {
        const MidiTrack& track = tracks()[trackNr];
        // A binary search, so it too needs the order of time. With events at 0, 480 and 960, a
        // place of 480 gives index 1; 961 sets the end flag and leaves the index on the last
        // event, 2.
        const auto next = std::ranges::lower_bound(track, ticks, {}, &MidiEvent::absoluteTime);
        endOfTrack[trackNr] = next == track.end();
        eventPos[trackNr] = int(std::min(next - track.begin(), std::ssize(track) - 1));
    }
}

const MidiEvent* SongTracks::nextEventOf(int trackNr) const {
    // The flag has to be asked as well, since `eventPos` still points to the last event after the
    // end and would hand it out again.
    if (!IsValidTrackNr(trackNr) || endOfTrack[trackNr]) return nullptr;
    return GetMidiEventForTrack(trackNr, eventPos[trackNr]);
}

int SongTracks::earliestTrack() const {
    int earliest = -1;
    double earliestTicks = never;
    for (int trackNr = 0; trackNr < std::ssize(tracks()); ++trackNr) {
        const MidiEvent* event = nextEventOf(trackNr);
        // Of events at the same time the one in the lowest track wins, because a later track must
        // be strictly earlier to replace it.
        if (!event || event->absoluteTime >= earliestTicks) continue;
        earliest = trackNr;
        earliestTicks = double(event->absoluteTime);
    }
    return earliest;
}

// The number is used unchecked, so -1 from `earliestTrack` must not get here. Passing the last
// event sets the flag and leaves the index inside the track.
void SongTracks::passEvent(int trackNr) {
    if (eventPos[trackNr] + 1 < std::ssize(tracks()[trackNr]))
        ++eventPos[trackNr];
    else
        endOfTrack[trackNr] = true;
}

}  // namespace Kelvaro
