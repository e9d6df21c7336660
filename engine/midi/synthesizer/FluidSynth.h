#pragma once

#include <fluidsynth.h>

#include <array>
#include <initializer_list>
#include <memory>
#include <utility>

#include "engine/midi/ShortMessage.h"

namespace engine {

/// One of the library's synthesizers, for one thread at a time: it has no lock.
class FluidSynth {
public:
    static constexpr int mostVoices = 64;
    static constexpr int blockFrames = 64;  // it begins notes only between blocks

    /// `numbers` are settings by the library's names.
    explicit FluidSynth(std::initializer_list<std::pair<const char*, int>> numbers);

    operator fluid_synth_t*() const { return synth_.get(); }

    /// Leaves every channel without an instrument. Else each change to the list of soundfonts
    /// would choose the piano for them, and load it.
    void unsetPrograms();

    /// Anything but a program change.
    void take(const ShortMessage& message);
    /// Ends here what a note ends that `other` has just begun: the same key, or the open hi-hat.
    void giveWay(const ShortMessage& noteOn, const FluidSynth& other);
    /// Writes a block of stereo samples. False where it is silent.
    bool render(float* stereo);

private:
    /// Those that sound, and none after them.
    std::array<fluid_voice_t*, mostVoices + 1> voices() const;
    void fadeOut(int channel);

    std::unique_ptr<fluid_settings_t, decltype(&delete_fluid_settings)> settings_;
    std::unique_ptr<fluid_synth_t, decltype(&delete_fluid_synth)> synth_;
};

}  // namespace engine
