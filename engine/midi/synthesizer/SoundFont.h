#pragma once

#include <atomic>
#include <bitset>
#include <deque>
#include <memory>
#include <mutex>
#include <optional>

#include "engine/midi/GeneralMidi.h"
#include "engine/midi/synthesizer/FluidSynth.h"

namespace engine {

/// The recorded instruments, and the library's synthesizer that plays them.
///
/// The library decodes an instrument in the call that chooses it, unless it is in use already. So
/// there are two synthesizers on one soundfont: a silent one, with which a worker loads instruments
/// and keeps them in use, and the sound thread's, which chooses only among those.
class SoundFont : public std::enable_shared_from_this<SoundFont> {
public:
    static constexpr int mostVoices = 96;

    explicit SoundFont(int rate) : rate_(rate) {}
    ~SoundFont();

    // On the main thread.

    void open() { startWorker(); }
    void prepare(int program);
    /// It is open, or can't be opened.
    bool wasTried() const { return wasTried_; }
    bool isLoading() const { return workers_ > 0; }

    // On the sound thread.

    /// None until it is open.
    fluid_synth_t* player() const { return playerOnceOpen_.load(std::memory_order_acquire); }
    /// Gives the player's channel this instrument, or says that it can't just now.
    bool choose(int channel, int program);

private:
    static constexpr int programCount = GeneralMidi::percussionKit + 1;

    void startWorker();
    void work();
    std::optional<int> nextWanted();
    void openFile();
    void load(int program);

    const int rate_;

    // The main thread's.
    std::bitset<programCount> wasAskedFor_;
    int workers_ = 0;  // whose end it hasn't heard of yet
    bool wasTried_ = false;

    // Between the main thread and the worker.
    std::mutex mutex_;
    std::deque<int> wanted_;
    bool hasWorker_ = false;

    // Between the worker and the sound thread.
    std::optional<FluidSynth> loader_, player_;
    int loadersId_ = FLUID_FAILED, playersId_ = FLUID_FAILED;
    std::atomic<fluid_synth_t*> playerOnceOpen_ = nullptr;
    /// Instruments share samples, whose users the library counts; whoever has set this may change
    /// those counts and `isLoaded_`. The worker waits for it, the sound thread comes back later.
    std::atomic_flag isCounting_;
    std::bitset<programCount> isLoaded_;
};

}  // namespace engine
