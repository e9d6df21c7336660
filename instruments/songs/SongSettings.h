#pragma once

#include "engine/core/Describe.h"
#include "instruments/songs/Lyrics.h"

namespace Kelvaro {

/// What a song keeps time by.
enum class SynchronizationContext {
    Midi,         // the sound that is heard, `audio().now()`
    Music,        // the place in the music's recording; as `Midi` while there is none
    Vocal,        // the same with the vocals
    Manual,       // the time that is passed to `Update`
    MidiTimeline  // whoever calls `SetTimelineTime` and `CallUpdate`
};

/// How a song is played. Set any of them at any time; those about lyrics and track names count from
/// the next load.
struct SongSettings : LyricOptions {
    // Time.
    SynchronizationContext synchronizationContext = SynchronizationContext::Midi;
    float speed = 1;                   // 0 to 10
    float playingDelay = 0;            // seconds that the clock waits after each `Play`
    float eventsOffset = 0;            // seconds added to the time of every MIDI event
    double markerTimeThreshold = 0.2;  // where a recording or a manual time leaps further, the song jumps
    bool metronome = false;            // every beat goes to the time keeper

    // Selections. At the end of one the song stands and says so each frame, unless it repeats.
    bool useBarSelection = false, repeatBarSelection = false;
    int startBar = 0, endBar = 0;  // from 0, both included
    bool pickUpBarOnRepeat = true;
    bool useTicksSelection = false;
    int startTicks = 0, endTicks = 0;

    // Recordings.
    bool music = false, vocals = false;
    float musicVolume = 1, vocalsVolume = 1;

    // Lyrics. Their offsets are seconds.
    int lyricTrack = 1;
    float wordTimeOffset = 0, wordTimeFinishedOffset = 0, sentenceTimeOffset = 0, versetTimeOffset = 0;

    // Output. The add-on hears of events only with `midiOut` and one of the two next to it.
    bool midiOut = true;
    bool kelvaro = true, kelvaroPlanets = false;
    bool usePauseOnNote = false;  // the add-on is asked before each event, and a pause cuts no notes
    bool setInstrumentByTrackName = false;

    // For the add-on to read.
    int semitone = 0;  // a change cuts the notes that sound
    bool forceTrackAsChannel = true;
    bool useMidiRouter = false;
    bool useInstrumentTrack = false;
    int overridePercussionNote = 0;  // 0: none

    FIELDS(forceSentences, forceSentenceNewLine, forceCommaNewLine, synchronizationContext, speed,
           playingDelay, eventsOffset, markerTimeThreshold, metronome, useBarSelection, repeatBarSelection,
           startBar, endBar, pickUpBarOnRepeat, useTicksSelection, startTicks, endTicks, music, vocals,
           musicVolume, vocalsVolume, lyricTrack, wordTimeOffset, wordTimeFinishedOffset, sentenceTimeOffset,
           versetTimeOffset, midiOut, kelvaro, kelvaroPlanets, usePauseOnNote, setInstrumentByTrackName,
           semitone, forceTrackAsChannel, useMidiRouter, useInstrumentTrack, overridePercussionNote)
};

}  // namespace Kelvaro
