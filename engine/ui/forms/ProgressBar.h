#pragma once

#include "engine/scene/Component.h"

namespace engine {

class Box;

/// Shows how much is done. The fill is a box below it, and follows smoothly.
class ProgressBar : public Component {
public:
    float value = 0;  // from 0 to 1
    Ref<Box> fill;

    void setValue(float newValue) { value = newValue; }

    void onEnable() override { shown_ = -1; }
    void onLateFrame() override;

    FIELDS(value, fill)
    OPERATIONS(setValue)

private:
    float shown_ = -1;
};

}  // namespace engine
