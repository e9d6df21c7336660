/*
 * Plays the music of a card game and turns its position into the time that is left to play. Where
 * the MIDI player has a piece, it is both sound and clock; otherwise the recording is. onFrame
 * moves the bar, starts a short song again and at last raises onTimeUp.
 */
#include "skillgames/cards/CardGameMusic.h"

#include "courses/musicians/GameHelper.h"

namespace Kelvaro {

REGISTER(CardGameMusic);

void CardGameMusic::startMusic(bool isSilent) {
    // Muted music still runs, since onFrame reads the time from it.
    musicAudioSource->mute = isSilent;
    if (isSilent) midiSeqKaraokeScript->MuteAllTracks();
    playFromStart();
    gameStarted = true;
}

void CardGameMusic::playForEver() {
    musicAudioSource->loop = true;
    if (musicAudioSource->clip) musicAudioSource->play();
}

void CardGameMusic::playFromStart() {
    if (!useMidi()) return musicAudioSource->play();
    midiSeqKaraokeScript->Stop();
    midiSeqKaraokeScript->Play();
}

void CardGameMusic::stopMusic() {
    // Cleared first, because onFrame takes a recording that no longer plays for one that has
    // ended.
    gameStarted = false;
    musicAudioSource->stop();
    if (useMidi()) midiSeqKaraokeScript->Stop();
}

int CardGameMusic::trackOf(KelvaroCharacterInstruments instrument) const {
    return Util::GameHelper::FindMidiTrackForInstrument(*midiSeqKaraokeScript, instrument, 0, false);
}

void CardGameMusic::playOnlyTrack(int trackNr) {
    midiSeqKaraokeScript->MuteAllTracks();
    midiSeqKaraokeScript->cleanUpMidi();
    midiSeqKaraokeScript->UnMuteTrack(trackNr);
}

void CardGameMusic::onFrame() {
    constexpr double shortSong = 60, lastMoment = 0.5;  // seconds
    if (!gameStarted) return;
    const double length = useMidi() ? midiSeqKaraokeScript->duration() : musicAudioSource->length();
    if (length <= 0) return;  // without music there is no hurry
    // A recording that has ended between two frames is back at 0.
    const double time = useMidi()                       ? midiSeqKaraokeScript->time
                        : musicAudioSource->isPlaying() ? musicAudioSource->time()
                                                        : length;
    const int runs = length < shortSong ? 2 : 1;
    // A 40 s song has two runs, so 10 s into the second the bar is at (10 + 40) / 80 = 0.625.
    musicImageTimer->value = float((time + length * songRepeateTimes) / (runs * length));
    if (time < length - lastMoment) return;
    if (++songRepeateTimes < runs) return playFromStart();
    gameStarted = false;
    onTimeUp();
}

}  // namespace Kelvaro
