#pragma once

#include "engine/scene/SceneObject.h"
#include "engine/tasks/Task.h"
#include "engine/text/Label.h"

namespace Kelvaro {

/// Lies over a screen while the service is asked, and takes all taps and keys: nothing is done twice. It is
/// seen only if the answer takes a moment. It needs no time limit, because every request has one.
class Waiting : public engine::Component {
public:
    engine::Ref<engine::Label> note;
    engine::Ref<engine::SceneObject> cancelButton;

    /// Calls `next` with the result, unless the screen is gone by then.
    template <class T, class Next>
    void until(const engine::Task<T>& request, Next next) {
        begin();
        request.then([self = engine::Ref(this), next](const engine::Task<T>& ended) {
            if (!self) return;
            self->end();
            if constexpr (std::is_void_v<T>)
                next();
            else
                next(ended.result());
        });
    }

    void onFrame() override;

    FIELDS(note, cancelButton)

private:
    void begin();
    void end();

    int requests_ = 0;
    float waited_ = 0;  // seconds
};

}  // namespace Kelvaro
