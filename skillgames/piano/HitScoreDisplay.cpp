/*
 * Shows a score as a filling bar with stars along it. SetupNoteHitScoreCount() must run before
 * show(), which uses the images found there.
 */
#include "skillgames/piano/HitScoreDisplay.h"

#include <algorithm>

#include "engine/animation/Tween.h"
#include "engine/ui/Box.h"

using namespace engine;

namespace Kelvaro::SkillGame {

void HitScoreDisplay::SetupNoteHitScoreCount(const SceneObject& holder, const StarLimits& limits) {
    hitScoreImage = holder.getBelow<Image>(/*inactiveToo=*/true);
    text_ = holder.getBelow<Label>(/*inactiveToo=*/true);
    // Keeps a second setup from adding to the old stars.
    hitScoreStarFullImages.clear();
    for (Image* image : holder.getAll<Image>(/*inactiveToo=*/true))
        if (image->object().name == "StarFull") hitScoreStarFullImages.push_back(image);
    for (std::size_t i = 0; i < std::min(hitScoreStarFullImages.size(), limits.shares.size()); ++i)
        if (Box* place = hitScoreStarFullImages[i]->object().parent()->get<Box>())
            place->anchorMin.x = place->anchorMax.x = limits.shares[i];
}

void HitScoreDisplay::show(float share, int stars, const std::string& text) {
    hitScoreImage->fillAmount = std::clamp(share, 0.f, 1.f);
    if (text_) text_->text = text;
    for (int i = 0; i < stars && i < std::ssize(hitScoreStarFullImages); ++i) {
        SceneObject& star = hitScoreStarFullImages[i]->object();
        // Only a newly earned star bounces: going from one star to two animates just the second.
        if (star.isActive()) continue;
        star.show();
        tween(star).punchScale(Vec3(0.7f), 0.5f);
    }
}

}  // namespace Kelvaro::SkillGame
