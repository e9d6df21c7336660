#include "engine/audio/AudioClip.h"

#include <sndfile.h>

#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/tasks/Tasks.h"

namespace engine {

namespace {

using SoundFile = std::unique_ptr<SNDFILE, int (*)(SNDFILE*)>;

SoundFile openSoundFile(const std::filesystem::path& file, int mode, SF_INFO& info) {
    SoundFile opened(sf_open(file.c_str(), mode, &info), sf_close);
    if (!opened) throw std::runtime_error(sf_strerror(nullptr));
    return opened;
}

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
        inBackground([file = *file] { return read(file); }).then([clip](const auto& reading) {
            clip->fill([&] { return std::move(reading.result()); });
        });
        return clip;
    });
}

AudioClip::AudioClip(std::string name, int channels, int rate, std::vector<float> samples)
    : name_(std::move(name)),
      content_{channels, rate, std::int64_t(samples.size()) / channels, std::move(samples)},
      isReady_(true) {}

AudioClip::Content AudioClip::read(const std::filesystem::path& file) {
    SF_INFO info{};
    const SoundFile opened = openSoundFile(file, SFM_READ, info);
    Content content{info.channels, info.samplerate, info.frames, {}};
    content.samples.resize(std::size_t(info.frames * info.channels));
    content.frames = sf_readf_float(opened.get(), content.samples.data(), info.frames);
    content.samples.resize(std::size_t(content.frames * info.channels));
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

void AudioClip::writeWav(const std::filesystem::path& file) const {
    SF_INFO info{.samplerate = rate(), .channels = channels(), .format = SF_FORMAT_WAV | SF_FORMAT_PCM_16};
    const SoundFile opened = openSoundFile(file, SFM_WRITE, info);
    sf_command(opened.get(), SFC_SET_CLIPPING, nullptr, SF_TRUE);
    sf_writef_float(opened.get(), samples().data(), sampleCount());
}

}  // namespace engine
