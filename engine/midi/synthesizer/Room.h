#pragma once

#include <array>
#include <vector>

namespace engine {

/// The short echo of a friendly room, without which recorded instruments sound dry and small.
class Room {
public:
    Room();

    /// Adds the echo to stereo samples.
    void apply(float* stereo, int frames);

private:
    /// Gives back what it was given that many samples before.
    class Delay {
    public:
        explicit Delay(int samples) : kept_(std::size_t(samples)) {}
        float oldest() const { return kept_[next_]; }
        void push(float sample) {
            kept_[next_] = sample;
            if (++next_ == kept_.size()) next_ = 0;
        }

    private:
        std::vector<float> kept_;
        std::size_t next_ = 0;
    };

    /// The way from one wall to the next.
    struct Path {
        explicit Path(int samples);
        Delay delay;
        float gain;
        float arrived = 0;
    };

    float scatter(float sample);

    std::array<Delay, 3> scatterers_;
    std::array<Path, 4> paths_;
};

}  // namespace engine
