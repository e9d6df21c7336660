#include "engine/audio/SoundFile.h"

#include <sndfile.h>

#include <algorithm>
#include <stdexcept>

namespace engine {

namespace {

std::shared_ptr<SNDFILE> open(const std::filesystem::path& path, int mode, SF_INFO& info) {
    SNDFILE* file = sf_open(path.c_str(), mode, &info);
    if (!file) throw std::runtime_error(sf_strerror(nullptr));
    return {file, sf_close};
}

}  // namespace

SoundFile::SoundFile(const std::filesystem::path& path) {
    SF_INFO info{};
    file_ = open(path, SFM_READ, info);
    if (info.frames <= 0) throw std::runtime_error("it has no samples");
    channels = info.channels;
    rate = info.samplerate;
    frames = info.frames;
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

void SoundFile::writeWav(const std::filesystem::path& path, int channels, int rate, const float* samples,
                         std::int64_t frames) {
    SF_INFO info{};
    info.samplerate = rate;
    info.channels = channels;
    info.format = SF_FORMAT_WAV | SF_FORMAT_PCM_16;
    const auto file = open(path, SFM_WRITE, info);
    sf_command(file.get(), SFC_SET_CLIPPING, nullptr, SF_TRUE);
    if (sf_writef_float(file.get(), samples, frames) != frames)
        throw std::runtime_error(path.string() + ": " + sf_strerror(file.get()));
}

}  // namespace engine
