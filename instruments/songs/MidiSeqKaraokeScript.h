#pragma once

#include "engine/midi/MidiSong.h"
#include "engine/scene/Component.h"
#include "instruments/songs/MidiSeqKaraoke.h"

namespace Kelvaro {

/// In which step of a frame a song moves on; with `Thread` in none, only by `CallUpdate`.
enum class UpdateEnum { EveryFrame, AfterFrame, PhysicsStep, Thread };

/// The song player: one for each song that plays by itself.
///
///     player.Initialize(MidiSong::load("songs/twinkle-twinkle.mid.bytes"));
///     player.OnFinished.connect(*this, [this] { cheer(); });
///     player.Play();
///
/// Most of what it can do is its `MidiSeqKaraoke`'s; here is what makes that part of a scene.
class MidiSeqKaraokeScript : public engine::Component, public MidiSeqKaraoke {
public:
    using Asset = std::shared_ptr<engine::MidiSong>;

    /// Others find it loaded when they start, and moved on in their frame.
    static constexpr int ORDER_EXECUTION = -1;
    /// The one that was created last.
    static inline engine::Ref<MidiSeqKaraokeScript> singleton;

    // As the scene starts.
    Asset midiFileTextAsset;  // later the last that was loaded
    Clip musicClip, vocalsClip;
    bool playOnStart = false;
    float delay = 0;        // seconds before that
    bool pickUpBar = true;  // it is counted in

    /// What the recordings sound through; without them the first and the second source of this object.
    engine::Ref<engine::AudioSource> musicInterface, vocalsInterface;
    UpdateEnum update = UpdateEnum::EveryFrame;
    /// Two seconds after its end it plays again.
    bool repeatTrackOnFinish = false;
    engine::Ref<engine::SceneObject> character;  // the musician whose player this is

    /// Beside those that `kelvaro` and `kelvaroPlanets` make. The last of all is the `midiAddon`.
    bool addonsFromObject = false;
    engine::Ref<engine::SceneObject> addonObject;

    using MidiSeqKaraoke::Initialize;
    void Initialize(Asset song);
    void Initialize(Asset song, Clip vocalsRecording, Clip musicRecording);
    /// Ends every note of every channel, whoever played it.
    void cleanUpMidi();

    void onCreate() override;
    void onEnable() override { skipLostTime(); }
    void onStart() override;
    void onFixedStep() override;
    void onFrame() override;
    void onLateFrame() override;
    void onAppFocus(bool hasFocus) override;
    void onDestroy() override { cleanUpMidi(); }

    MORE_FIELDS(SongSettings, midiFileTextAsset, musicClip, vocalsClip, playOnStart, delay, pickUpBar,
                musicInterface, vocalsInterface, update, repeatTrackOnFinish, character, addonsFromObject,
                addonObject)
    OPERATIONS(Play, Continue, Pause, Stop, SetSpeed, SetMusic, SetVocals, MuteTrack, UnMuteTrack,
               MuteAllTracks, UnMuteAllTracks, cleanUpMidi)

private:
    void cancelAllWaits() override { stopRoutines(); }
    void cancelRepeat() override { stop(repeat_); }
    void finished() override;
    bool isGone() const override { return isDoomed() || object().isDoomed(); }
    void freeChannels() override;

    void createAddons();
    void takeAddonsOf(const engine::SceneObject& holder);
    void findAudioSources();
    engine::Routine startUp();
    engine::Routine playAgain();
    engine::Routine refreshRoutes();

    engine::RoutineHandle repeat_;
};

}  // namespace Kelvaro
