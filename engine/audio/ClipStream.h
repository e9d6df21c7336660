#pragma once

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <vector>

#include "engine/audio/SoundFile.h"

namespace engine {

/// Decodes a long clip a few seconds ahead of where it is heard, round and round.
class ClipStream {
public:
    ClipStream(const std::filesystem::path& path, std::int64_t from);

    /// Decodes some more, in a fraction of a millisecond once it is well ahead. On the main thread.
    void feed();

    // On the sound thread.

    std::int64_t available() const;
    /// No more than are available.
    void read(float* stereo, std::int64_t frames);

private:
    std::int64_t decode(float* stereo, std::int64_t frames);

    SoundFile file_;
    std::int64_t position_;                             // in the file
    std::vector<float> decoded_;                        // with all channels of the file
    std::vector<float> ring_;                           // stereo
    std::atomic<std::int64_t> written_ = 0, read_ = 0;  // since the start
};

}  // namespace engine
