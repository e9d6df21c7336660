#pragma once

#include "courses/scoreboard/ISungGame.h"
#include "engine/scene/Component.h"
#include "skillgames/score/scoreScript.h"

namespace Kelvaro {

/// The game of playing, clapping or singing along, as far as a score board asks about it.
class SkillGameManagerPiano : public engine::Component, public ISungGame {
public:
    bool _isKaraokeGame = false;
    engine::Ref<Kelvaro::scoreScript> scoreScript;  // or none

    // The share of the full score that each star takes.

    float StarLimit1() const { return _isKaraokeGame ? 0.25f : 0.5f; }
    float StarLimit2() const { return _isKaraokeGame ? 0.4f : 0.75f; }
    float StarLimit3() const { return _isKaraokeGame ? 0.7f : 0.9f; }

    std::optional<Singing> singing() const override {
        if (!_isKaraokeGame) return {};
        return Singing{scoreScript ? scoreScript->score : 0, {StarLimit1(), StarLimit2(), StarLimit3()}};
    }

    FIELDS(_isKaraokeGame, scoreScript)
};

}  // namespace Kelvaro
