/*
 * Makes clips whose samples come late and may go again. load() and madeWhenPlayed() only store in
 * read_ how to get the content; prepare() runs that in the background, and content() runs it at
 * once for a caller who can't wait. Both end in fill(), where the first to arrive wins. rest()
 * undoes it for clips that can be read again.
 */
#include "engine/audio/AudioClip.h"

#include "engine/assets/Assets.h"
#include "engine/audio/SoundFile.h"
#include "engine/core/Log.h"
#include "engine/tasks/Tasks.h"

namespace engine {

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
        // It holds a copy of the file's path and not the clip, which would otherwise keep itself
        // alive.
        clip->read_ = [file = *file] { return read(file); };
        return clip;
    });
}

std::shared_ptr<AudioClip> AudioClip::madeWhenPlayed(std::string name,
                                                     std::function<std::shared_ptr<AudioClip>()> make) {
    std::shared_ptr<AudioClip> clip(new AudioClip);
    clip->name_ = std::move(name);
    // The samples are moved out of the clip that `make` gives, so that must be a fresh one each
    // time. Its content is taken directly, without decoding, so it has to be made from samples.
    clip->read_ = [make = std::move(make)] { return std::move(make()->content_); };
    return clip;
}

// Braces are evaluated from left to right, so the size is read before the samples are moved away.
// `channels` must not be 0; 88200 samples in 2 channels are 44100 frames.
AudioClip::AudioClip(std::string name, int channels, int rate, std::vector<float> samples)
    : name_(std::move(name)),
      content_{channels, rate, std::int64_t(samples.size()) / channels, std::move(samples)},
      isReady_(true) {}

void AudioClip::prepare() const {
    wasWanted_ = true;
    if (isReady() || std::exchange(isAwaited_, true)) return;
    // The clip is held until the reading ends, so it must belong to a shared_ptr. The result is
    // taken inside fill(), which logs a failed reading and ignores one that comes too late.
    inBackground(read_).then([clip = shared_from_this()](const auto& reading) {
        clip->fill([&] { return std::move(reading.result()); });
    });
}

AudioClip::Content AudioClip::read(const std::filesystem::path& path) {
    SoundFile file(path);
    Content content{file.channels, file.rate, file.frames, {}};
    if (!content.isLong()) content.samples = file.readAll();
    return content;
}

void AudioClip::fill(const std::function<Content()>& read) const {
    if (isReady()) return;
    try {
        content_ = read();
    } catch (const std::exception& error) {
        logError("The sound {0} can't be read: {1}", path_, error.what());
    }
    // Also set after a failure, so that a bad file is logged once and not tried at every use. The
    // release makes content_ visible to a thread that sees the flag.
    isReady_.store(true, std::memory_order_release);
}

void AudioClip::rest() const {
    // The mark is cleared whatever else holds, so a clip that was wanted survives one call and may
    // rest at the next. Clips that are playing, or were given their samples, keep them.
    if (std::exchange(wasWanted_, false) || voices_ > 0 || !read_ || !isReady()) return;
    isReady_ = isAwaited_ = false;
    // Only the samples go. Frames, channels and rate stay, so the length is still known without
    // decoding.
    content_.samples = {};
}

const AudioClip::Content& AudioClip::content() const {
    wasWanted_ = true;
    fill(read_);
    return content_;
}

std::vector<float> AudioClip::samples() const {
    // Whether it is long is known only after content() has read its measures. A long clip is read
    // whole from its file, anew at each call.
    if (const Content& decoded = content(); !isLong()) return decoded.samples;
    SoundFile file(file_);
    return file.readAll();
}

std::string AudioClip::toWav() const { return SoundFile::wav(channels(), rate(), samples()); }

std::shared_ptr<AudioClip> AudioClip::fromWav(std::string bytes) {
    try {
        SoundFile file = SoundFile::inMemory(std::move(bytes));
        return std::make_shared<AudioClip>("recording", file.channels, file.rate, file.readAll());
    } catch (const std::exception&) {
        return nullptr;
    }
}

}  // namespace engine
