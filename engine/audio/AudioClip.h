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
/// first played; what asks for its length or samples before that waits for them. What nobody has
/// played for a while is decoded anew. A long one stays in its file and is decoded while it plays.
class AudioClip : public std::enable_shared_from_this<AudioClip> {
public:
    /// None, and a line in the log, where there is no such file.
    static std::shared_ptr<AudioClip> load(const std::string& path);
    /// What `make` gives, which takes its time: it is called as a file is decoded, from any thread.
    static std::shared_ptr<AudioClip> madeWhenPlayed(std::string name,
                                                     std::function<std::shared_ptr<AudioClip>()> make);
    /// From samples between -1 and 1, the channels of one moment side by side.
    AudioClip(std::string name, int channels, int rate, std::vector<float> samples);

    /// Empty for a clip that was made from samples.
    const std::string& path() const { return path_; }
    /// The file's name without folder and ending.
    const std::string& name() const { return name_; }
    /// In seconds.
    double length() const { return double(sampleCount()) / rate(); }
    /// Of one channel.
    std::int64_t sampleCount() const { return measures().frames; }
    int channels() const { return measures().channels; }
    /// Samples a second.
    int rate() const { return measures().rate; }
    /// All of them, the channels of one moment side by side.
    std::vector<float> samples() const;

    /// Has it decoded, unless it is already.
    void prepare() const;
    /// Its sound can be heard at once. From any thread.
    bool isReady() const { return isReady_.load(std::memory_order_acquire); }
    /// Lets go of the samples, unless they have been asked for since this was called last.
    void rest() const;
    /// As a file with 16 bits a sample.
    std::string toWav() const;
    /// None for anything else.
    static std::shared_ptr<AudioClip> fromWav(std::string bytes);

private:
    friend class ClipVoice;

    struct Content {
        int channels = 1;
        int rate = 44100;
        std::int64_t frames = 0;
        std::vector<float> samples;  // none of a long clip

        bool isLong() const { return frames > std::int64_t(10) * rate; }
    };

    AudioClip() = default;
    static Content read(const std::filesystem::path& path);
    bool isLong() const { return !file_.empty() && content_.isLong(); }
    void fill(const std::function<Content()>& read) const;
    const Content& content() const;
    /// The same, perhaps without samples.
    const Content& measures() const { return content_.frames > 0 || isReady() ? content_ : content(); }

    std::string path_, name_;
    std::filesystem::path file_;
    std::function<Content()> read_;  // none where the samples were given
    mutable Content content_;        // set on the main thread, and not while it is being played
    mutable std::atomic<bool> isReady_ = false;
    mutable bool isAwaited_ = false, wasWanted_ = false;
    mutable int voices_ = 0;  // that play it
};

}  // namespace engine
