/*
 * Runs on the main thread and steers voices that are mixed on the sound thread. Starting builds a
 * `ClipVoice` from the present settings and hands it to the mixer; pausing, stopping and later
 * changes then reach it as calls posted through `tell`. Once a frame `onFrame` drops voices that
 * have ended, and `onBeforeDraw` posts the settings if they differ from those last posted.
 * `isPaused_` is this side's own note of the pause, since the voice's flag belongs to the sound
 * thread.
 */
#include "engine/audio/AudioSource.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/Audio.h"
#include "engine/audio/ClipVoice.h"

namespace engine {

REGISTER(AudioSource);

namespace {

/// Calls an operation of the voice on the sound thread.
template <class Change>
void tell(const std::shared_ptr<ClipVoice>& voice, Change change) {
    // The mixer keeps a voice until the calls posted before its removal are through, so a bare
    // pointer is enough here, and the sound thread never has to free a voice.
    audio().mixer.post([voice = voice.get(), change] { change(*voice); });
}

}  // namespace

/// A clip that was taken away or exchanged plays no longer.
bool AudioSource::hasVoice() const { return voice_ && !voice_->hasEnded() && voice_->clip() == clip; }

void AudioSource::play() {
    if (isPaused_ && hasVoice()) return resume();
    playDelayed(0);
}

void AudioSource::playDelayed(double seconds) {
    isPaused_ = false;
    // The start time serves one play: taking it leaves 0, so the next play begins at the start of
    // the clip.
    begin(std::exchange(startTime_, 0), seconds);
}

void AudioSource::begin(double from, double delay) {
    endVoice();
    if (!clip || !isActiveAndEnabled()) return;
    // A clip that is still being decoded isn't waited for, unless its length matters.
    const double start = from > 0 ? std::min(from, length()) * clip->rate() : 0;
    const Told now = wanted();
    // `from` counts samples of the clip and `delay` those of the mixer: 2.5 s into a clip with
    // 48000 a second is sample 120000, while a delay of 0.5 s is 22050. After `setTime` on a
    // paused source the new voice is paused too.
    voice_ = std::make_shared<ClipVoice>(
        clip, ClipVoice::Settings{.from = std::llround(start),
                                  .delay = std::llround(std::max(delay, 0.) * Mixer::rate),
                                  .volume = now.volume,
                                  .speed = now.pitch,
                                  .keepsPitch = now.keepsPitch,
                                  .semitone = now.semitone,
                                  .loop = now.loop,
                                  .isPaused = isPaused_});
    audio().mixer.add(voice_, group);
}

void AudioSource::pause() {
    if (!hasVoice() || isPaused_) return;
    isPaused_ = true;
    tell(voice_, [](ClipVoice& voice) { voice.setPaused(true); });
}

void AudioSource::resume() {
    if (!hasVoice() || !isPaused_) return;
    isPaused_ = false;
    tell(voice_, [](ClipVoice& voice) { voice.setPaused(false); });
}

void AudioSource::stop() {
    silence();
    startTime_ = 0;
}

void AudioSource::endVoice() {
    // The mixer still holds the voice after the reset below, so its fade can finish.
    if (voice_) tell(voice_, [](ClipVoice& voice) { voice.stop(); });
    voice_.reset();
}

void AudioSource::silence() {
    endVoice();
    for (Extra& extra : extras_) tell(extra.voice, [](ClipVoice& voice) { voice.stop(); });
    extras_.clear();
    isPaused_ = false;
}

void AudioSource::playOnce(std::shared_ptr<AudioClip> sound, float loudness) {
    if (!sound || !isActiveAndEnabled()) return;
    auto voice = std::make_shared<ClipVoice>(
        sound, ClipVoice::Settings{.volume = wanted().volume * loudness, .speed = pitch});
    audio().mixer.add(voice, group);
    // Kept so that `silence` can stop it and later changes of volume, mute or pitch reach it.
    extras_.push_back({std::move(voice), loudness});
}

bool AudioSource::isPlaying() const { return hasVoice() && !isPaused_; }

double AudioSource::time() const {
    if (!hasVoice()) return startTime_;
    // The voice counts on through the rounds of a loop: 23.5 s played of a clip of 10 s gives 3.5.
    const double played = voice_->playedAt(audio().now() * Mixer::rate) / clip->rate();
    return played > length() ? std::fmod(played, length()) : played;
}

void AudioSource::setTime(double seconds) {
    if (hasVoice())
        begin(seconds, 0);
    else
        startTime_ = seconds;
}

std::array<float, 256> AudioSource::latestSamples() const {
    return hasVoice() ? voice_->latest.read() : std::array<float, 256>{};
}

void AudioSource::onEnable() {
    if (playWhenShown) play();
}

void AudioSource::onDisable() { silence(); }

void AudioSource::onFrame() {
    std::erase_if(extras_, [](Extra& extra) { return extra.voice->hasEnded(); });
    if (!voice_ || hasVoice()) return;
    if (!voice_->hasEnded()) return endVoice();  // its clip was exchanged
    // Let go before `onEnd`, because a handler may call `play`, and its new voice must stay.
    voice_.reset();
    onEnd();
}

void AudioSource::onBeforeDraw() {
    const Told now = wanted();
    if (now == told_) return;
    told_ = now;
    const auto change = [now](ClipVoice& voice) {
        voice.setVolume(now.volume);
        voice.setSpeed(now.pitch);
        voice.setKeepsPitch(now.keepsPitch);
        voice.setSemitone(now.semitone);
        voice.setLoop(now.loop);
    };
    if (voice_) tell(voice_, change);
    for (Extra& extra : extras_)
        tell(extra.voice, [now, loudness = extra.loudness](ClipVoice& voice) {
            voice.setVolume(now.volume * loudness);
            voice.setSpeed(now.pitch);
        });
}

}  // namespace engine
