#pragma once

namespace engine {

/// How a change goes about its way: In begins gently, Out ends gently, Back swings a little too
/// far, Elastic wobbles, Bounce drops like a ball.
enum class Ease {
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InBack,
    OutBack,
    InOutBack,
    OutElastic,
    OutBounce,
};

constexpr Ease usualEase = Ease::OutQuad;
constexpr float usualOvershoot = 1.70158f;  // swings a tenth too far

/// How far the change has come, 0 to 1 and a little beyond, after this share of its time.
/// 0 and 1 give exactly 0 and 1.
float eased(Ease ease, float share, float overshoot = usualOvershoot);

}  // namespace engine
