#pragma once

#include <functional>
#include <string_view>

#include "engine/audio/HeardCalls.h"
#include "engine/core/Log.h"
#include "instruments/songs/AudioSourceWrapper.h"
#include "instruments/songs/IMidiSeqKaraokeScriptAddon.h"
#include "instruments/songs/LyricCursor.h"
#include "instruments/songs/SongClock.h"
#include "instruments/songs/SongEvents.h"
#include "instruments/songs/SongPosition.h"
#include "instruments/songs/SongSettings.h"
#include "instruments/songs/SongTracks.h"
#include "instruments/songs/SongTrail.h"

namespace Kelvaro {

/// Plays a song: loading, the transport and the handing out of what falls due. Scenes use it as a
/// `MidiSeqKaraokeScript`; its settings, events, position and tracks stand in its base classes.
///
/// An update walks from one due thing to the next, so a listener finds the player exactly where that
/// thing stands. `ago`, here and in the add-on, is how many seconds of sound have passed since.
class MidiSeqKaraoke : public SongSettings,
                       public SongEvents,
                       public SongPosition,
                       public SongTracks,
                       public LyricCursor {
public:
    using Clip = std::shared_ptr<engine::AudioClip>;

    /// Without one the song plays silently.
    engine::Ref<IMidiSeqKaraokeScriptAddon> midiAddon;

    virtual ~MidiSeqKaraoke() = default;

    // The song.

    /// Stops, and loads a Standard MIDI File. Where that fails there is no song, and the log says why.
    void Initialize(std::string_view bytes);
    void Initialize(std::string_view bytes, Clip vocalsRecording, Clip musicRecording);
    bool IsInitialized() const { return !tracks().empty(); }

    const std::vector<WordText>& words() const { return song_->lyrics.words; }
    const std::vector<SentenceText>& sentences() const { return song_->lyrics.sentences; }
    const std::vector<MidiText>& verses() const { return song_->lyrics.verses; }
    const std::vector<Bar>& bars() const { return song_->bars; }
    int barCount() const { return int(bars().size()); }
    /// From 0; none where there is no such bar.
    const Bar* GetBar(int nr) const { return nr >= 0 && nr < barCount() ? &bars()[nr] : nullptr; }
    /// The first bar that begins at or after that place, or else 0.
    int FindBarNrFromTicks(double place) const;
    /// In seconds, at the song's own tempos.
    double duration() const { return song_->secondsAt(song_->totalTicks); }

    // Of the selected bars, or without `useBarSelection` of the whole track.
    std::map<int, int> FindUsedNotesForTrackByBarSelection(int trackNr) const;
    SharedUtil::RangeInt FindNoteRangeForTrackByBarSelection(int trackNr) const;

    /// Adds silence to the end, and leaves the player rewound and `Finished`. True where the song grew.
    bool KelvaroIncreaseTotalTicks(double addedTicks);
    bool KelvaroIncreaseTotalTime(double addedTime) {
        return KelvaroIncreaseTotalTicks(TimeToTicks(addedTime));
    }

    // What is being heard. All that is seen or judged follows this, not `ticks` and `time`.

    /// They rest at the start until its first sound comes out, and leap as a jump or a repeat is heard.
    /// A player that is moved while it stands still is there at once.
    double heardTicks() const { return heard().ticks; }
    double heardTime() const { return heard().time; }
    /// Calls when what the add-on or a listener is handed now, with that `ago`, is heard.
    void whenHeard(double ago, std::function<void()> call);

    // The transport.

    MidiSeqStates state() const { return state_; }
    /// Only the state and its events: nothing is rewound or silenced.
    void setState(MidiSeqStates next);

    /// From where it stands, or from the selection's start, at the song's own tempo; with
    /// `withPickUpBar` after a bar of counting in. Its own clock waits until the instruments are loaded.
    void Play(bool withPickUpBar = false);
    /// At once from where it stands, also when it has never played.
    void Continue();
    void Pause();
    /// Rewinds and silences.
    void Stop();

    // After a jump it plays where it was playing or `play` is set, and else pauses.

    /// From 0.
    void SetBar(int barIndex, bool play, bool withPickUpBar);
    /// Does nothing outside the song.
    void SetBarFromTicks(double place, bool play, bool withPickUpBar);
    void SetBarFromTime(double seconds, bool play, bool withPickUpBar);
    void Seek(double seconds, bool play, bool withPickUpBar);

    // What their fields do with the next frame, these do at once.
    void SetSpeed(float newSpeed);
    void SetSemitone(int semitones);
    void SetMusicVolume(float volume);
    void SetVocalsVolume(float volume);
    float GetVocalVolume() const { return vocalsVolume; }

    // The recordings.

    /// One that is switched on while the song plays joins in at the right place.
    void SetMusic(bool on);
    void SetVocals(bool on);
    engine::AudioSource* audioMusic() const { return musicSlot_.source.get(); }
    engine::AudioSource* audioVocals() const { return vocalsSlot_.source.get(); }
    void PauseMusic() { musicSlot_.pause(); }
    void PauseVocals() { vocalsSlot_.pause(); }
    void StopMusic() { musicSlot_.stop(); }
    void StopVocals() { vocalsSlot_.stop(); }
    void SetMusicTime(double seconds) { musicSlot_.setTime(seconds); }
    void SetVocalsTime(double seconds) { vocalsSlot_.setTime(seconds); }

    // Moving on.

    /// Hands out what has fallen due, unless a timeline drives the song.
    void Update(double manualTime = 0);
    /// Whatever drives it.
    void CallUpdate() { moveOn(0); }
    void SetTimelineTime(double seconds) { timelineTime_ = seconds; }

protected:
    // What the component has to do with.

    virtual void cancelAllWaits() = 0;
    virtual void cancelRepeat() = 0;
    /// After the listeners of `OnFinished`, where none of them has taken over.
    virtual void finished() = 0;
    virtual bool isGone() const = 0;
    virtual void freeChannels() = 0;

    /// Passes on the settings that have changed, for those that do more than being read.
    void applySettings();
    /// Once a frame, whatever drives the song.
    void countIn();
    /// The time since the last update isn't played.
    void skipLostTime();

    AudioSourceWrapper musicSlot_, vocalsSlot_;
    engine::HeardCalls heardCalls_;

private:
    struct Applied {
        float speed = 1, musicVolume = 1, vocalsVolume = 1;
        int semitone = 0;
    };
    struct CountIn {
        int beatsLeft = 0;
        double secondsToNextBeat = 0;  // at speed 1
        bool isBeginTold = false;
    };
    /// In the order in which those of one moment are handed out.
    enum class Due { BarSelectionEnd, TicksSelectionEnd, Lyric, Event, SongEnd, Beat };
    struct Next {
        Due what;
        double ticks;
    };
    struct SoundingNote {
        int trackNr, eventNr;
    };

    // Those that give a flag call listeners, and give false where one of them has taken over or the
    // song can't go on: the caller then leaves everything as it is.

    template <class Work>
    bool undisturbed(Work&& work);
    template <class Event, class... Arguments>
    bool tell(Event& event, const Arguments&... arguments) {
        return undisturbed([&] { event(arguments...); });
    }

    // MidiSeqKaraokeLoading.cpp
    std::shared_ptr<Song> readSong(std::string_view bytes) const;
    void prepareInstruments();
    void take(std::shared_ptr<Song> song);
    std::pair<double, double> selectedTicks() const;

    // MidiSeqKaraoke.cpp
    bool changeState(MidiSeqStates next);
    void play(bool withPickUpBar, double ago);
    bool goToSelection();
    bool lacksInstruments();
    bool isHeldBack();
    bool countBeat(double ago);
    bool tellBeat(int number, double ago);
    void startPlaying(double ago);
    void goOn(bool plays, bool withPickUpBar);
    bool jumpToBar(int barIndex);
    bool jumpToTicks(double place);
    void rewind();
    void placeAt(double place);
    void placeInsideBeat(double place);
    void cutSound();
    void playRecordings();
    void placeRecordings();
    void pauseRecordings();
    void joinIn(AudioSourceWrapper& slot, const AudioSourceWrapper& other);
    double recordingDelay() const;

    // MidiSeqKaraokeDispatch.cpp
    SongTrail::Place heard() const;
    void markPlace(double ago);
    void moveOn(double manualTime);
    void readClock(double manualTime);
    const AudioSourceWrapper* leadingRecording() const;
    void followTime(double songTime);
    void advance(double seconds);
    Next nextDue() const;
    bool handOut(Due what, double ago);
    bool announce(Cue cue);
    bool handOutEvent(int trackNr, double ago);
    IMidiSeqKaraokeScriptAddon* addonFor(int trackNr) const;
    void keepTrackOfNotes(int trackNr, int eventNr);
    bool releaseNotes(double ago);
    bool passBeat(double ago);
    void endBarSelection(double ago);
    void endSong(double ago);
    void repeatSelection(bool withPickUpBar, double ago);

    MidiSeqStates state_ = MidiSeqStates::None;
    MidiSeqStates comingState_ = MidiSeqStates::None;  // differs only during `OnStateChange`
    SongClock clock_;
    SongTrail trail_;
    double waitsUntil_ = 0;  // on the audio clock
    bool waitsForInstruments_ = false;
    double unheardRecording_ = 0;  // seconds before `time` at which the recordings were paused
    double timelineTime_ = 0, lastTimelineTime_ = 0;
    CountIn countIn_;
    Applied applied_;
    std::vector<SoundingNote> sounding_;  // the add-on has been handed their start, but not their end

    // They count, so that whoever has called a listener sees what has happened meanwhile.
    unsigned orders_ = 0;  // calls of the transport, and loads
    unsigned jumps_ = 0;
    unsigned stateChanges_ = 0;
    int listenerDepth_ = 0;
    bool isMovingOn_ = false;
};

/// Listeners that answer each event with what raises it again are cut off after some rounds.
template <class Work>
bool MidiSeqKaraoke::undisturbed(Work&& work) {
    constexpr int deepest = 8;
    const unsigned ordersBefore = orders_;
    if (listenerDepth_ < deepest) {
        ++listenerDepth_;
        try {
            work();
        } catch (const std::exception& error) {
            engine::logException("a song player's add-on", error);
        }
        --listenerDepth_;
    } else {
        engine::logError("The listeners of a song player call each other without end");
    }
    return orders_ == ordersBefore && !isGone();
}

}  // namespace Kelvaro
