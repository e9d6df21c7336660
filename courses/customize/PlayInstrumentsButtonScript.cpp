
/*
 * Stops all players below the character manager, then starts the one of the musician in the middle
 * with just its own track audible.
 */
#include "courses/customize/SwapCharactersScript.h"

namespace Kelvaro {

using namespace engine;

/// Has the musician in the middle play its instrument's part alone.
class PlayInstrumentsButtonScript : public Component {
public:
    Ref<SwapCharactersScript> characterManager;

    void play() {
        for (auto* each : characterManager->object().getAll<MidiSeqKaraokeScript>()) each->Stop();
        const CharacterScript& soloist = *characterManager->middleCharacter;
        MidiSeqKaraokeScript& player = *soloist.midiSeqKaraokeScript();
        player.Play(/*pickUpBar=*/true);
        // Muting everything comes first, so that one unmuted track is left. If the instrument has
        // no valid track number, all stay muted.
        player.MuteAllTracks();
        if (player.IsValidMuteTrackNr(soloist.currentActiveInstrument))
            player.UnMuteTrack(soloist.currentActiveInstrument);
    }

    FIELDS(characterManager)
    OPERATIONS(play)
};
REGISTER(PlayInstrumentsButtonScript);

}  // namespace Kelvaro
