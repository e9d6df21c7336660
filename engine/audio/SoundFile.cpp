/*
 * Reads sound files through libsndfile, from disk or from bytes in memory, and makes wav bytes
 * from float samples. Both ways of opening end in the private constructor, which takes over the
 * handle and refuses a sound without frames. For bytes in memory, libsndfile calls the functions
 * of `Memory`, where reading, writing and seeking share one place. A failure to open is thrown,
 * while a later read that fails counts as no frames.
 */
#include "engine/audio/SoundFile.h"

#include <sndfile.h>

#include <algorithm>
#include <limits>
#include <stdexcept>

namespace engine {

namespace {

/// A file that libsndfile reads and writes in memory.
struct Memory {
    std::string bytes;
    sf_count_t place = 0;

    static Memory& of(void* self) { return *static_cast<Memory*>(self); }
    static sf_count_t length(void* self) { return sf_count_t(of(self).bytes.size()); }
    static sf_count_t tell(void* self) { return of(self).place; }
    static sf_count_t seek(sf_count_t offset, int from, void* self) {
        const sf_count_t start = from == SEEK_SET ? 0 : from == SEEK_CUR ? tell(self) : length(self);
        // A place outside the bytes is pulled back to the nearest end, so `read` never starts past
        // them, where `copy` would throw.
        return of(self).place = std::clamp<sf_count_t>(start + offset, 0, length(self));
    }
    static sf_count_t read(void* to, sf_count_t count, void* self) {
        const auto taken = sf_count_t(of(self).bytes.copy(static_cast<char*>(to), count, tell(self)));
        of(self).place += taken;
        return taken;
    }
    static sf_count_t write(const void* from, sf_count_t count, void* self) {
        // Overwrites what is there and lengthens the string where needed: 4 bytes at place 8 of 10
        // replace the last 2 and leave 12.
        of(self).bytes.replace(tell(self), count, static_cast<const char*>(from), count);
        of(self).place += count;
        return count;
    }
};

std::shared_ptr<SNDFILE> checked(SNDFILE* file, std::shared_ptr<Memory> memory = nullptr) {
    if (!file) throw std::runtime_error(sf_strerror(nullptr));
    // The deleter holds the memory too, since libsndfile has only a bare pointer to it and still
    // uses it in `sf_close`.
    return {file, [memory = std::move(memory)](SNDFILE* old) { sf_close(old); }};
}

std::shared_ptr<SNDFILE> open(const std::shared_ptr<Memory>& memory, int mode, SF_INFO& info) {
    static SF_VIRTUAL_IO calls{Memory::length, Memory::seek, Memory::read, Memory::write, Memory::tell};
    return checked(sf_open_virtual(&calls, mode, &info, memory.get()), memory);
}

}  // namespace

SoundFile::SoundFile(std::shared_ptr<SNDFILE> file, const SF_INFO& info)
    : channels(info.channels), rate(info.samplerate), frames(info.frames), file_(std::move(file)) {
    if (frames <= 0) throw std::runtime_error("it has no samples");
}

SoundFile::SoundFile(const std::filesystem::path& path)
    : SoundFile([&] {
          SF_INFO info{};
          auto file = checked(sf_open(path.c_str(), SFM_READ, &info));
          return SoundFile(std::move(file), info);
      }()) {}

SoundFile SoundFile::inMemory(std::string bytes) {
    SF_INFO info{};
    auto file = open(std::make_shared<Memory>(std::move(bytes)), SFM_READ, info);
    return {std::move(file), info};
}

std::string SoundFile::title() const {
    const char* const title = sf_get_string(file_.get(), SF_STR_TITLE);
    return title ? title : "";
}

std::string SoundFile::wav(int channels, int rate, const std::vector<float>& samples) {
    std::vector<std::int16_t> whole(samples.size());
    std::ranges::transform(samples, whole.begin(), [](float sample) {
        // The fraction is dropped: 0.5 gives 16383.5 and so 16383. Without the clamp, a sample
        // above 1 wouldn't fit in 16 bits.
        return std::int16_t(std::clamp(sample, -1.f, 1.f) * std::numeric_limits<std::int16_t>::max());
    });
    SF_INFO info{.samplerate = rate, .channels = channels, .format = SF_FORMAT_WAV | SF_FORMAT_PCM_16};
    const auto memory = std::make_shared<Memory>();
    // The handle is a temporary that closes at the end of this condition, so the wav header is
    // finished before the bytes are returned.
    if (sf_write_short(open(memory, SFM_WRITE, info).get(), whole.data(), sf_count_t(whole.size())) !=
        sf_count_t(whole.size()))
        throw std::runtime_error("the sound can't be written");
    return memory->bytes;
}

std::int64_t SoundFile::read(float* samples, std::int64_t count) {
    return std::max<std::int64_t>(0, sf_readf_float(file_.get(), samples, count));
}

std::vector<float> SoundFile::readAll() {
    std::vector<float> samples(std::size_t(frames * channels));
    read(samples.data(), frames);
    return samples;
}

void SoundFile::seek(std::int64_t frame) { sf_seek(file_.get(), frame, SEEK_SET); }

}  // namespace engine
