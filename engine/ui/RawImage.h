#pragma once

#include "engine/graphics/Camera.h"
#include "engine/ui/Graphic.h"

namespace engine {

/// Shows what a camera sees that draws into a picture, or a picture made while the app runs. It
/// fills its box.
class RawImage : public Graphic {
public:
    Ref<Camera> camera;
    std::shared_ptr<Picture> picture;  // where there is no camera

    void draw(Painter& painter) override;

    MORE_FIELDS(Graphic, camera, picture)
};

}  // namespace engine
