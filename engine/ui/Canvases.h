#pragma once

#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/core/Service.h"
#include "engine/ui/Canvas.h"

namespace engine {

/// The canvases that are switched on.
class Canvases : public Service<Canvases> {
public:
    /// Of the buttons that have none of their own.
    std::shared_ptr<AudioClip> buttonSound;

    /// Places every box on them.
    void layOut();
    /// The opposite of the order in which they are drawn.
    const std::vector<Canvas*>& topmostFirst();

private:
    friend class Canvas;
    std::vector<Canvas*> shown_;
};

inline Canvases& canvases() { return Canvases::current(); }

}  // namespace engine
