#pragma once

#include <string>

#include "engine/graphics/Camera.h"

namespace Kelvaro {

/// A card's live picture, on the `RawImage` beside it. Its camera runs only while the card is in view.
class CourseImage : public engine::Component {
public:
    /// Through the camera of that name; where there is none, nothing is shown.
    void film(const std::string& cameraName);

    void onLateFrame() override;
    void onDisable() override;

private:
    bool isInFrame() const;

    engine::Ref<engine::Camera> camera;
};

}  // namespace Kelvaro
