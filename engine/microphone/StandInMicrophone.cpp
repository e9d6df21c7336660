/*
 * Converts a whole clip to the wanted rate and channels when it is made, then hands it out in
 * pieces as long as the time asked for.
 */
#include "engine/microphone/StandInMicrophone.h"

#include <SDL2/SDL.h>

#include <cmath>
#include <stdexcept>

#include "engine/audio/AudioClip.h"

namespace engine {

namespace {
int bytesOf(const std::vector<float>& samples) { return int(samples.size() * sizeof(float)); }
}  // namespace

StandInMicrophone::StandInMicrophone(const AudioClip& clip, int rate, int channels)
    : rate_(rate),
      channels_(channels),
      converted_(SDL_NewAudioStream(AUDIO_F32SYS, Uint8(clip.channels()), clip.rate(), AUDIO_F32SYS,
                                    Uint8(channels), rate),
                 SDL_FreeAudioStream) {
    if (!converted_) throw std::runtime_error(SDL_GetError());
    std::vector<float> samples = clip.samples();
    // SDL holds back the end, even when it is flushed; silence pushes it through.
    samples.resize(samples.size() + std::size_t(clip.rate() * clip.channels()));
    if (SDL_AudioStreamPut(converted_.get(), samples.data(), bytesOf(samples)) != 0)
        throw std::runtime_error(SDL_GetError());
}

std::span<float> StandInMicrophone::next(double seconds) {
    // Rounding errors carry over, so they never add up: at 44100, steps of 0.016 s are 705.6
    // frames each, which gives 706, then 705 with 0.2 still owed.
    owed_ += seconds * rate_;
    const long frames = std::lround(owed_);
    owed_ -= double(frames);
    // Zeros first: whatever the stream can't fill, as after the clip's end, stays silence.
    buffer_.assign(std::size_t(std::max(frames, 0L) * channels_), 0);
    if (!buffer_.empty()) SDL_AudioStreamGet(converted_.get(), buffer_.data(), bytesOf(buffer_));
    return buffer_;
}

}  // namespace engine
