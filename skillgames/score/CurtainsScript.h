#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

namespace Kelvaro {

/// The curtains of a stage, moved by the animator beside it.
class CurtainsScript : public engine::Component {
public:
    bool curtainsAreOpen = true;
    engine::Ref<engine::SceneObject> curtainOpenSoundEffect, curtainsCloseSoundEffect;  // sound when shown

    void openCurtains();
    void closeCurtains();
    void animateCurtains() { curtainsAreOpen ? closeCurtains() : openCurtains(); }
    void showCurtains() { object().show(); }
    void hideCurtains() { object().hide(); }

    FIELDS(curtainsAreOpen, curtainOpenSoundEffect, curtainsCloseSoundEffect)
    OPERATIONS(openCurtains, closeCurtains, animateCurtains, showCurtains, hideCurtains)

private:
    void draw(const std::string& state, engine::SceneObject& sound);
};

}  // namespace Kelvaro
