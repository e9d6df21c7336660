#pragma once

#include <memory>
#include <span>
#include <vector>

struct _SDL_AudioStream;

namespace engine {

class AudioClip;

/// A recording in a device's place: it gives the clip once, then silence, as fast as it is asked to.
class StandInMicrophone {
public:
    /// Throws when the clip can't be brought into that form.
    StandInMicrophone(const AudioClip& clip, int rate, int channels);

    /// What is heard in that time; good until the next call.
    std::span<float> next(double seconds);

private:
    const int rate_, channels_;
    std::shared_ptr<_SDL_AudioStream> converted_;
    double owed_ = 0;  // frames, less than one
    std::vector<float> buffer_;
};

}  // namespace engine
