#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/graphics/Texture.h"
#include "engine/tasks/Task.h"

namespace engine {

/// The pictures of a video file or stream, from the first to the last. FFmpeg's libraries are loaded when
/// the first film is opened. Everything here may wait, so it belongs on a worker, and on one at a time.
class Film {
public:
    /// A file, or a web address. Throws where it can't be played; `token` ends any waiting, later too.
    Film(const std::string& address, CancelToken token);
    ~Film();

    Vec2 size() const;
    /// The picture that is due after so many seconds; none where that is the one given last.
    std::optional<Bitmap> pictureAt(double seconds);
    /// Also where the rest is damaged, or doesn't arrive.
    bool hasEnded() const { return hasEnded_; }

private:
    struct Decoder;

    std::unique_ptr<Decoder> decoder_;
    bool hasEnded_ = false;
};

}  // namespace engine
