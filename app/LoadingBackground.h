#pragma once

#include "engine/ui/Graphic.h"

namespace Kelvaro {

/// Shows one picture after the other: each fades in, and out again, in three seconds.
class LoadingBackground : public engine::Component {
public:
    std::vector<engine::Ref<engine::Graphic>> backgrounds;
    int showingBackgroundNr = 0;

    void onStart() override;

    FIELDS(backgrounds, showingBackgroundNr)

private:
    engine::Routine showOneByOne();
    engine::Routine fade(engine::Ref<engine::Graphic> background, float from, float to);
};

}  // namespace Kelvaro
