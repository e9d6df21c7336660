#pragma once

#include <string>

#include "accounts/onboarding/OnboardingScreen.h"
#include "engine/ui/Box.h"
#include "engine/video/VideoPlayer.h"

namespace Kelvaro {

/// The screen with the film. It plays as it slides in, and at its end the pager moves on.
class OnboardingVideoPlayerScript : public OnboardingScreen {
public:
    engine::Ref<engine::VideoPlayer> videoPlayer;
    engine::Ref<engine::Box> videoBackground;  // or none
    /// For low and for higher screens. Empty: the film that `KelvaroLinksSO` names.
    std::string videoPath1920x886, videoPath1920x1080;
    int forceRenderTexture = 0;  // 1: always the first; 2: the second on the highest screens too

    /// The largest size of that shape within the frame.
    static glm::ivec2 scaleResolution(int width, int height, int maxWidth, int maxHeight);
    /// For a screen of so many pixels; on the highest the player's own stays, if it has one.
    std::string pathForScreenSize(float height) const;

    void startVideo();
    void stopVideo();
    void pauseVideo() { videoPlayer->pause(); }

    void slideIn() override { startVideo(); }
    void onCreate() override;
    void onDisable() override;

    FIELDS(videoPlayer, videoBackground, videoPath1920x886, videoPath1920x1080, forceRenderTexture)
    OPERATIONS(startVideo, stopVideo, pauseVideo)

private:
    engine::Routine PlayVideo();
    void fitPicture();
    void askToTryAgain();

    glm::ivec2 frame_{0};  // the picture's box as the scene has it
    engine::Ref<engine::SceneObject> question_;
};

}  // namespace Kelvaro
