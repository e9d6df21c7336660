#pragma once

#include <vector>

#include "courses/jam/EndJam.h"
#include "courses/jam/MidiSeqKaraokeScripts.h"
#include "courses/musicians/CharacterScript.h"

namespace Kelvaro {

/// The jam: every musician's player runs through the same song in silence, and an instrument that the
/// child gives to one brings in its part. Leaving counts as having finished the level.
class JamManagerScript : public engine::Component {
public:
    std::shared_ptr<engine::MidiSong> midiTextAsset;  // none: whatever the players hold
    bool useOldMidi = false;  // the song names no instruments; each track is for that of its number
    engine::Ref<EndJam> endJamGUI;
    engine::Ref<engine::SceneObject>
        hint;  // is seen while a band without instruments waits for them; or none
    std::vector<engine::Ref<engine::SceneObject>> itemsToHideOrUnhideDuringPopover;
    /// Any musician was given an instrument.
    engine::Event<> onPartJoined;

    int playCount = 0;  // how often the song has ended

    bool IsAllMidiInitialized() const;
    /// From the start; those who hold an instrument play at once.
    void PlayMidi();
    void restartMidi();
    void PauseMidi() { StopMidi(); }
    void StopMidi() { midiSeqKaraokeScripts.StopMidi(); }
    void ContinueMidi() { midiSeqKaraokeScripts.ContinueMidi(); }
    void hideItemsBeforePopover() { showItems(false); }
    void unHideItemsAfterPopover() { showItems(true); }

    void onStart() override;
    void onAppQuit() override { finishLevel(); }
    void onDestroy() override { finishLevel(); }

    FIELDS(midiTextAsset, useOldMidi, endJamGUI, hint, itemsToHideOrUnhideDuringPopover, onPartJoined)
    OPERATIONS(restartMidi, hideItemsBeforePopover, unHideItemsAfterPopover)

private:
    void SetupCharactersAndMidiConnection();
    void SetupMidi();
    static void SetupOldMidi(MidiSeqKaraokeScript& player);
    void StartJam();
    void finishSong();
    /// At the highest level that opens the next one; once.
    void finishLevel();
    void SetupEnding();
    void showItems(bool areShown);
    /// Any musician has an instrument.
    bool hasBand() const;
    void showHint();

    std::vector<engine::Ref<CharacterScript>> characterScripts;
    MidiSeqKaraokeScripts midiSeqKaraokeScripts;
};

}  // namespace Kelvaro
