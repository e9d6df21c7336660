/*
 * Sets up one karaoke player, found through the first musician, and has it repeat a song while the
 * musicians are matched to its tracks. start() configures and initialises the player, hands out
 * the instruments and mutes the tracks that have no musician. It stores player_ once
 * initialisation has succeeded, and the other methods test that pointer, so they do nothing before
 * a first successful start.
 */
#include "courses/musicians/MapBand.h"

#include "courses/musicians/CharacterScript.h"
#include "courses/musicians/GameHelper.h"
#include "engine/midi/GeneralMidi.h"
#include "engine/scene/World.h"

using namespace engine;

namespace Kelvaro {

namespace {

// Clap is also the answer for a track number that the song doesn't have, and start() takes it to
// mean that there is no part to play.
KelvaroCharacterInstruments instrumentOfTrack(const MidiSeqKaraokeScript& player, int trackNr) {
    if (!player.IsValidTrackNr(trackNr)) return KelvaroCharacterInstruments::Clap;
    return Util::GameHelper::FindInstrumentByName(
        std::string(GeneralMidi::programName(player.instrumentTrack[trackNr])));
}

}  // namespace

bool MapBand::start(const std::shared_ptr<MidiSong>& song) {
    const std::vector<CharacterScript*> musicians = world().findAll<CharacterScript>();
    if (!song || musicians.empty() || !musicians.front()->midiSeqKaraokeScript()) return false;
    MidiSeqKaraokeScript& player = *musicians.front()->midiSeqKaraokeScript();
    player.useInstrumentTrack = player.setInstrumentByTrackName = player.useMidiRouter = true;
    player.pickUpBar = player.metronome = player.repeatBarSelection = player.playOnStart = false;
    player.repeatTrackOnFinish = true;
    player.Initialize(song);
    if (!player.IsInitialized()) return false;

    musicians.front()->SetOverrideMidi(true);
    // Counting begins at 1, so track 0 gets no musician: three musicians are tried on tracks 1, 2
    // and 3. One who ends up with Clap isn't entered in characterTrack, and an empty entry there
    // is what the loop further down mutes.
    for (int trackNr = 1; CharacterScript * musician : musicians) {
        const auto instrument = instrumentOfTrack(player, trackNr);
        musician->changeToInstrument(instrument, /*force=*/true);
        if (instrument != KelvaroCharacterInstruments::Clap) player.characterTrack[trackNr] = musician;
        ++trackNr;
    }
    player_ = &player;
    player.Play(false);
    for (int trackNr = 0; const auto& musician : player.characterTrack)
        player.SetMuteTrackStatus(trackNr++, !musician);
    return true;
}

/// Not by its tracks: those that nobody plays stay muted.
void MapBand::setMuted(bool isMuted) {
    if (!player_) return;
    player_->midiOut = !isMuted;
    if (isMuted) player_->cleanUpMidi();
}

void MapBand::pause() {
    if (player_ && player_->state() == MidiSeqStates::Playing) player_->Pause();
}

void MapBand::resume() {
    if (player_ && player_->state() == MidiSeqStates::Pausing) player_->Play(false);
}

}  // namespace Kelvaro
