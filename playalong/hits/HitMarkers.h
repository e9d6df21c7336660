#pragma once

#include "notation/Types.h"

namespace Kelvaro::Notation {

/// A marker that rises and sways.
class HitTransformScript final : public engine::Component {
public:
    float step = 1;  // world units a second

    void onStart() override;
    void onFrame() override;

    FIELDS(step)

private:
    Vec3 _startPosition{0};
    double startTime = 0;
};

/// A marker that is gone after two seconds.
class NotationHitBadNote final : public engine::Component {
public:
    void Kill();

    void onStart() override { callLater(&NotationHitBadNote::Kill, 2); }
};

}  // namespace Kelvaro::Notation
