#pragma once

#include "engine/ui/Image.h"

namespace Kelvaro {

/// From where to where a finger has to go.
struct Gesture {
    engine::Ref<engine::SceneObject> from, to;
    bool isTap = false;  // on the one, and then on the other if there is one
};

/// A hand that shows a child how it is done. It is the image of its object, with the pivot at the
/// fingertip, and makes way as soon as the screen is touched.
class HelpingHand : public engine::Component {
public:
    void show(const Gesture& gesture);
    bool isShowing() const { return object().isActive(); }

    void onFrame() override;
    void onDisable() override;

private:
    engine::Routine slide(Gesture gesture);
    engine::Routine tap(Gesture gesture);
    void appearAt(const engine::SceneObject& thing);
};

}  // namespace Kelvaro
