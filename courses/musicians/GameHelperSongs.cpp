/*
 * Searches the songs of a player for events and tracks, and sets which programs and volumes they
 * sound with. Searches for instruments first turn the instrument into its program and let the
 * player look for that. Programs are set per track in the player, whereas volumes go per channel
 * straight to the MIDI output, whichever player uses it.
 */
#include "courses/musicians/GameHelper.h"

#include "engine/midi/GeneralMidi.h"
#include "engine/midi/Midi.h"
#include "instruments/songs/MidiSeqKaraokeScript.h"

using namespace engine;

namespace Kelvaro::Util {

KelvaroCharacterInstrumentType GameHelper::FindInstrumentTypeByName(const std::string& name) {
    // An unknown name becomes -1 and so counts as `Percussion`, as does the percussion kit;
    // `Undefined` never comes out.
    const int program = GeneralMidi::findProgram(name, /*ignoresCase=*/true).value_or(-1);
    const bool isMelody = program >= 0 && program < GeneralMidi::percussionKit;
    return isMelody ? KelvaroCharacterInstrumentType::Melody : KelvaroCharacterInstrumentType::Percussion;
}

const MidiEvent* GameHelper::GetMidiEventForTrack(const MidiSeqKaraokeScript* player, int trackNr,
                                                  int eventNr) {
    return player ? player->GetMidiEventForTrack(trackNr, eventNr) : nullptr;
}

int GameHelper::FindNextMidiNoteOnEventNr(const MidiSeqKaraokeScript* player, int trackNr, int lastEventNr) {
    // Starts after the last event, so feeding each result back walks through the notes: with notes
    // at 2 and 5, -1 gives 2, 2 gives 5 and 5 gives -1. The caller must stop there, as -1 would
    // begin again at the first event. A missing event or player ends the loop.
    for (int nr = std::max(lastEventNr + 1, 0);
         const MidiEvent* event = GetMidiEventForTrack(player, trackNr, nr); ++nr)
        if (event->isNoteOn()) return nr;
    return -1;
}

int GameHelper::FindMidiTrackForInstrument(const MidiSeqKaraokeScript& player,
                                           KelvaroCharacterInstruments instrument, int trackNrFrom,
                                           bool includeNone) {
    // Instruments that share a program, such as `snare` and `bongo`, find the same track.
    return player.FindMidiTrackForProgramEnum(InstrumentToProgramEnum(instrument), trackNrFrom, includeNone);
}

GameHelper::Numbers GameHelper::InstrumentListToTrackNr(
    const MidiSeqKaraokeScript& player, const std::vector<KelvaroCharacterInstruments>& instruments,
    int trackNrFrom) {
    Numbers tracks;
    for (const auto instrument : instruments)
        tracks.push_back(FindMidiTrackForInstrument(player, instrument, trackNrFrom, /*includeNone=*/true));
    return tracks;
}

void GameHelper::ResetMidiTracks(MidiSeqKaraokeScript* player, int program) {
    // Writes the player's list directly, without the `SetInstrument` that `SetupOldMidiTracks`
    // goes through.
    if (player) std::ranges::fill(player->instrumentTrack, program);
}

void GameHelper::SetupOldMidiTracks(MidiSeqKaraokeScript* player) {
    if (!player || player->instrumentTrack.empty()) return;
    // The track number is cast to an instrument below, so it must stay under `Standard` as well as
    // within the list; later tracks keep their programs.
    const int count =
        std::min(int(KelvaroCharacterInstruments::Standard), int(player->instrumentTrack.size()));
    // Tracks marked as having no program keep that mark. If the track's number is that of `Flute`,
    // it gets program 73.
    for (int trackNr = 0; trackNr < count; ++trackNr)
        if (player->instrumentTrack[trackNr] != GeneralMidi::noProgram)
            player->SetInstrument(InstrumentToProgramEnum(KelvaroCharacterInstruments(trackNr)), trackNr);
    // The names of tracks must no longer decide, or they would compete with the programs just set.
    // A player without tracks returned earlier and keeps its settings.
    player->setInstrumentByTrackName = false;
    player->useInstrumentTrack = player->useMidiRouter = true;
}

void GameHelper::ChangeMidiChannelVolume(int channel, int volume) {
    // The volume is sent as given, so keeping it in range is up to the caller.
    midi().out.controlChange(MidiController::volume, volume, channel);
}

void GameHelper::ChangeAllMidiChannelsVolume(int volume) {
    for (int channel = 0; channel < midiChannelCount; ++channel) ChangeMidiChannelVolume(channel, volume);
}

}  // namespace Kelvaro::Util
