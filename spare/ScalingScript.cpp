/*
 * Fits an object and what belongs to it to the screen, one frame after it is asked to. The
 * background comes first, then the landscape fit, then the character's own scale. The last two
 * share the object's transform: the landscape fit sets it outright, and the character step
 * multiplies what it finds there, so their order matters.
 */
#include "spare/ScalingScript.h"

#include "app/screen/ScreenShape.h"
#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Drawable.h"
#include "engine/graphics/Graphics.h"
#include "engine/ui/Box.h"

namespace Kelvaro {

using engine::Bounds;
using engine::Vec2;
using engine::Vec3;

REGISTER(ScalingScript);

namespace {

Bounds cameraView(float screenAspect) {
    const engine::Camera* camera = engine::graphics().mainCamera();
    if (!camera) return {};
    // The second value is half the size: a view of 8 by 6 gives 4 and 3.
    return {camera->transform().position(), Vec3(camera->visibleSize(screenAspect) * 0.5f, 0)};
}

/// Narrow phones leave less room beside a character.
float shrinkFactor(float aspect) { return aspect < 0.6f ? 0.85f : aspect < 0.7f ? 0.9f : 1; }

}  // namespace

Bounds ScalingScript::ScreenData::GetScreenDataWorldBounds() const {
    // A screen not yet filled in has zero sides; it gets empty bounds instead of a division by
    // zero.
    return width > 0 && height > 0 ? cameraView(float(width) / float(height)) : Bounds();
}

Bounds ScalingScript::OrthographicBounds() {
    const Vec2 screen = engine::graphics().screenSize();
    return cameraView(screen.x / screen.y);
}

void ScalingScript::LoadScreenResolution() {
    const Vec2 screen = engine::graphics().screenSize();
    lastScreenData.SetData(engine::device().dotsPerInch, int(screen.x), int(screen.y));
}

engine::Routine ScalingScript::scaleNextFrame() {
    co_await engine::nextFrame();
    ScaleAfterStart();
}

void ScalingScript::ScaleAfterStart() {
    ScaleBackground();
    ScaleLandscape();
    if (!scaleCharacter) return;

    const float aspect = cameraAspect(), shrink = shrinkFactor(aspect);
    const Vec3 scale = transform().localScale(), place = transform().position();
    if (oneToOneScale) {
        // An aspect of 0.5625 against a design of 3:4 gives 0.75, so the object's width, height
        // and distance from the origin all go to three quarters.
        const float toDesign = aspect / (useLandscape ? 4 / 3.f : 3 / 4.f);
        transform().setLocalScale(scale * Vec3(toDesign, toDesign, shrink));
        transform().setPosition(place * Vec3(toDesign, toDesign, 1));
    } else if (!useLandscape) {
        transform().setLocalScale(scale * shrink);
        // On the chosen axes the place is pulled towards the origin by the square of the shrink:
        // at 0.9, an x of 10 becomes 8.1.
        transform().setPosition(place * Vec3(scaleTowardsMiddleX ? shrink * shrink : 1,
                                             scaleTowardsMiddleY ? shrink * shrink : 1, 1));
    }
}

void ScalingScript::ScaleBackground() {
    if (!background) return;
    background->transform.setPosition(Vec3(0));
    background->transform.setLocalScale(Vec3(1));
    const Vec3 size = engine::visibleBounds(*background).value_or(Bounds()).size();
    const Vec3 view = OrthographicBounds().size();
    engine::logInfo("ScaleBackground {0} x {1}, {2} x {3}", size.x, size.y, view.x, view.y);
}

void ScalingScript::ScaleLandscape() {
    // `visibleArea` is tested here because the call dereferences it. The call also moves the
    // object, besides giving the scale.
    if (useLandscape && visibleArea) transform().setLocalScale(ScaleCharacterBackground());
}

Vec3 ScalingScript::ScaleCharacterBackground() {
    // The area is measured at scale 1, or the factor from an earlier fit would be counted in the
    // new one.
    transform().setLocalScale(Vec3(1));
    const Bounds area = engine::visibleBounds(*visibleArea).value_or(Bounds());
    const engine::Box* box = characterCanvasPanel ? characterCanvasPanel->get<engine::Box>() : nullptr;
    const Bounds panel = box ? box->worldBounds() : Bounds();
    // An area without extent would divide by zero, and a panel without width would give a scale of
    // 0; both leave the object at scale 1 and in its place.
    if (area.extents.x == 0 || area.extents.y == 0 || panel.extents.x == 0) return Vec3(1);
    const Vec2 fit = Vec2(panel.extents) / Vec2(area.extents);
    // The smaller ratio keeps both axes inside: half sizes of 4 and 2 in a panel of 6 and 4 give
    // 1.5 and 2, so 1.5 is taken.
    const float scale = std::min(fit.x, fit.y);
    const Vec3 place = transform().position(), toArea = area.center - place;
    // The area's offset from the object grows with the scale, so it is scaled before it is taken
    // off. With an offset of 2, a scale of 1.5 and a panel centred at 10, the object goes to 7 and
    // the area to 7 + 3 = 10.
    transform().setPosition({Vec2(panel.center - toArea * scale), place.z});
    return {scale, scale, 1};
}

}  // namespace Kelvaro
