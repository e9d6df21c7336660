#pragma once

#include "engine/ui/Control.h"

namespace engine {

class Box;
class ScrollView;

/// Shows where a scroll view stands, and fades once that has come to rest. It can be dragged. The
/// handle is a box below it.
class ScrollBar : public Control {
public:
    Ref<ScrollView> view;
    Ref<Box> handle;
    bool isVertical = true;
    bool fades = true;

    /// As the view's position: 0 is left or the bottom.
    float value() const;
    void setValue(float value);

    void onClick(PointerEvent& event) override;
    void onBeginDrag(PointerEvent& event) override;
    void onDrag(PointerEvent& event) override;
    void onLateFrame() override;

    MORE_FIELDS(Control, view, handle, isVertical, fades)
    OPERATIONS(setValue)

private:
    /// Along the bar, from 0 to 1.
    float shareUnder(const PointerEvent& event) const;

    float grip_ = 0;  // where on the handle the finger is
};

}  // namespace engine
