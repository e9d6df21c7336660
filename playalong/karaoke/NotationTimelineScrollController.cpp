/*
 * Adds up the song's time from the sound's clock and keeps the recordings in step with it. `Play`
 * and `Resume` start the clock and the recordings; each frame then advances `time_`, hands it to
 * the player if the notation goes by the timeline, and corrects the recordings. Outside karaoke
 * mode `tracks` is empty, so only the stepping remains.
 */
#include "playalong/karaoke/NotationTimelineScrollController.h"

#include <cmath>

#include "engine/audio/Audio.h"
#include "engine/midi/MidiOut.h"

namespace Kelvaro::Notation {

REGISTER(NotationTimelineScrollController);

MidiSeqKaraokeScript* NotationTimelineScrollController::player() const {
    const auto* view = get<NotationController>();
    return view ? view->midiSeqKaraokeScript.get() : nullptr;
}

std::vector<NotationTimelineScrollController::Track> NotationTimelineScrollController::tracks() const {
    if (!player() || !get<NotationController>()->useKaraokeMode) return {};
    std::vector<Track> found{{player()->audioVocals(), player()->vocalsVolume},
                             {player()->audioMusic(), player()->musicVolume}};
    // Whoever loops over the tracks may therefore use source and clip unchecked.
    std::erase_if(found, [](const Track& track) { return !track.source || !track.source->clip; });
    return found;
}

void NotationTimelineScrollController::Play(float speed) {
    speed_ = speed;
    // Otherwise `Resume` would return at once for a song that is already playing.
    isPlaying_ = false;
    Resume();
}

void NotationTimelineScrollController::Resume() {
    // Without a player the flag stays unset, so a later call can still start.
    if (!player() || std::exchange(isPlaying_, true)) return;
    clock_.startAt(engine::audio().now());
    for (const Track& track : tracks()) startTrack(*track.source);
    keepTracksWithSong();
}

void NotationTimelineScrollController::Pause() {
    isPlaying_ = false;
    for (const Track& track : tracks()) track.source->stop();
}

/// It waits as long as the song's notes take to be heard.
void NotationTimelineScrollController::startTrack(engine::AudioSource& source) {
    source.stop();
    source.setTime(player()->time + audioOffset);
    source.playDelayed(engine::MidiOut::delay);
    // Gives a fresh start a second to be heard; until then its place isn't compared, or it could
    // be started over and over.
    tracksDue_ = engine::audio().now() + 1;
}

void NotationTimelineScrollController::onFrame() {
    if (!isPlaying_ || !player()) return;
    if (player()->state() == MidiSeqStates::None) return Stop();
    // The time that has just passed ran at the old speed, so the new one is taken afterwards.
    time_ += clock_.read(engine::audio().now(), speed_);
    speed_ = player()->speed;
    if (get<NotationController>()->useTimelineTime) {
        player()->SetTimelineTime(time_);
        player()->CallUpdate();
    }
    keepTracksWithSong();
}

/// A recording that had to wait for the disk would stay behind for good.
void NotationTimelineScrollController::keepTracksWithSong() {
    constexpr double mostDrift = 0.1;
    for (const auto [source, volume] : tracks()) {
        source->volume = volume;
        source->pitch = speed_;
        source->keepsPitch = true;  // or who sings along would sing wrong notes
        source->semitone = player()->semitone;
        const bool isDue = player()->state() == MidiSeqStates::Playing && engine::audio().now() > tracksDue_;
        // With an offset of 0.125, a recording at 10.25 while the song is heard at 10 is 0.125 s
        // ahead, and is started again.
        if (isDue && source->isPlaying() &&
            std::abs(source->time() - audioOffset - player()->heardTime()) > mostDrift)
            startTrack(*source);
    }
}

}  // namespace Kelvaro::Notation
