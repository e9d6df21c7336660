/*
 * Fills a ring of stereo frames from a sound file on the main thread while the sound thread
 * empties it. `written_` and `read_` only grow: their difference is what is ready to be heard, and
 * the remainder by the ring's capacity is the place in it.
 */
#include "engine/audio/ClipStream.h"

#include <algorithm>

namespace engine {

namespace {
constexpr int secondsAhead = 4;
constexpr int portionsASecond = 8;
}  // namespace

ClipStream::ClipStream(const std::filesystem::path& path, std::int64_t from)
    : file_(path),
      position_(from),
      decoded_(std::size_t(file_.rate / portionsASecond * file_.channels)),
      ring_(std::size_t(2 * secondsAhead * file_.rate)) {
    file_.seek(from);
    feed();
}

void ClipStream::feed() {
    const auto capacity = std::int64_t(ring_.size() / 2);
    const std::int64_t room = capacity - (written_ - read_);
    // One call decodes at most an eighth of a second, 5512 frames at a rate of 44100, so the four
    // seconds fill up over many calls.
    for (std::int64_t left = std::min<std::int64_t>(room, file_.rate / portionsASecond); left > 0;) {
        const std::int64_t at = written_ % capacity;
        const std::int64_t count = decode(&ring_[std::size_t(2 * at)], std::min(left, capacity - at));
        // Raised only once the samples are in place, as the reader takes whatever this count
        // covers.
        written_ += count;
        left -= count;
    }
}

std::int64_t ClipStream::decode(float* stereo, std::int64_t frames) {
    // A portion that crosses the end of the file comes in two pieces, the second from its first
    // frame.
    if (position_ >= file_.frames) file_.seek(position_ = 0);
    frames = std::min(frames, file_.frames - position_);
    const std::int64_t found = file_.read(decoded_.data(), frames);
    toStereo(decoded_.data(), file_.channels, found, stereo);
    // A damaged file keeps its length.
    std::fill_n(stereo + 2 * found, 2 * (frames - found), 0.f);
    position_ += frames;
    return frames;
}

std::int64_t ClipStream::available() const { return written_ - read_; }

void ClipStream::read(float* stereo, std::int64_t frames) {
    const auto capacity = std::int64_t(ring_.size() / 2);
    while (frames > 0) {
        const std::int64_t at = read_ % capacity;
        const std::int64_t count = std::min(frames, capacity - at);
        std::copy_n(&ring_[std::size_t(2 * at)], 2 * count, stereo);
        read_ += count;
        stereo += 2 * count;
        frames -= count;
    }
}

}  // namespace engine
