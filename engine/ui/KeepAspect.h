#pragma once

#include "engine/ui/Layout.h"

namespace engine {

/// Gives its box the shape of a picture, whatever room there is.
class KeepAspect : public Layout {
public:
    enum class By {
        Width,   // the height follows the width
        Height,  // the width follows the height
        Inside,  // as large as fits the parent
        Cover,   // as small as covers the parent, as backgrounds do
    };

    By by = By::Inside;
    float aspect = 0;  // width by height; 0: that of the picture on the object

    void shape(Box& own, const Rect& parentArea) override;

    FIELDS(by, aspect)
};

}  // namespace engine
