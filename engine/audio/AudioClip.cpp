#include "engine/audio/AudioClip.h"

#include "engine/assets/Assets.h"
#include "engine/audio/SoundFile.h"
#include "engine/core/Log.h"
#include "engine/tasks/Tasks.h"

namespace engine {

namespace {

constexpr int longSeconds = 10;

}  // namespace

std::shared_ptr<AudioClip> AudioClip::load(const std::string& path) {
    return assets().shared<AudioClip>(path, [&]() -> std::shared_ptr<AudioClip> {
        const auto file = assets().find(path);
        if (!file) {
            logError("There is no sound {0}", path);
            return nullptr;
        }
        std::shared_ptr<AudioClip> clip(new AudioClip);
        clip->path_ = path;
        clip->name_ = file->stem();
        clip->file_ = *file;
        return clip;
    });
}

AudioClip::AudioClip(std::string name, int channels, int rate, std::vector<float> samples)
    : name_(std::move(name)),
      content_{channels, rate, std::int64_t(samples.size()) / channels, std::move(samples)},
      isReady_(true) {}

void AudioClip::prepare() const {
    if (isReady() || std::exchange(isAwaited_, true)) return;
    inBackground([file = file_] {
        return read(file);
    }).then([clip = shared_from_this()](const auto& reading) {
        clip->fill([&] { return std::move(reading.result()); });
    });
}

AudioClip::Content AudioClip::read(const std::filesystem::path& path) {
    SoundFile file(path);
    Content content{file.channels, file.rate, file.frames, {}};
    if (file.frames <= longSeconds * file.rate) content.samples = file.readAll();
    return content;
}

void AudioClip::fill(const std::function<Content()>& read) const {
    if (isReady()) return;
    try {
        content_ = read();
    } catch (const std::exception& error) {
        logError("The sound {0} can't be read: {1}", path_, error.what());
    }
    isReady_.store(true, std::memory_order_release);
}

const AudioClip::Content& AudioClip::content() const {
    fill([this] { return read(file_); });
    return content_;
}

std::vector<float> AudioClip::samples() const {
    if (!isLong()) return content().samples;
    SoundFile file(file_);
    return file.readAll();
}

void AudioClip::writeWav(const std::filesystem::path& path) const {
    SoundFile::writeWav(path, channels(), rate(), samples().data(), sampleCount());
}

}  // namespace engine
