#pragma once

#include "engine/ui/Graphic.h"

namespace Kelvaro {

/// Shows one picture after the other, beginning with any: each fades in, and out again, in three
/// seconds.
class LoadingBackground : public engine::Component {
public:
    std::vector<engine::Ref<engine::Graphic>> backgrounds;
    int showingBackgroundNr = 0;

    void onCreate() override;
    void onEnable() override;

    FIELDS(backgrounds, showingBackgroundNr)

private:
    engine::Routine showOneByOne();
};

}  // namespace Kelvaro
