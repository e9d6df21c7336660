#pragma once

#include <random>
#include <vector>

#include "engine/graphics/Drawable.h"
#include "engine/graphics/Picture.h"

namespace engine {

/// From the first to the second, both included.
struct Span {
    float low = 0, high = 0;
    FIELDS(low, high)
};

/// So many particles at once.
struct Burst {
    float time = 0;  // seconds after the start
    int count = 10;
    FIELDS(time, count)
};

/// Confetti, sparks, bubbles: many small pictures that fly and fade. Lengths are in the object's own
/// space, so it works in the world and on canvases. The same every time for the same `seed`.
class ParticleEffect : public Drawable {
public:
    /// One of them by chance for each particle.
    std::vector<std::shared_ptr<Picture>> pictures;
    std::vector<Color> startColors;  // empty: white

    bool playsAtStart = true;
    float duration = 1;  // seconds for which it makes particles
    bool loops = false;  // and then begins again
    float rate = 0;      // particles a second
    std::vector<Burst> bursts;

    Vec2 area{0};               // where they begin: a rectangle about the object
    float direction = 90;       // degrees against the clock, 0 to the right
    float spread = 360;         // degrees around that
    Span speed{2, 4};           // a second
    Vec2 gravity{0, -5};        // a second, each second
    float drag = 0;             // the share of its speed that it loses in a second
    Span lifetime{1, 2};        // seconds
    Span size{0.2f, 0.3f};      // the longer side of the picture
    Span startAngle{0, 360};    // degrees
    Span turning{-180, 180};    // degrees a second
    float tumbling = 0;         // turns a second about its own axis, as falling paper does
    float endSize = 1;          // share of the size that is left at the end
    float fadeOut = 0.25f;      // share of its life over which it fades away at the end
    bool staysInWorld = false;  // particles don't follow the object
    int most = 500;             // at a time
    int seed = 1;

    void play();
    /// No new ones; those in the air fly on.
    void stop() { isPlaying_ = false; }
    void clear() { particles_.clear(); }
    void burst(int count);
    /// Makes particles, or has some in the air.
    bool isPlaying() const { return isPlaying_ || !particles_.empty(); }
    int count() const { return int(particles_.size()); }

    void onStart() override;
    void onFrame() override;
    void draw(Painter& painter) override;
    void rehearse(Painter& painter) override;
    Bounds localBounds() const override;

    MORE_FIELDS(Drawable, pictures, startColors, playsAtStart, duration, loops, rate, bursts, area, direction,
                spread, speed, gravity, drag, lifetime, size, startAngle, turning, tumbling, endSize, fadeOut,
                staysInWorld, most, seed)
    OPERATIONS(play, stop, clear, burst)

private:
    struct Particle {
        Vec3 position;
        Vec2 velocity;
        float angle, turning;  // degrees, and a second
        float size;
        float age, lifetime;  // seconds
        float tumble;         // turns so far
        int picture;          // -1: a plain square
        Color color;
    };

    float pick(const Span& span);
    void add();
    void makeNew(float seconds);

    std::vector<Particle> particles_;
    std::minstd_rand chance_;
    bool isPlaying_ = false;
    float time_ = 0;  // since the start, or since it began again
    float due_ = 0;   // particles, of which only whole ones are made
};

}  // namespace engine
