#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "engine/ui/Focus.h"
#include "shared/Narrator.h"

namespace Kelvaro {

/// Calls for the task once more where nobody has touched the screen or said anything for a while: a child may
/// have missed or forgotten it. Each time it waits twice as long.
class Reminder : public engine::Component {
public:
    float patience = 20;  // seconds
    engine::Event<> onWaited;

    void onEnable() override { start(patience); }
    void onFrame() override {
        if (engine::input().touchCount() > 0) start(patience);
        if (!voice_) voice_ = engine::world().find<Narrator>();
        if (!voice_ || voice_->isSilent()) left_ -= engine::Time::delta;
        if (left_ > 0 || engine::focus().isWithinArea()) return;
        start(2 * wait_);
        onWaited();
    }

    FIELDS(patience, onWaited)

private:
    void start(float wait) { left_ = wait_ = wait; }

    engine::Ref<Narrator> voice_;
    float wait_ = 0, left_ = 0;
};
REGISTER(Reminder);

}  // namespace Kelvaro
