#include "engine/midi/synthesizer/FluidSynth.h"

#include <stdexcept>

#include "engine/midi/ShortMessage.h"

namespace engine {

FluidSynth::FluidSynth(int rate, std::initializer_list<std::pair<const char*, int>> numbers)
    : settings_(nullptr, delete_fluid_settings), synth_(nullptr, delete_fluid_synth) {
    // It would write to the terminal from the sound thread.
    for (int level : {FLUID_ERR, FLUID_WARN, FLUID_INFO, FLUID_DBG})
        fluid_set_log_function(level, nullptr, nullptr);
    settings_.reset(new_fluid_settings());
    fluid_settings_setnum(settings_.get(), "synth.sample-rate", rate);
    // Its reverb and chorus ask for memory with every block.
    for (const char* off :
         {"synth.threadsafe-api", "synth.lock-memory", "synth.reverb.active", "synth.chorus.active"})
        fluid_settings_setint(settings_.get(), off, 0);
    for (const auto& [name, value] : numbers) fluid_settings_setint(settings_.get(), name, value);
    synth_.reset(new_fluid_synth(settings_.get()));
    if (!synth_) throw std::runtime_error("it can't be set up");
}

void FluidSynth::unsetPrograms() {
    for (int channel = 0; channel < midiChannelCount; ++channel) fluid_synth_unset_program(*this, channel);
}

}  // namespace engine
