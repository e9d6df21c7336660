#pragma once

#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include "shared/Narrator.h"

namespace Kelvaro {

/// Calls for the task once more where nobody has touched the screen or said anything for a while: a child may
/// have missed or forgotten it. Each time it waits twice as long. What lies under a dialog keeps silent.
class Reminder : public engine::Component {
public:
    float patience = 20;       // seconds
    bool heedsTouches = true;  // else only who plays on, as the game tells by `startAnew`, needs no reminder
    engine::Event<> onWaited;

    void startAnew() { start(patience); }

    void onEnable() override { startAnew(); }
    void onFrame() override;

    FIELDS(patience, heedsTouches, onWaited)

private:
    void start(float wait) { left_ = wait_ = wait; }

    engine::Ref<Narrator> voice_;
    float wait_ = 0, left_ = 0;
};

}  // namespace Kelvaro
