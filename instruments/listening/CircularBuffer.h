#pragma once

#include <algorithm>
#include <cstdint>
#include <span>
#include <vector>

namespace Kelvaro::Pitch {

/// The newest part of an endless row of samples, read by their positions in that row.
template <class T>
class CircularBuffer {
public:
    explicit CircularBuffer(std::size_t capacity = 1) : storage_(capacity) {}

    /// Holds nothing; the next sample gets this position, which isn't negative.
    void Reset(std::int64_t position = 0) { start_ = end_ = position; }

    std::int64_t StartPosition() const { return start_; }
    std::int64_t EndPosition() const { return end_; }
    std::int64_t Available() const { return end_ - start_; }

    /// Takes at most its capacity at once, and says how many that were. The oldest make room.
    std::size_t WriteBuffer(std::span<const T> samples) {
        samples = samples.first(std::min(samples.size(), storage_.size()));
        const auto untilWrap = roomAt(end_, samples.size());
        std::ranges::copy(samples.first(untilWrap.size()), untilWrap.begin());
        std::ranges::copy(samples.subspan(untilWrap.size()), storage_.begin());
        end_ += std::ssize(samples);
        start_ = std::max(start_, end_ - std::ssize(storage_));
        return samples.size();
    }

    /// Fills `samples` from that position on; false when some of them are gone or still to come.
    bool ReadBuffer(std::span<T> samples, std::int64_t position) {
        if (position < start_ || position + std::ssize(samples) > end_) return false;
        const auto untilWrap = roomAt(position, samples.size());
        const auto rest = std::ranges::copy(untilWrap, samples.begin()).out;
        std::copy_n(storage_.begin(), samples.size() - untilWrap.size(), rest);
        return true;
    }

private:
    std::span<T> roomAt(std::int64_t position, std::size_t wanted) {
        const std::size_t index = std::size_t(position) % storage_.size();
        return std::span(storage_).subspan(index, std::min(wanted, storage_.size() - index));
    }

    std::vector<T> storage_;
    std::int64_t start_ = 0, end_ = 0;
};

}  // namespace Kelvaro::Pitch
