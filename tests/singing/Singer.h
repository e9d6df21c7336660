#pragma once

#include <optional>
#include <ranges>

#include "courses/scoreboard/JScoreBoard.h"
#include "playalong/karaoke/KaraokeController.h"
#include "tests/singing/Room.h"

/// A child that sings the bars as it sees them come to the line. It never asks the game what time it is.
class Singer {
public:
    MadeSound::Source voice = MadeSound::Source::Singing;
    std::uint32_t seed = 0;
    double transposition = 0;  // semitones
    double lateness = 0;       // seconds
    double loudness = -12;     // dB at the microphone
    bool isSilent = false;
    bool talks = false;      // all through the song
    std::string television;  // a recording that is to be heard in its place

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
        const auto end = [](const auto* bar) { return bar->worldBounds().max().x; };
        const double length = (std::ranges::max(bars | std::views::transform(end)) - line) / speed;
        if (!television.empty()) return room_.make(reading(length));
        if (talks) return room_.make(MadeSound(seed + 1).talk(length, loudness));
        for (const auto* bar : bars) {
            const engine::Bounds seen = bar->worldBounds();
            room_.make(MadeSound(++seed).play(voice, bar->noteNumber + transposition,
                                              0.85 * seen.size().x / speed, loudness),
                       (seen.min().x - line) / speed + lateness);
        }
    }

    /// Over and over.
    MadeSound reading(double seconds) const {
        const auto clip = engine::AudioClip::load(television);
        const auto samples = clip->samples();
        const float gain = std::pow(10.f, float(loudness) / 20) / std::ranges::max(samples);
        const double step = double(clip->rate()) / MadeSound::rate;
        MadeSound sound;
        for (double at = 0; sound.seconds() < seconds; at = std::fmod(at + step, double(clip->sampleCount())))
            sound.samples.push_back(gain * samples[std::size_t(at) * std::size_t(clip->channels())]);
        return sound;
    }

    Room& room_;
    std::optional<float> before_;
    double speedBefore_ = 0;
    bool hasBegun_ = false;
};
