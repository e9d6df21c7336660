#pragma once

#include "engine/core/Event.h"
#include "instruments/songs/LoadEvent.h"
#include "instruments/songs/Lyrics.h"

namespace Kelvaro {

enum class MidiSeqStates { None, PickUpBar, Playing, Pausing, Finished };

/// What a song player tells of, all on the main thread. A listener may do anything with the player;
/// where it plays, pauses, stops, jumps or loads, that holds, and what was under way is given up.
struct SongEvents {
    // Before `Initialize` returns: one of the first two, then the third.
    LoadEvent OnMidiLoaded;
    engine::Event<> OnMidiLoadFailed;
    engine::Event<> OnInitialized;

    engine::Event<MidiSeqStates> OnStateChange;  // before the state changes; the next ones after it
    engine::Event<> OnPlay;                      // unless it was paused
    engine::Event<> OnResume;
    engine::Event<>& OnContinue = OnResume;
    engine::Event<> OnPause;
    engine::Event<> OnFinished;
    engine::Event<> OnStop;
    engine::Event<float> OnSeek;         // seconds
    engine::Event<float> OnTempoChange;  // with each `Play`, and where the song changes it
    engine::Event<float> OnBeatCount;    // as a beat is heard: how many have begun, that one too

    // The count-in. Each passes the counter `bar`.
    engine::Event<int> OnPickUpBar;
    engine::Event<int> OnPickupBarBegin;
    engine::Event<int, int> OnPickupBarChange;  // with each beat: and how many are still to come
    engine::Event<> OnPickupBarEnd;

    engine::Event<int> OnRepeat;             // `startBar`
    engine::Event<int> OnBarSelectionEnd;    // `bar`
    engine::Event<int> OnTicksSelectionEnd;  // `bar`

    engine::Event<const WordText&> OnWord;
    engine::Event<> OnWordFinished;  // as the next word begins
    engine::Event<const WordText&> OnWordOffset;
    engine::Event<> OnWordOffsetFinished;
    engine::Event<const SentenceText&> OnSentence;
    engine::Event<const MidiText&> OnVerse;
};

}  // namespace Kelvaro
