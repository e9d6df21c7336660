#pragma once

#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/ui/forms/ProgressBar.h"
#include "instruments/songs/MidiSeqKaraokeScript.h"
#include "shared/KelvaroCharacterInstruments.h"

namespace Kelvaro {

/// The music of a card game, which is also its clock: a MIDI piece or a recording. One of less than a minute
/// is played twice.
class CardGameMusic : public engine::Component {
public:
    engine::Ref<engine::AudioSource> musicAudioSource;
    engine::Ref<MidiSeqKaraokeScript> midiSeqKaraokeScript;  // serves where it has a piece
    engine::Ref<engine::ProgressBar> musicImageTimer;
    engine::Event<> onTimeUp;

    /// With the clock. `isSilent` keeps the clock alone.
    void startMusic(bool isSilent);
    /// The recording, on and on, without a clock.
    void playForEver();
    void stopMusic();

    /// Of the piece: where an instrument plays, or -1.
    int trackOf(KelvaroCharacterInstruments instrument) const;
    /// Ends the notes that sound, and lets that track alone be heard; -1: none.
    void playOnlyTrack(int trackNr);

    void onFrame() override;

    FIELDS(musicAudioSource, midiSeqKaraokeScript, musicImageTimer, onTimeUp)

private:
    bool useMidi() const { return midiSeqKaraokeScript->IsInitialized(); }
    void playFromStart();

    bool gameStarted = false;
    int songRepeateTimes = 0;
};

}  // namespace Kelvaro
