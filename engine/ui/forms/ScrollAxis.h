#pragma once

namespace engine {

/// How a list moves along one direction: it follows the finger, runs on when let go, and gives a
/// little at its ends. Lengths are canvas units, times seconds.
class ScrollAxis {
public:
    bool isInertial = true;
    /// Share of the speed that is left after a second.
    float deceleration = 0.1f;
    bool isElastic = true;

    /// How far the content has been moved on; from 0 to `range` when at rest.
    float offset() const { return offset_; }
    float range() const { return range_; }
    float speed() const { return speed_; }
    bool isMoving() const;
    bool isHeld() const { return isHeld_; }

    /// What the content has beyond the view, and the size of the view.
    void measure(float range, float view);
    /// At once, and stays there.
    void set(float offset);
    /// Runs there and stops.
    void glideTo(float offset);
    /// That much further than it was going to.
    void glideBy(float distance) { glideTo((hasGoal_ ? goal_ : offset_) + distance); }
    void stop();

    void grab();
    /// The finger has moved that much against the content's direction since the last call.
    void drag(float distance);
    void letGo();

    void step(float seconds);

private:
    float stretch() const;

    float offset_ = 0, range_ = 0, view_ = 1;
    float speed_ = 0;
    float fingerSpeed_ = 0;  // smoothed, for the moment when it lets go
    float dragged_ = 0;      // since the last step
    float finger_ = 0;       // where the content would be if its ends didn't hold it back
    float goal_ = 0;
    bool isHeld_ = false, hasGoal_ = false;
};

}  // namespace engine
