#pragma once

#include "instruments/songs/SongClock.h"
#include "playalong/NotationController.h"

namespace Kelvaro::Notation {

/// A timeline on the sound's clock, beside a notation's controller. It steps the song player, whose
/// heard place the notation scrolls by, and in karaoke it plays the recordings through the player's own
/// two sources, which the player has let go of: so each sounds once, at the player's volumes.
class NotationTimelineScrollController final : public engine::Component, public ITimelineScroll {
public:
    /// Before the song player.
    static constexpr int ORDER_EXECUTION = -2;

    float audioOffset = 0;  // seconds of the recordings that lie before the song's start

    void Play(float speed) override;
    void Pause() override;
    void Resume() override;
    void Stop() override { Pause(); }

    void onFrame() override;
    void onDisable() override { Stop(); }

    FIELDS(audioOffset)

private:
    struct Track {
        engine::AudioSource* source;
        float volume;
    };

    MidiSeqKaraokeScript* player() const;
    std::vector<Track> tracks() const;
    void startTrack(engine::AudioSource& source);
    void keepTracksWithSong();

    SongClock clock_;
    double time_ = 0;       // it only ever grows: the player goes by differences
    double tracksDue_ = 0;  // when they are surely heard, on the sound's clock
    float speed_ = 1;
    bool isPlaying_ = false;
};

}  // namespace Kelvaro::Notation
