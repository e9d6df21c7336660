/*
 * Joins mixer, device and clock into the sound of a frame. beginFrame() sends off pending changes,
 * steps the device, mixes by itself where no device runs or is expected, and then moves the clock.
 * Volume holds report each change here, and their product goes to the mixer per group.
 */
#include "engine/audio/Audio.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Component.h"

namespace engine {

namespace {
// Thirty seconds in two channels, and an eighth more before the old part is cut away, so that the
// buffer isn't moved in every frame.
constexpr std::size_t samplesKept = 30 * 2 * Mixer::rate, mostSamples = samplesKept + samplesKept / 8;
}

// An unchanged share costs nothing. The destructor comes through here with 1, which takes the hold
// off the list before its memory goes.
void VolumeHold::set(float share) {
    if (share == std::exchange(share_, share)) return;
    if (Audio::exists()) audio().take(*this);
}

Audio::Audio(bool hasDevice) : hasDevice_(hasDevice) {
    if (!hasDevice) heard_.reserve(mostSamples + Mixer::rate);
}

void Audio::setVolume(float volume) {
    volume_ = volume;
    mixer.setVolume(volume);
}

float Audio::volume(AudioGroup group) const {
    float volume = 1;
    for (const VolumeHold* hold : holds_)
        if (hold->group() == group) volume *= hold->share();
    return volume;
}

// Removed before it is perhaps added again, so a hold is never listed twice. With holds of 0.5 and
// 0.4 a group has 0.2; when the first returns to 1, it has 0.4.
void Audio::take(const VolumeHold& hold) {
    std::erase(holds_, &hold);
    if (hold.share() != 1) holds_.push_back(&hold);
    mixer.setVolume(hold.group(), volume(hold.group()));
}

void Audio::setPaused(bool isPaused) {
    isPaused_ = isPaused;
    mixer.setPaused(isPaused);
    mixer.send();  // there may be no more frames until it goes on
}

void Audio::prepare(const SceneObject& tree) {
    using Clip = std::shared_ptr<AudioClip>;
    const auto prepare = [](const Clip& clip) {
        if (clip) clip->prepare();
    };
    tree.walk([&](SceneObject& object) {
        for (auto& component : object.components())
            for (const FieldInfo& field : component->classInfo().fields()) {
                const void* value = field.in(*component);
                // Types are compared exactly: a clip is found in a field of its own or in a
                // vector, not inside other structures.
                if (field.type->id == typeid(Clip)) prepare(*static_cast<const Clip*>(value));
                if (field.type->id == typeid(std::vector<Clip>))
                    for (const Clip& clip : *static_cast<const std::vector<Clip>*>(value)) prepare(clip);
            }
        return true;
    });
}

void Audio::beginFrame(double seconds) {
    mixer.send();  // what was asked for between two frames
    if (hasDevice_) device_.step(seconds);
    // The first sounds wait for the device, so that they are heard from their beginning.
    const bool isWaiting = hasDevice_ && device_.isExpected();
    // A device that is missing doesn't stop the sounds: they are mixed by the length of the frame
    // and run on unheard.
    if (!device_.isRunning() && !isWaiting) mix(seconds);
    const double heard = device_.isRunning() ? device_.heard() : double(mixer.now()) / Mixer::rate;
    clock_.advance(isPaused_ || isWaiting ? 0 : seconds, heard);
}

void Audio::mix(double seconds) {
    // The rounding error is carried over, so no samples are lost in the long run. If 800.6 are
    // owed, 801 are mixed and -0.4 stays for the next frame.
    unmixed_ += seconds * Mixer::rate;
    auto frames = std::lround(unmixed_);
    unmixed_ -= double(frames);
    // Long clips are fed in between, so that a long frame has all its sound.
    for (long count; frames > 0; frames -= count) {
        count = std::min<long>(frames, Mixer::rate / 20);
        // Without a device the pieces are appended as a record. With one they overwrite each
        // other, since nobody asks for them.
        const std::size_t start = hasDevice_ ? 0 : heard_.size();
        heard_.resize(start + std::size_t(2 * count));
        mixer.mix(heard_.data() + start, int(count));
        mixer.send();
    }
    if (heard_.size() > mostSamples) heard_.erase(heard_.begin(), heard_.end() - samplesKept);
}

AudioClip Audio::heard(double seconds) const {
    // Rounded in moments and then doubled, so that the cut never parts the two channels.
    const auto count = std::min(heard_.size(), 2 * std::size_t(std::lround(seconds * Mixer::rate)));
    return AudioClip("heard", 2, Mixer::rate,
                     std::vector<float>(heard_.end() - std::ptrdiff_t(count), heard_.end()));
}

}  // namespace engine
