#pragma once

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {

/// A recorded sound: a packaged file such as "sounds/pop.ogg" (ogg, wav, flac or mp3), or samples
/// made by the app. A file is decoded in the background when a scene with it opens, or when it is
/// first played; what asks for its length or samples before that waits for them. A long one stays
/// in its file and is decoded while it plays.
class AudioClip : public std::enable_shared_from_this<AudioClip> {
public:
    /// None, and a line in the log, where there is no such file.
    static std::shared_ptr<AudioClip> load(const std::string& path);
    /// From samples between -1 and 1, the channels of one moment side by side.
    AudioClip(std::string name, int channels, int rate, std::vector<float> samples);

    /// Empty for a clip that was made from samples.
    const std::string& path() const { return path_; }
    /// The file's name without folder and ending.
    const std::string& name() const { return name_; }
    /// In seconds.
    double length() const { return double(sampleCount()) / rate(); }
    /// Of one channel.
    std::int64_t sampleCount() const { return content().frames; }
    int channels() const { return content().channels; }
    /// Samples a second.
    int rate() const { return content().rate; }
    /// All of them, the channels of one moment side by side.
    std::vector<float> samples() const;

    /// Has it decoded, unless it is already.
    void prepare() const;
    /// Its sound can be heard at once. From any thread.
    bool isReady() const { return isReady_.load(std::memory_order_acquire); }
    void writeWav(const std::filesystem::path& path) const;

private:
    friend class ClipVoice;

    struct Content {
        int channels = 1;
        int rate = 44100;
        std::int64_t frames = 0;
        std::vector<float> samples;  // none of a long clip
    };

    AudioClip() = default;
    static Content read(const std::filesystem::path& path);
    bool isLong() const { return content().samples.empty() && content().frames > 0; }
    void fill(const std::function<Content()>& read) const;
    const Content& content() const;

    std::string path_, name_;
    std::filesystem::path file_;
    mutable Content content_;  // set once, on the main thread
    mutable std::atomic<bool> isReady_ = false;
    mutable bool isAwaited_ = false;
};

}  // namespace engine
