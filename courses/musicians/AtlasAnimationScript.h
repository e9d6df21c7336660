#pragma once

#include <memory>
#include <vector>

#include "engine/graphics/Picture.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

/// The pictures of a flip book; they are shown in the order of their paths.
using SpriteAtlas = std::vector<std::shared_ptr<engine::Picture>>;

/// Leafs through pictures on whatever shows them.
class AtlasAnimation : public engine::Component {
public:
    SpriteAtlas spriteAtlas;
    bool loopAnimation = true;
    bool oneShotAnimation = false;  // set it to have one pass where it doesn't loop
    bool playAnimationBackwardAfterEachPass = false;
    float timeBetweenFrames = 0.03f;       // seconds
    float sleepBetweenAnimationTimer = 0;  // further seconds on the first picture
    int frameNr = 0;

    /// Takes `spriteAtlas` anew, and shows its first picture.
    void updateSpriteAtlas();

    void onStart() override { updateSpriteAtlas(); }
    void onFrame() override;

    FIELDS(spriteAtlas, loopAnimation, oneShotAnimation, playAnimationBackwardAfterEachPass,
           timeBetweenFrames, sleepBetweenAnimationTimer)
    OPERATIONS(updateSpriteAtlas)

private:
    virtual void show(const std::shared_ptr<engine::Picture>& picture) = 0;
    bool isDue() const;
    void showFrame();

    SpriteAtlas arrayOfSprites;
    bool playingBackward = false;
    double timeLastFrame = 0;
};

/// On a sprite in the world. It rests on a musician that is hidden.
class AtlasAnimationScript : public AtlasAnimation {
public:
    void onStart() override;

private:
    void show(const std::shared_ptr<engine::Picture>& picture) override;
};

/// On an image of a canvas. No scene that ships has it.
class AtlasCanvasScript : public AtlasAnimation {
    void show(const std::shared_ptr<engine::Picture>& picture) override;
};

}  // namespace Kelvaro
