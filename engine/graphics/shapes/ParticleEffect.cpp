/*
 * Makes, moves and draws small short-lived pictures. play() starts the clock, and onFrame() moves
 * the particles, drops those that are too old and then lets makeNew() add what bursts and rate
 * call for. All chance comes from one seeded generator through pick(), so the order of the calls
 * to it is part of the result. Particles are kept in the object's space or in the world's, as
 * `staysInWorld` says, and both draw() and localBounds() read them that way.
 */
#include "engine/graphics/shapes/ParticleEffect.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Time.h"
#include "engine/graphics/Painter.h"
#include "engine/scene/Transform.h"

namespace engine {

REGISTER(ParticleEffect);

void ParticleEffect::onStart() {
    if (playsAtStart && !isPlaying_) play();
}

void ParticleEffect::play() {
    // Played again while it still makes particles, it starts its time over but goes on in the row
    // of random numbers.
    if (!isPlaying_) chance_.seed(unsigned(seed));
    // A negative `most` would turn into a huge size.
    particles_.reserve(std::size_t(std::max(most, 0)));
    isPlaying_ = true;
    time_ = due_ = 0;
    makeNew(0);
}

void ParticleEffect::burst(int count) {
    for (int i = 0; i < count; ++i) add();
}

float ParticleEffect::pick(const Span& span) {
    // Not by a distribution of the standard library: those differ from one to the next.
    const float share = float(chance_() - chance_.min()) / float(chance_.max() - chance_.min());
    return glm::mix(span.low, span.high, share);
}

void ParticleEffect::add() {
    // Returns before any pick(), so a particle that finds no room uses up no random numbers.
    if (int(particles_.size()) >= most) return;
    Particle particle{};
    const Vec2 half = area * 0.5f;
    particle.position = {pick({-half.x, half.x}), pick({-half.y, half.y}), 0};
    const float way = glm::radians(direction + pick({-spread / 2, spread / 2}));
    particle.velocity = Vec2(std::cos(way), std::sin(way)) * pick(speed);
    particle.angle = pick(startAngle);
    particle.turning = pick(turning);
    particle.size = pick(size);
    particle.lifetime = std::max(pick(lifetime), 0.001f);
    particle.tumble = pick({0, 1});
    // pick() can return its upper end, which would be one past the last index. With nothing to
    // choose from, the result is min(0, -1) = -1, the plain square.
    auto choose = [&](std::size_t count) { return std::min(int(pick({0, float(count)})), int(count) - 1); };
    particle.picture = choose(pictures.size());
    if (!startColors.empty()) particle.color = startColors[std::size_t(choose(startColors.size()))];
    // Turned into world space once, at birth; from then on the object's movement no longer
    // matters, and velocity and size are in world units.
    if (staysInWorld) {
        particle.position = transform().toWorld(particle.position);
        particle.velocity = Vec2(transform().vectorToWorld(Vec3(particle.velocity, 0)));
        particle.size *= glm::length(transform().vectorToWorld({0, 1, 0}));
    }
    particles_.push_back(particle);
}

/// Those of the last `seconds`; at the start those that are due at once.
void ParticleEffect::makeNew(float seconds) {
    // Bursts count when they lie after `before` and up to `time_`. With -1 a burst at 0 is
    // included at the start, and the next frame, which begins after 0, doesn't repeat it.
    const float before = seconds > 0 ? time_ : -1;
    time_ += seconds;
    for (const Burst& one : bursts)
        if (one.time > before && one.time <= time_ && one.time <= duration) burst(one.count);
    // The fraction is kept for later frames: at a rate of 30, a frame of 0.05 seconds makes 1.5
    // due, so one is added and 0.5 stays.
    for (due_ += rate * seconds; due_ >= 1; --due_) add();
    if (time_ < duration) return;
    if (loops) {
        time_ = 0;
        makeNew(0);
    } else {
        isPlaying_ = false;
    }
}

void ParticleEffect::onFrame() {
    const float seconds = Time::delta;
    for (Particle& particle : particles_) {
        particle.age += seconds;
        particle.velocity += gravity * seconds;
        // Held at 0, since strong drag in a long frame would otherwise turn the particle round: 1
        // - 20 * 0.1 is -1.
        particle.velocity *= std::max(0.f, 1 - drag * seconds);
        particle.position += Vec3(particle.velocity * seconds, 0);
        particle.angle += particle.turning * seconds;
        particle.tumble += tumbling * seconds;
    }
    std::erase_if(particles_, [](const Particle& particle) { return particle.age >= particle.lifetime; });
    // makeNew(0) means the start, so a frame in which no time passes must not get there, or bursts
    // at 0 would come again.
    if (isPlaying_ && seconds > 0) makeNew(seconds);
}

void ParticleEffect::draw(Painter& painter) {
    for (const Particle& particle : particles_) {
        const float share = particle.age / particle.lifetime;
        Color shade = particle.color * color;
        // With `fadeOut` 0.25 it is opaque up to three quarters of its life; at 0.9 the factor is
        // 0.1 / 0.25 = 0.4.
        if (fadeOut > 0) shade.a *= std::min(1.f, (1 - share) / fadeOut);
        const float angle = glm::radians(particle.angle),
                    extent = particle.size * glm::mix(1.f, endSize, share);
        // Narrowing the picture makes it seem to turn: a quarter turn leaves no width, half a turn
        // mirrors it.
        const float width = tumbling != 0 ? std::cos(particle.tumble * glm::two_pi<float>()) : 1;
        Mat4 place(1);
        place[0] = glm::vec4(std::cos(angle), std::sin(angle), 0, 0) * width;
        place[1] = {-std::sin(angle), std::cos(angle), 0, 0};
        place[3] = glm::vec4(particle.position, 1);
        if (!staysInWorld) place = transform().matrix() * place;
        const auto& picture = particle.picture < 0 ? nullptr : pictures[std::size_t(particle.picture)];
        // The longer side becomes 1, so 200 by 100 gives (1, 0.5).
        const Vec2 shape =
            picture ? picture->size() / std::max(picture->size().x, picture->size().y) : Vec2(1);
        painter.picture(picture, place, {shape * -0.5f * extent, shape * extent}, {.color = shade});
    }
}

void ParticleEffect::rehearse(Painter& painter) {
    for (const auto& picture : pictures) {
        if (!picture) continue;
        const Vec2 shape = picture->size() / std::max(picture->size().x, picture->size().y) * size.high;
        painter.picture(picture, transform().matrix(), {shape * -0.5f, shape});
    }
}

Bounds ParticleEffect::localBounds() const {
    // The rectangle where particles begin counts even while there are none.
    Bounds bounds{Vec3(0), Vec3(area * 0.5f, 0)};
    for (const Particle& particle : particles_) {
        const Vec3 center = staysInWorld ? transform().toLocal(particle.position) : particle.position;
        bounds.enclose({center, Vec3(particle.size / 2, particle.size / 2, 0)});
    }
    return bounds;
}

}  // namespace engine
