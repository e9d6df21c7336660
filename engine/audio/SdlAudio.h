#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace engine {

/// An open loudspeaker or microphone, silent until it is started. Whatever the hardware's own form,
/// the samples are floats with just the rate and channels that were asked for.
///
/// These may be opened and closed on any thread, which SDL by itself doesn't allow.
class SdlAudio {
public:
    enum class Direction { Out, In };
    /// On the device's thread: samples to fill, or that have come in.
    using Callback = void (*)(void* owner, std::span<float> samples);

    struct Wanted {
        Direction direction;
        std::string name;  // empty: the one that the desktop prefers
        int rate, channels;
        int bufferFrames;
    };

    /// Throws, and says why, when it can't be had.
    SdlAudio(const Wanted& wanted, Callback callback, void* owner);
    /// The callback isn't called any more once this has returned. The device is closed behind the scenes:
    /// one that moves no data would hold up whoever waited for that.
    ~SdlAudio();
    SdlAudio(const SdlAudio&) = delete;

    /// Of those that are connected.
    static std::vector<std::string> names(Direction direction);
    /// The name of the one that the desktop prefers. Empty where that has no name, or there is none.
    static std::string preferred(Direction direction);
    /// False also where a sound server only takes the sound, since nothing is connected to it.
    static bool hasLoudspeaker();

    void start();
    /// The callback isn't called again before the next start.
    void pause();
    bool isUnplugged() const;

private:
    const Callback callback_;
    void* const owner_;
    std::uint32_t id_ = 0;
};

}  // namespace engine
