/*
 * Passes settings and playback commands on to an audio source. Setters write to waiting_ and call
 * handOver(), which applies all that has gathered once isValid() holds; playback calls made before
 * that are dropped, not saved.
 */
#include "instruments/songs/AudioSourceWrapper.h"

namespace Kelvaro {

void AudioSourceWrapper::setEnabled(bool isEnabled) {
    // Pausing has to come first, as pause() does nothing once Enabled is false.
    if (!isEnabled) pause();
    Enabled = isEnabled;
    handOver();
}

void AudioSourceWrapper::setClip(std::shared_ptr<engine::AudioClip> clip) {
    waiting_.clip = std::move(clip);
    handOver();
}

void AudioSourceWrapper::setSpeed(float speed) {
    waiting_.speed = speed;
    handOver();
}

void AudioSourceWrapper::setSemitone(int semitone) {
    waiting_.semitone = semitone;
    handOver();
}

void AudioSourceWrapper::setVolume(float volume) {
    waiting_.volume = volume;
    handOver();
}

void AudioSourceWrapper::handOver() {
    if (!isValid()) return;
    // A null clip that was set still counts as set and replaces the source's clip; only an unset
    // one leaves it.
    source->clip = waiting_.clip.value_or(source->clip);
    source->pitch = waiting_.speed.value_or(source->pitch);
    source->keepsPitch = true;
    source->semitone = waiting_.semitone.value_or(source->semitone);
    source->volume = waiting_.volume.value_or(source->volume);
    // Emptied so that the next call doesn't write old values over the source's own.
    waiting_ = {};
}

void AudioSourceWrapper::setTime(double seconds) {
    if (isValid()) source->setTime(seconds);
}

void AudioSourceWrapper::playFrom(double seconds, double delay) {
    if (!isValid()) return;
    source->stop();
    source->setTime(seconds);
    source->playDelayed(delay);
}

void AudioSourceWrapper::pause() {
    if (isValid()) source->pause();
}

void AudioSourceWrapper::stop() {
    if (isValid()) source->stop();
}

}  // namespace Kelvaro
