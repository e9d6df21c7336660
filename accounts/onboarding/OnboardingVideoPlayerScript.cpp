/*
 * Plays a film that suits the screen's height and moves the pager on when it ends. onCreate picks
 * the file and connects the player's signals; slideIn starts PlayVideo, which gives the film five
 * seconds to get ready and else asks whether to try again or skip.
 */
#include "accounts/onboarding/OnboardingVideoPlayerScript.h"

#include "accounts/onboarding/OnboardingQuorvanManager.h"
#include "app/outside/KelvaroLinksSO.h"
#include "app/road/Ask.h"
#include "engine/core/Log.h"
#include "engine/graphics/Graphics.h"
#include "engine/scene/World.h"

namespace Kelvaro {

REGISTER(OnboardingVideoPlayerScript);

void OnboardingVideoPlayerScript::onCreate() {
    // Read before fitPicture() resizes this same box, so that each fit starts from the scene's
    // frame.
    frame_ = glm::roundEven(videoPlayer->target->box().size);
    videoPlayer->url = pathForScreenSize(engine::graphics().screenSize().y);
    videoPlayer->onPrepared.connect(*this, [this] { fitPicture(); });
    videoPlayer->onEnded.connect(*this, [this] { manager().showNextScreen(); });
}

void OnboardingVideoPlayerScript::onDisable() {
    // An open question could otherwise outlast its screen.
    if (question_) engine::world().destroy(*question_);
}

std::string OnboardingVideoPlayerScript::pathForScreenSize(float height) const {
    std::string path = videoPlayer->url;
    // Unforced, height 1079 gives the first file, 1080 the second, and 1600 keeps the player's own
    // url; an empty result falls back to introFilm.
    if (forceRenderTexture == 1 || height < 1080)
        path = videoPath1920x886;
    else if (forceRenderTexture == 2 || height < 1600)
        path = videoPath1920x1080;
    return path.empty() ? KelvaroLinksSO::get().introFilm : path;
}

glm::ivec2 OnboardingVideoPlayerScript::scaleResolution(int width, int height, int maxWidth, int maxHeight) {
    // A 1920x886 film in a 1000x600 frame would be 1300 wide at full height, so it becomes
    // 1000x461. Height 0 gives width 0 instead of a division by zero.
    const int fullHeightWidth = height ? width * maxHeight / height : 0;
    if (fullHeightWidth <= maxWidth) return {fullHeightWidth, maxHeight};
    return {maxWidth, height * maxWidth / width};
}

void OnboardingVideoPlayerScript::fitPicture() {
    const glm::ivec2 film = videoPlayer->size();
    const engine::Vec2 size = scaleResolution(film.x, film.y, frame_.x, frame_.y);
    videoPlayer->target->box().size = size;
    if (videoBackground) videoBackground->size = size * 1.02f;
}

void OnboardingVideoPlayerScript::startVideo() {
    // Ends an earlier wait, which could else ask its question while the new one runs.
    stopRoutines();
    run(PlayVideo());
}

void OnboardingVideoPlayerScript::stopVideo() {
    videoPlayer->stop();
    stopRoutines();
}

engine::Routine OnboardingVideoPlayerScript::PlayVideo() {
    constexpr float patience = 5;  // seconds
    videoPlayer->play();
    engine::logInfo("Started Video Play");
    co_await engine::until([this] { return videoPlayer->isPrepared(); }, patience);
    if (!videoPlayer->isPrepared()) askToTryAgain();
}

/// It can be declined: without a network it would else be the end of the road.
void OnboardingVideoPlayerScript::askToTryAgain() {
    auto& dialog = askFirst(
        "Please make sure you are connected to the internet.", [this] { startVideo(); },
        [this] { manager().showNextScreen(); });
    question_ = &dialog.object();
    dialog.setConfirmButtonText("Try again");
    dialog.setCancelButtonText("Skip");
}

}  // namespace Kelvaro
