#pragma once

#include <array>
#include <optional>

#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include "engine/ui/forms/ScrollAxis.h"

namespace engine {

class Box;

/// Shows a part of something larger. The content is a box below it; it is moved with a finger, the
/// mouse wheel, a `ScrollBar` or by code, and runs on when let go. Taps on what it holds go through.
///
/// Positions run from 0 to 1, from left to right and from the bottom (0) to the top (1).
class ScrollView : public Component {
public:
    Ref<Box> content;
    bool isHorizontal = false, isVertical = true;
    bool isInertial = true;
    /// Gives a little beyond its ends.
    bool isElastic = true;
    /// Comes to rest only where a page begins; a page is as large as the view.
    bool snapsToPages = false;
    /// With the position on both axes, whenever it has moved.
    Event<Vec2> onValueChanged;

    Vec2 normalizedPosition() const { return {horizontalPosition(), verticalPosition()}; }
    float horizontalPosition() const { return share(0); }
    float verticalPosition() const { return 1 - share(1); }
    // They also work before the view or new content has been laid out.
    void setNormalizedPosition(Vec2 position);
    void setHorizontalPosition(float position);
    void setVerticalPosition(float position);

    void stop();
    bool isMoving() const { return axes_[0].isMoving() || axes_[1].isMoving(); }
    /// Moves on as far as it takes to see all of a box inside.
    void reveal(const Box& box, bool atOnce = false);

    int page() const;
    int pageCount() const;
    void showPage(int page);

    /// The part of the content that is in view along one axis (0 is x), from 0 to 1.
    float visibleShare(int axis) const;
    /// Seconds since it moved last.
    float restTime() const { return restTime_; }

    void onEnable() override;
    void onBeginDrag(PointerEvent& event) override;
    void onDrag(PointerEvent& event) override;
    void onEndDrag(PointerEvent& event) override;
    void onScroll(PointerEvent& event) override;
    void onFrame() override;
    void onLateFrame() override;
    void onBeforeDraw() override;

    FIELDS(content, isHorizontal, isVertical, isInertial, isElastic, snapsToPages, onValueChanged)
    OPERATIONS(setNormalizedPosition, setHorizontalPosition, setVerticalPosition, stop, showPage)

private:
    bool scrolls(int axis) const { return axis == 0 ? isHorizontal : isVertical; }
    int mainAxis() const { return isVertical ? 1 : 0; }
    float share(int axis) const;
    Vec2 viewSize() const;
    void measure();
    void placeContent();
    void followFocus();
    bool isHeld() const { return axes_[0].isHeld() || axes_[1].isHeld(); }
    void snap();

    std::array<ScrollAxis, 2> axes_;             // from the left, from the top
    std::array<std::optional<float>, 2> asked_;  // shares from there, to be taken up when laid out
    Vec2 shown_{0};
    bool hasShown_ = false;
    Vec2 finger_{0};
    float restTime_ = 0;
    float pace_ = 0;  // units per second
    Ref<Object> focused_;
};

}  // namespace engine
