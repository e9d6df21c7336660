#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/text/Label.h"
#include "engine/ui/Image.h"

namespace Kelvaro::SkillGame {

/// The share of the full score that each of the three stars takes.
struct StarLimits {
    std::array<float, 3> shares;

    int starsFor(float share) const {
        return (share >= shares[0]) + (share >= shares[1]) + (share >= shares[2]);
    }
};

/// The bar that fills as notes are played right: the first image below its object, with images named
/// "StarFull" along it, and a text.
class HitScoreDisplay {
public:
    /// Moves each star's place to its limit.
    void SetupNoteHitScoreCount(const engine::SceneObject& holder, const StarLimits& limits);
    bool isSetUp() const { return bool(hitScoreImage); }
    /// A star that was shown stays.
    void show(float share, int stars, const std::string& text);

private:
    engine::Ref<engine::Image> hitScoreImage;
    std::vector<engine::Ref<engine::Image>> hitScoreStarFullImages;
    engine::Ref<engine::Label> text_;
};

}  // namespace Kelvaro::SkillGame
