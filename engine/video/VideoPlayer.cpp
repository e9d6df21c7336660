/*
 * Opens and decodes a film in the background and shows its pictures in step with a clock.
 * `prepare` makes the film, and from then on `onFrame` asks for the picture at `time_` whenever no
 * request is under way. `isWorkerBusy_` keeps it to one request at a time, which `Film` needs.
 * `stop` cancels the token, lets go of the film and resets the clock; failures and the end of the
 * film pass through it too.
 */
#include "engine/video/VideoPlayer.h"

#include <algorithm>
#include <filesystem>

#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/graphics/Picture.h"
#include "engine/tasks/Tasks.h"
#include "engine/video/Film.h"

namespace engine {

REGISTER(VideoPlayer);

void VideoPlayer::prepare() {
    if (film_ || isWorkerBusy_) return;
    const bool isOnWeb = url.starts_with("https://") || url.starts_with("http://");
    const std::string address = isOnWeb ? url : assets().find(url).value_or("").string();
    isWorkerBusy_ = true;
    token_ = CancelToken::make();
    auto open = [address, token = token_] { return std::make_shared<Film>(address, token); };
    auto take = [this](auto opening) {
        isWorkerBusy_ = false;
        try {
            film_ = opening.result();
        } catch (const std::exception& error) {
            return fail(error);
        }
        size_ = film_->size();
        if (isWanted_) beginSound();
        onPrepared();
    };
    inBackground(open).then(take, token_);
}

void VideoPlayer::play() {
    isWanted_ = true;
    if (isPrepared()) return beginSound();
    prepare();
}

void VideoPlayer::pause() {
    isWanted_ = false;
    if (sound) sound->pause();
}

void VideoPlayer::beginSound() {
    if (!sound) return;
    const std::string file = std::filesystem::path(url).replace_extension(".ogg").string();
    if (!sound->clip && assets().find(file)) sound->clip = AudioClip::load(file);
    if (!sound->isPlaying()) sound->play();
}

void VideoPlayer::stop() {
    token_.cancel();
    film_ = nullptr;
    if (sound) sound->stop();
    time_ = askedFor_ = 0;
    isWanted_ = isWorkerBusy_ = false;
}

void VideoPlayer::onFrame() {
    constexpr double longestLead = 0.25;  // seconds; then it waits for a stream that stalls
    if (!isPlaying()) return;
    if (!isWorkerBusy_) askForPicture();
    // Sound leads where it plays, and `max` keeps the time from running backwards. Without it the
    // clock halts once it is 0.25 seconds past the last request, so a slow stream delays the film
    // instead of skipping much of it.
    if (sound && sound->isPlaying())
        time_ = std::max(time_, sound->time());
    else if (time_ - askedFor_ < longestLead)
        time_ += Time::delta;
}

void VideoPlayer::askForPicture() {
    isWorkerBusy_ = true;
    askedFor_ = time_;
    // Film and time are copied, as `stop` may reset both while the worker decodes.
    auto decode = [film = film_, time = time_] { return film->pictureAt(time); };
    auto take = [this](auto decoding) {
        isWorkerBusy_ = false;
        try {
            if (const auto& picture = decoding.result()) show(*picture);
        } catch (const std::exception& error) {
            return fail(error);
        }
        if (!film_->hasEnded()) return;
        // Stops before telling, so that a listener can call `play` again without having it undone
        // here.
        stop();
        onEnded();
    };
    inBackground(decode).then(take, token_);
}

void VideoPlayer::show(const Bitmap& picture) {
    // Writes into the texture that the target already shows; a new one is needed just for the
    // first picture or another size.
    if (texture_ && Vec2(texture_->width(), texture_->height()) == size_)
        return texture_->update(0, 0, picture);
    texture_ = std::make_shared<Texture>(picture);
    if (target) target->picture = Picture::fromTexture({texture_}, size_);
}

/// An address may hold a signature, so it isn't named.
void VideoPlayer::fail(const std::exception& error) {
    logWarning("The film of {0} can't be played: {1}", object().path(), error.what());
    stop();
}

}  // namespace engine
