#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <vector>

struct SF_INFO;
struct sf_private_tag;

namespace engine {

/// A sound file that is open for reading. Throws when it can't be read.
class SoundFile {
public:
    explicit SoundFile(const std::filesystem::path& path);
    /// One whose bytes are given.
    static SoundFile inMemory(std::string bytes);
    /// Such bytes: a wav file, in 16 bits, as everything plays it.
    static std::string wav(int channels, int rate, const std::vector<float>& samples);

    int channels = 0;
    int rate = 0;             // samples a second
    std::int64_t frames = 0;  // samples of one channel

    /// As the file itself names what is heard.
    std::string title() const;
    /// The channels of one moment side by side. Says how many frames there were.
    std::int64_t read(float* samples, std::int64_t count);
    std::vector<float> readAll();
    void seek(std::int64_t frame);

private:
    SoundFile(std::shared_ptr<sf_private_tag> file, const SF_INFO& info);

    std::shared_ptr<sf_private_tag> file_;
};

/// One channel goes to both sides; of many, the first two are heard.
inline void toStereo(const float* samples, int channels, std::int64_t frames, float* stereo) {
    const int right = channels > 1 ? 1 : 0;
    for (std::int64_t i = 0; i < frames; ++i, samples += channels) {
        *stereo++ = samples[0];
        *stereo++ = samples[right];
    }
}

}  // namespace engine
