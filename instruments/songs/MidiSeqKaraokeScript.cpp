/*
 * Runs a song player as part of a scene. Creation finds the audio sources and attaches the
 * add-ons, and the start routine then waits for the output before it may play. From then on each
 * frame applies the settings, and `Update` is called in the one step that `update` names. Work
 * that spans frames, such as the start or a repeat, is done by routines, which check again after a
 * wait what may have changed during it.
 */
#include "instruments/songs/MidiSeqKaraokeScript.h"

#include "engine/midi/Midi.h"
#include "engine/scene/Template.h"

using namespace engine;

namespace Kelvaro {

REGISTER(MidiSeqKaraokeScript);

namespace {

// The cast is dynamic, so `T` may also be an interface that a component has beside its `Component`
// base. The order of the components is kept, which decides the first and second source and the
// last add-on. The pointers own nothing.
template <class T>
std::vector<T*> allOn(const SceneObject& object) {
    std::vector<T*> found;
    for (const auto& component : object.components())
        if (auto* match = dynamic_cast<T*>(component.get())) found.push_back(match);
    return found;
}

SceneObject& makeAddons(const std::string& name, SceneObject& parent) {
    const auto addons = Template::load("templates/songs/" + name + ".json");
    if (!addons) throw std::runtime_error("there is no template " + name);
    return addons->make(&parent);
}

}  // namespace

// Creation

void MidiSeqKaraokeScript::onCreate() {
    singleton = this;
    findAudioSources();
    applySettings();
    createAddons();
}

void MidiSeqKaraokeScript::findAudioSources() {
    const auto sources = allOn<AudioSource>(object());
    if (!musicInterface && !sources.empty()) musicInterface = sources[0];
    if (!vocalsInterface && sources.size() > 1) vocalsInterface = sources[1];
    musicSlot_.source = musicInterface;
    vocalsSlot_.source = vocalsInterface;
}

void MidiSeqKaraokeScript::createAddons() {
    if (kelvaro) takeAddonsOf(makeAddons("MidiAddonKelvaro", object()));
    if (addonsFromObject) takeAddonsOf(*addonObject);
    // Comes last, so that `midiAddon`, on which `startUp` calls `AddonStart` in this case, is one
    // of these if the template holds any.
    if (kelvaroPlanets) takeAddonsOf(makeAddons("MidiAddonKelvaroPlanets", object()));
}

void MidiSeqKaraokeScript::takeAddonsOf(const SceneObject& holder) {
    const auto addons = allOn<IMidiSeqKaraokeScriptAddon>(holder);
    // All get their owner before the first is woken: `AddonAwake` may use it at once, as
    // `PlainMidiAddon` does, and may meet its siblings there.
    for (IMidiSeqKaraokeScriptAddon* addon : addons) {
        midiAddon = addon;
        addon->owner = this;
    }
    for (IMidiSeqKaraokeScriptAddon* addon : addons) addon->AddonAwake();
}

// Loading and starting

void MidiSeqKaraokeScript::Initialize(Asset song) {
    midiFileTextAsset = song;
    // A null asset is passed on as no bytes, for which `readSong` gives an empty song.
    Initialize(song ? song->bytes() : "");
}

void MidiSeqKaraokeScript::Initialize(Asset song, Clip vocalsRecording, Clip musicRecording) {
    midiFileTextAsset = song;
    Initialize(song ? song->bytes() : "", std::move(vocalsRecording), std::move(musicRecording));
}

void MidiSeqKaraokeScript::onStart() {
    // A song that someone has already started by now is left alone.
    if (state() == MidiSeqStates::None || state() == MidiSeqStates::Pausing) run(startUp());
}

Routine MidiSeqKaraokeScript::startUp() {
    // A song loaded between creation and start is kept; the one set in the scene is only for a
    // player that has none.
    if (midiFileTextAsset && !IsInitialized()) Initialize(midiFileTextAsset, vocalsClip, musicClip);
    midi().out.open();
    while (!midi().out.isInitialized() || midi().out.isLoading()) co_await nextFrame();
    if (kelvaroPlanets && midiAddon) midiAddon->AddonStart();
    if (!IsInitialized()) co_return;

    co_await seconds(0.1);
    // Asked again, since during the wait another load may have failed and left an empty song.
    if (IsInitialized()) OnMidiLoaded.tellLatecomers();
    if (!playOnStart) co_return;
    co_await seconds(delay);
    Play(pickUpBar);
}

// Each frame

void MidiSeqKaraokeScript::onFixedStep() {
    if (update == UpdateEnum::PhysicsStep) Update();
}

// Settings, count-in and `heardCalls_` go on in every frame whatever `update` says; only `Update`
// itself moves to another step.
void MidiSeqKaraokeScript::onFrame() {
    applySettings();
    countIn();
    if (update == UpdateEnum::EveryFrame) Update();
    heardCalls_.callWhatIsHeard();
}

void MidiSeqKaraokeScript::onLateFrame() {
    if (update == UpdateEnum::AfterFrame) Update();
}

// After the end

void MidiSeqKaraokeScript::finished() {
    if (!repeatTrackOnFinish || repeatBarSelection) return;
    // A listener of `Stop` may load another song. The pointer is kept just to notice that, and
    // then no repeat is begun.
    const Song* played = song_.get();
    Stop();
    if (song_.get() == played) repeat_ = run(playAgain());
}

Routine MidiSeqKaraokeScript::playAgain() {
    co_await seconds(2);
    // Two seconds leave time to play something else or to turn on the repeat of bars, and either
    // one cancels this.
    if (!repeatBarSelection && state() == MidiSeqStates::None) Play();
}

// The output

void MidiSeqKaraokeScript::freeChannels() { midi().router.freeAllTracks(*this); }

void MidiSeqKaraokeScript::cleanUpMidi() {
    constexpr int noteCount = 128;
    MidiOut& out = midi().out;
    // `onDestroy` comes here too, perhaps before the output was ever ready.
    if (!out.isInitialized()) return logInfo("Synth is not initialized");
    for (int channel = 0; channel < midiChannelCount; ++channel)
        for (int note = 0; note < noteCount; ++note) out.noteOff(note, channel);
}

void MidiSeqKaraokeScript::onAppFocus(bool hasFocus) {
    if (hasFocus && useMidiRouter && isActiveAndEnabled()) run(refreshRoutes());
}

/// Another app may have had the instruments meanwhile.
Routine MidiSeqKaraokeScript::refreshRoutes() {
    midi().router.refreshAll();
    co_await endOfFrame();
    // The router may have been switched off while this waited for the end of the frame.
    if (useMidiRouter) midi().router.refreshAll();
}

}  // namespace Kelvaro
