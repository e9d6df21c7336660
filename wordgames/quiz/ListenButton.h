#pragma once

#include "engine/ui/Image.h"
#include "shared/Narrator.h"

namespace Kelvaro {

/// Has a text read aloud, and fills up while that is being said. Without a clip it isn't shown.
class ListenButton : public engine::Component {
public:
    engine::Ref<engine::Image> fillBackground;
    bool wasTapped = false;

    const Narrator::Clip& clip() const { return clip_; }
    void offer(Narrator::Clip clip, Narrator& narrator);
    void listen() {
        wasTapped = true;
        narrator_->say(clip_);
    }

    void onFixedStep() override;

    FIELDS(fillBackground)
    OPERATIONS(listen)

private:
    Narrator::Clip clip_;
    engine::Ref<Narrator> narrator_;
};

}  // namespace Kelvaro
