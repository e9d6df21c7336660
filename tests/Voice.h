#pragma once

#include <string>

#include "engine/scene/World.h"
#include "shared/Narrator.h"
#include "tests/play.h"

/// The name of what the screen's narrator is saying, or begins to say within that many seconds; else none.
inline std::string said(Play& play, double longest = 0) {
    const auto isSilent = [] { return engine::world().find<Kelvaro::Narrator>()->isSilent(); };
    for (; isSilent() && longest > 0; longest -= 0.1) play.wait(0.1);
    return isSilent() ? ""
                      : engine::world().find<Kelvaro::Narrator>()->get<engine::AudioSource>()->clip->name();
}

/// The same once all has been said, of a child who does nothing.
inline std::string saidToWhoWaits(Play& play, double longest = 25) {
    while (!said(play).empty()) play.wait(0.1);
    return said(play, longest);
}
