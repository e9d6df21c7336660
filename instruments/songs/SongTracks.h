#pragma once

#include <map>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"
#include "instruments/songs/Song.h"
#include "shared/IMidiCharacterScript.h"
#include "shared/Range.h"

namespace Kelvaro {

/// The tracks of a song player's song, counted from 0: which are heard, on what, and what is in them.
/// Without a song there are none. Pointers to events hold until the next load.
class SongTracks {
public:
    using TrackNumbers = std::vector<int>;

    // One entry a track.

    std::vector<int> eventPos;  // the next event to be handed out; the last once the track has ended
    std::vector<bool> endOfTrack;
    std::vector<bool> muteTrack;       // from a load on all are heard; after that only callers change it
    std::vector<int> instrumentTrack;  // General MIDI programs; they stay with `setInstrumentByTrackName`
    std::vector<engine::Ref<SharedInterfaces::IMidiCharacterScript>> characterTrack;

    const std::vector<engine::MidiTrack>& tracks() const { return song_->file.tracks; }
    bool IsValidTrackNr(int trackNr) const { return trackNr >= 0 && trackNr < std::ssize(tracks()); }

    // Muting sends nothing: a note that sounds rings on until its channel is silenced. Numbers of
    // tracks that aren't there are passed over.

    bool IsValidMuteTrackNr(int trackNr) const { return trackNr >= 0 && trackNr < std::ssize(muteTrack); }
    void SetMuteTrackStatus(int trackNr, bool mute);
    void SetMuteTracksStatus(const TrackNumbers& tracksNr, bool mute);
    void SetAllMuteTracksStatus(bool mute) { muteTrack.assign(muteTrack.size(), mute); }
    void MuteTrack(int trackNr) { SetMuteTrackStatus(trackNr, true); }
    void UnMuteTrack(int trackNr) { SetMuteTrackStatus(trackNr, false); }
    void MuteTracks(const TrackNumbers& tracksNr) { SetMuteTracksStatus(tracksNr, true); }
    void UnMuteTracks(const TrackNumbers& tracksNr) { SetMuteTracksStatus(tracksNr, false); }
    void MuteAllTracks() { SetAllMuteTracksStatus(true); }
    void UnMuteAllTracks() { SetAllMuteTracksStatus(false); }
    void MuteOnlyTracks(const TrackNumbers& tracksNr, bool muteOthers);
    void UnMuteOnlyTracks(const TrackNumbers& tracksNr, bool muteOthers);

    // Instruments.

    /// Throws for a track that isn't there.
    void SetInstrument(int program, int trackNr) { instrumentTrack.at(std::size_t(trackNr)) = program; }
    /// `GeneralMidi::noProgram` where nothing has exactly that name.
    static int FindProgramEnum(std::string_view instrumentName);
    /// The first from `trackNrFrom` on with that program and more than ten events, or -1. With
    /// `includeNone` one may also ask for a track without a program.
    int FindMidiTrackForProgramEnum(int program, int trackNrFrom, bool includeNone) const;
    int FindMidiTrackForInstrumentName(std::string_view instrumentName, int trackNrFrom,
                                       bool includeNone) const;

    // Events. None, -1 or nothing where there is no such track or event.

    const engine::MidiTrack* GetTrackMidiEvents(int trackNr) const;
    const engine::MidiEvent* GetMidiEventForTrack(int trackNr, int eventNr) const;
    /// Of that very event, not of an equal one.
    int FindMidiEventIndexInTrack(const engine::MidiEvent* midiEvent, int trackNr) const;
    const engine::MidiEvent* FindEndTrackMidiEventInTrack(int trackNr) const;
    /// How often each note begins from `fromTicks` until before `toTicks`. A bound below 0 is open,
    /// and so is an end that isn't after the start.
    std::map<int, int> FindUsedNotesForTrack(int trackNr, double fromTicks = -1, double toTicks = -1) const;
    SharedUtil::RangeInt FindNoteRangeForTrack(int trackNr, double fromTicks = -1, double toTicks = -1) const;
    /// The notes that have begun by `ticksFrom` and still sound after `ticksTo`, or where that is below
    /// 0, after `ticksFrom`.
    std::vector<const engine::MidiEvent*> FindMidiOnEventsBetweenTick(int trackNr, double ticksFrom,
                                                                      double ticksTo) const;

protected:
    /// Each goes on from its start.
    void renewTracks(bool keepsInstruments);
    /// Each goes on with its first event at or after that place.
    void placeTracks(double ticks);
    /// The track whose next event comes first, or -1 where all have ended.
    int earliestTrack() const;
    const engine::MidiEvent* nextEventOf(int trackNr) const;
    void passEvent(int trackNr);
    /// Where the event names the track's instrument.
    void takeInstrumentFrom(const engine::MidiEvent& event, int trackNr);

    /// Shared, so that what a listener was handed outlives its loading of another song.
    std::shared_ptr<Song> song_ = std::make_shared<Song>();
};

}  // namespace Kelvaro
