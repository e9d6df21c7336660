#include "engine/midi/synthesizer/FluidSynth.h"

#include <algorithm>
#include <stdexcept>

#include "engine/audio/Mixer.h"

namespace engine {

namespace {

/// Once its key is let go, it is gone in 40 ms.
void shortenRelease(fluid_voice_t* voice) {
    constexpr float timeCents = -5600;
    fluid_voice_gen_set(voice, GEN_VOLENVRELEASE, timeCents);
    fluid_voice_update_param(voice, GEN_VOLENVRELEASE);
}

/// Drums of one group end each other; 0 is none.
int groupOf(fluid_voice_t* voice) { return int(fluid_voice_gen_get(voice, GEN_EXCLUSIVECLASS)); }

bool isOn(int channel, const fluid_voice_t* voice) {
    return voice && fluid_voice_get_channel(voice) == channel;
}

}  // namespace

FluidSynth::FluidSynth(std::initializer_list<std::pair<const char*, int>> numbers)
    : settings_(nullptr, delete_fluid_settings), synth_(nullptr, delete_fluid_synth) {
    // It would write to the terminal from the sound thread.
    for (int level : {FLUID_ERR, FLUID_WARN, FLUID_INFO, FLUID_DBG})
        fluid_set_log_function(level, nullptr, nullptr);
    // New settings would ask each sound system for its devices, and SDL is not to be asked from here.
    const char* noDrivers[]{nullptr};
    fluid_audio_driver_register(noDrivers);
    settings_.reset(new_fluid_settings());
    fluid_settings_setnum(settings_.get(), "synth.sample-rate", Mixer::rate);
    // Its reverb and chorus ask for memory with every block.
    for (const char* off :
         {"synth.threadsafe-api", "synth.lock-memory", "synth.reverb.active", "synth.chorus.active"})
        fluid_settings_setint(settings_.get(), off, 0);
    for (const auto& [name, value] : numbers) fluid_settings_setint(settings_.get(), name, value);
    synth_.reset(new_fluid_synth(settings_.get()));
    if (!synth_) throw std::runtime_error("it can't be set up");
}

void FluidSynth::unsetPrograms() {
    for (int channel = 0; channel < fluid_synth_count_midi_channels(*this); ++channel)
        fluid_synth_unset_program(*this, channel);
}

void FluidSynth::take(const ShortMessage& message) {
    const auto [command, channel, data1, data2] = message;
    if (message.isNoteOn()) {
        fluid_synth_noteon(*this, channel, data1, data2);
    } else if (message.isNoteOff()) {
        fluid_synth_noteoff(*this, channel, data1);
    } else if (command == MidiCommand::PitchBend) {
        fluid_synth_pitch_bend(*this, channel, data2 << 7 | data1);
    } else if (command == MidiCommand::ChannelPressure) {
        fluid_synth_channel_pressure(*this, channel, data1);
    } else if (command == MidiCommand::KeyPressure) {
        fluid_synth_key_pressure(*this, channel, data1, data2);
    } else if (data1 == MidiController::allSoundOff) {
        fadeOut(channel);
    } else if (data1 <= MidiController::allNotesOff) {  // those beyond would switch other channels off
        fluid_synth_cc(*this, channel, data1, data2);
    }
}

void FluidSynth::giveWay(const ShortMessage& noteOn, const FluidSynth& other) {
    const int channel = noteOn.channel;
    fluid_synth_noteoff(*this, channel, noteOn.data1);
    int group = 0;
    for (fluid_voice_t* voice : other.voices())
        if (isOn(channel, voice) && fluid_voice_get_key(voice) == noteOn.data1) group = groupOf(voice);
    if (group == 0) return;
    for (fluid_voice_t* voice : voices()) {
        if (!isOn(channel, voice) || groupOf(voice) != group) continue;
        shortenRelease(voice);
        fluid_synth_noteoff(*this, channel, fluid_voice_get_key(voice));
    }
}

bool FluidSynth::render(float* stereo) {
    const bool isSounding = fluid_synth_get_active_voice_count(*this) > 0;
    if (isSounding)
        fluid_synth_write_float(*this, blockFrames, stereo, 0, 2, stereo, 1, 2);
    else
        std::fill_n(stereo, 2 * blockFrames, 0.f);
    return isSounding;
}

std::array<fluid_voice_t*, FluidSynth::mostVoices + 1> FluidSynth::voices() const {
    std::array<fluid_voice_t*, mostVoices + 1> sounding{};
    fluid_synth_get_voicelist(*this, sounding.data(), int(sounding.size()), /*ID=*/-1);
    return sounding;
}

/// The library's own way to cut the sound is heard as a click.
void FluidSynth::fadeOut(int channel) {
    for (fluid_voice_t* voice : voices())
        if (isOn(channel, voice)) shortenRelease(voice);
    fluid_synth_all_notes_off(*this, channel);
    // What a pedal holds ends when that is lifted for a moment.
    for (int pedal : {MidiController::sostenutoPedal, MidiController::sustainPedal}) {
        int value = 0;
        fluid_synth_get_cc(*this, channel, pedal, &value);
        fluid_synth_cc(*this, channel, pedal, 0);
        fluid_synth_cc(*this, channel, pedal, value);
    }
}

}  // namespace engine
