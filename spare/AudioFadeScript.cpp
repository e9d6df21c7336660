/*
 * Plays a sound over and over with a fade at either end. onStart trims the clip and starts the
 * first fade in; onFrame watches the time and starts the fade out near the end, and lowerVolume
 * calls FadeIn again when it is silent, which closes the circle. One routine at a time owns the
 * volume, and fadingOut keeps a second fade out from starting.
 */
#include "spare/AudioFadeScript.h"

#include <algorithm>

#include "engine/audio/AudioSource.h"
#include "engine/core/Time.h"

namespace Kelvaro {

using engine::AudioClip;
using engine::Time;

REGISTER(AudioFadeScript);

void AudioFadeScript::onStart() {
    source_ = get<engine::AudioSource>();
    if (!source_ || !source_->clip) return;
    source_->clip = trimSilence(source_->clip, 0.05f);
    source_->onEnd.connect(*this, [this] {
        if (!fadingOut) FadeOut(1);  // a long frame has skipped the end
    });
    FadeIn(0.5f);
}

void AudioFadeScript::onFrame() {
    if (!source_ || fadingOut || !source_->isPlaying()) return;
    // The fade out takes a second, so it starts a second before the end: after 9 of 10 seconds. A
    // clip of 0.6 seconds starts it after 0.3, so that its first half is still heard.
    const double length = source_->length(), lastPart = std::min(1., length / 2);
    if (source_->time() > length - lastPart) FadeOut(1);
}

void AudioFadeScript::FadeIn(float fadeTime) {
    // Two routines would otherwise pull the volume in different directions.
    stop(fade_);
    fadingOut = false;
    fade_ = run(raiseVolume(fadeTime));
}

void AudioFadeScript::FadeOut(float fadeTime) {
    stop(fade_);
    fadingOut = true;
    fade_ = run(lowerVolume(fadeTime));
}

engine::Routine AudioFadeScript::raiseVolume(float fadeTime) {
    source_->volume = 0;
    source_->play();
    while (source_->volume < 1) {
        co_await engine::nextFrame();
        // With a fadeTime of 0.5, a frame of 0.05 seconds adds 0.02.
        source_->volume = std::min(source_->volume + 0.2f * Time::delta / fadeTime, 1.f);
    }
}

engine::Routine AudioFadeScript::lowerVolume(float fadeTime) {
    const float from = source_->volume;
    while (source_->volume > 0) {
        co_await engine::nextFrame();
        // Scaled by the volume at the start, so that a fade from 0.4 takes as long as one from 1.
        source_->volume = std::max(source_->volume - from * Time::delta / fadeTime, 0.f);
    }
    // Has to come last, since FadeIn stops the routine held in fade_, which is this one.
    FadeIn(0.25f);
}

std::shared_ptr<AudioClip> AudioFadeScript::trimSilence(std::shared_ptr<AudioClip> clip, float threshold) {
    const std::vector<float> samples = clip->samples();
    const auto isLoud = [&](float sample) { return sample > threshold; };
    const auto start = std::find_if(samples.begin(), samples.end(), isLoud);
    // A clip with no sample above the threshold is returned whole, not cut to nothing.
    if (start == samples.end()) return clip;
    const auto end = std::find_if(samples.rbegin(), samples.rend(), isLoud).base() - 1;

    // Cut between moments, not between the channels of one.
    const auto channels = std::ptrdiff_t(clip->channels());
    // Rounds down to a whole moment: in stereo, a first loud sample at index 5 gives 4, so left
    // and right keep their places.
    const auto first = (start - samples.begin()) / channels * channels;
    const auto last =
        std::max((end - samples.begin() + channels - 1) / channels * channels, first + channels);
    return std::make_shared<AudioClip>(clip->name(), clip->channels(), clip->rate(),
                                       std::vector<float>(samples.begin() + first, samples.begin() + last));
}

}  // namespace Kelvaro
