#pragma once

#include <optional>

#include "courses/scoreboard/JScoreBoard.h"
#include "playalong/karaoke/KaraokeController.h"
#include "tests/singing/Room.h"

/// A child that sings the bars as it sees them come to the line. It never asks the game what time it is.
class Singer {
public:
    double transposition = 0;  // semitones
    double lateness = 0;       // seconds
    double loudness = -12;     // dB at the microphone
    bool isSilent = false;

    explicit Singer(Room& room) : room_(room) {}

    /// After each frame, which has lasted that long.
    void look(double frameTime) {
        if (isSilent || hasBegun_) return;
        const auto bars = engine::world().findAll<Kelvaro::Notation::KaraokeNote>();
        if (bars.empty()) return;
        const float left = bars.front()->worldBounds().min().x;
        const double speed = (before_.value_or(left) - left) / frameTime;
        before_ = left;
        const bool isSteady = speed > 0 && std::abs(speed - speedBefore_) < speed / 1000;
        speedBefore_ = speed;
        if (isSteady) sing(bars, speed);
    }

    static bool seesTheBoard() { return engine::world().find<Kelvaro::JScoreBoard>(); }

private:
    void sing(const std::vector<Kelvaro::Notation::KaraokeNote*>& bars, double speed) {
        hasBegun_ = true;
        const float line = bars.front()->notationController->positionLine->transform.position().x;
        for (std::uint32_t seed = 0; const auto* bar : bars) {
            const engine::Bounds seen = bar->worldBounds();
            room_.make(MadeSound(++seed).play(MadeSound::Source::Singing, bar->noteNumber + transposition,
                                              0.85 * seen.size().x / speed, loudness),
                       (seen.min().x - line) / speed + lateness);
        }
    }

    Room& room_;
    std::optional<float> before_;
    double speedBefore_ = 0;
    bool hasBegun_ = false;
};
