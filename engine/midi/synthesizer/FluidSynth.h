#pragma once

#include <fluidsynth.h>

#include <initializer_list>
#include <memory>
#include <utility>

namespace engine {

/// One of the library's synthesizers, for one thread at a time: it has no lock.
class FluidSynth {
public:
    /// `numbers` are settings by the library's names.
    FluidSynth(int rate, std::initializer_list<std::pair<const char*, int>> numbers);

    operator fluid_synth_t*() const { return synth_.get(); }

    /// Leaves every channel without an instrument. Else each change to the list of soundfonts
    /// would choose the piano for them, and load it.
    void unsetPrograms();

private:
    std::unique_ptr<fluid_settings_t, decltype(&delete_fluid_settings)> settings_;
    std::unique_ptr<fluid_synth_t, decltype(&delete_fluid_synth)> synth_;
};

}  // namespace engine
