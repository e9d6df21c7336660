#pragma once

#include <atomic>
#include <bitset>
#include <deque>
#include <memory>
#include <mutex>
#include <optional>
#include <vector>

#include "engine/midi/GeneralMidi.h"
#include "engine/midi/synthesizer/FluidSynth.h"

namespace engine {

/// The recorded instruments, and the two of the library's synthesizers that play them.
///
/// The library decodes an instrument in the call that chooses it, unless it is in use already. So a
/// third, silent synthesizer shares the soundfont: with it a worker loads instruments and keeps them
/// in use, and the sound thread chooses only among those.
class SoundFont : public std::enable_shared_from_this<SoundFont> {
public:
    ~SoundFont();

    // On the main thread.

    void open() { startWorker(); }
    void prepare(int program);
    int instrumentCount() const { return int(wasAskedFor_.count()); }
    /// It is open, or can't be opened.
    bool wasTried() const { return wasTried_; }
    bool isLoading() const { return workers_ > 0; }

    // On the sound thread.

    bool isOpen() const { return isOpen_.load(std::memory_order_acquire); }
    /// 0 or 1, once it is open.
    FluidSynth& player(int number) { return players_[std::size_t(number)]; }
    /// Gives the players' channel this instrument, or says that it can't just now.
    bool choose(int channel, int program);

private:
    static constexpr int programCount = GeneralMidi::percussionKit + 1;

    void startWorker();
    void work();
    std::optional<int> nextWanted();
    void openFile();
    void load(int program);

    // The main thread's.
    std::bitset<programCount> wasAskedFor_;
    int workers_ = 0;  // whose end it hasn't heard of yet
    bool wasTried_ = false;

    // Between the main thread and the worker.
    std::mutex mutex_;
    std::deque<int> wanted_;
    bool hasWorker_ = false;

    // Between the worker and the sound thread.
    std::optional<FluidSynth> loader_;
    std::vector<FluidSynth> players_;
    std::atomic<bool> isOpen_ = false;
    /// Instruments share samples, whose users the library counts; whoever has set this may change
    /// those counts and `isLoaded_`. The worker waits for it, the sound thread comes back later.
    std::atomic_flag isCounting_;
    std::bitset<programCount> isLoaded_;
};

}  // namespace engine
