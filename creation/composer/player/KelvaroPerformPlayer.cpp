#include "creation/composer/player/KelvaroPerformPlayer.h"

#include <algorithm>
#include <cmath>

#include "creation/composer/records/ClipNotes.h"
#include "creation/composer/stage/Kelvaromal.h"
#include "engine/midi/GeneralMidi.h"
#include "engine/midi/Midi.h"

using namespace engine;

namespace Kelvaro {

REGISTER(KelvaroPerformPlayer);

void KelvaroPerformPlayer::onStart() { midi().out.prepare(GeneralMidi::percussionKit); }

// Starting and stopping

void KelvaroPerformPlayer::StartPlaying() {
    goToPage(1);
    enter(State::isPlaying);
}

void KelvaroPerformPlayer::enter(State state) {
    if (state != State::Recording) endHeldNotes();
    if (!isRunning()) ResetTimer(performTimer);
    performPlayerState = state;
    playButton->overridePicture = state == State::isPlaying ? stopPlayingSprite : nullptr;
    recordingButton->overridePicture = isRecording() ? stopPlayingSprite : nullptr;
    if (!isRunning()) voices.releaseAll();
}

void KelvaroPerformPlayer::ResetTimer(double time) {
    performTimer = time;
    performTimerLast = startedAt_ = audio().now();
}

void KelvaroPerformPlayer::goToPage(int page) {
    endHeldNotes();
    currentPage = std::clamp(page, 1, availablePages);
    ResetTimer(performTimerLoop * float(currentPage - 1));
    voices.releaseAll();
}

/// What rings over the end of the loop ends on the new page then, not a whole page later.
void KelvaroPerformPlayer::addPage() {
    if (availablePages == Perform::mostPages) return;
    const int end = availablePages * pageLength;
    for (int position = 0; position < Perform::positions; ++position) {
        const CharacterScript* character = kelvaromal->characterAt(position);
        if (!character) continue;
        for (const ClipNote& note : wholeNotesOf(character->kelvaroUserSoundClip)) {
            if (!note.goesRound() || note.on.t >= end) continue;
            KelvaroSoundClipNote off = *note.off;
            kelvaromal->removeCharacterNote(position, off);
            off.t += end;
            kelvaromal->addCharacterNote(position, off);
        }
    }
    setNewAvailablePages(availablePages + 1);
}

void KelvaroPerformPlayer::setNewAvailablePages(int count) {
    count = std::clamp(count, 1, Perform::mostPages);
    if (currentPage > count) goToPage(1);
    availablePages = count;
    kelvaromal->syncScene();
}

// The loop

void KelvaroPerformPlayer::onFrame() {
    const double passed = audio().now() - std::exchange(performTimerLast, audio().now());
    // After a long stall it goes on where it was, or all that was missed would sound at once.
    constexpr double longestFrame = 1;
    if (isRunning() && passed <= longestFrame) advance(passed * tempo);
    voices.strumWhatIsHeard();
}

/// What is left over at the end of the loop counts for the next round, so the rounds never drift.
void KelvaroPerformPlayer::advance(double seconds) {
    while (seconds > 0) {
        const double pageEnd = performTimerLoop * float(currentPage), now = performTimer + seconds;
        const LoopStretch stretch{performTimer, std::min(now, pageEnd), now, tempo};
        play(stretch);
        performTimer = stretch.to;
        if (now < pageEnd) return;
        seconds = now - pageEnd;
        if (++currentPage <= availablePages) continue;
        voices.beginRound(kelvaromal->charArray, availablePages, stretch.ago(pageEnd));
        currentPage = 1;
        performTimer = 0;
    }
}

void KelvaroPerformPlayer::play(const LoopStretch& stretch) {
    for (const Ref<CharacterScript>& character : kelvaromal->charArray)
        if (character) voices.play(*character, stretch);
    if (useMetronome) click(stretch);
    onStretch(stretch);
}

void KelvaroPerformPlayer::click(const LoopStretch& stretch) const {
    constexpr int velocity = 60;
    for (int second = int(std::ceil(stretch.from)); stretch.holds(second); ++second)
        midi().out.noteOn(second == 0 ? metronomeMidiNrFirst : metronomeMidiNr, velocity, percussionChannel,
                          stretch.ago(second));
}

double KelvaroPerformPlayer::heardTimer() const {
    // Fingers ask before this frame's step, views after it.
    const double sentAt = std::max(audio().now() - MidiOut::delay, startedAt_);
    const double onItsWay = isRunning() ? (performTimerLast - sentAt) * tempo : 0;
    constexpr double rounding = 1e-6;  // at a page's very start it mustn't seem to be on the page before
    return std::fmod(performTimer - onItsWay + length() + rounding, length());
}

// Tempo and volumes

void KelvaroPerformPlayer::changeTempo(float newTempo) {
    tempo = std::clamp(newTempo, Perform::slowest, Perform::fastest);
    kelvaromal->syncScene();
}

void KelvaroPerformPlayer::changeVolume(int index, int volume) {
    volumes.at(index) = std::clamp(volume, 0, Perform::loudest);
    if (CharacterScript* character = kelvaromal->characterAt(index))
        character->adjustInstrumentVolume = float(volumes[index]) / 100;
    kelvaromal->syncScene();
}

void KelvaroPerformPlayer::setDefaultTempo() {
    changeTempo(1);
    setDefaultVolume();
}

void KelvaroPerformPlayer::setDefaultVolume() {
    for (int index = 0; index < std::ssize(volumes); ++index) changeVolume(index, Perform::defaultVolume);
}

void KelvaroPerformPlayer::enableMetronome() {
    useMetronome = !useMetronome;
    for (const auto& shown : metronomeOnObjects) shown->setActive(useMetronome);
}

// Recording

/// The heard time lies behind what has been sent, so the note isn't played again before the next round.
void KelvaroPerformPlayer::recordNoteOn(int note, int velocity) {
    constexpr std::size_t mostNotes = 384;  // beginnings and ends
    if (kelvaroCharacter->kelvaroUserSoundClip.notes.size() > mostNotes) return onFull();
    held_[note] = {heardTimer(), audio().now()};
    kelvaromal->addNoteToSelectedCharacter({note, velocity, 1, float(held_[note].time), "", note});
}

/// Each that has begun ends, or it would ring in every round. One that was held for longer than a round takes
/// all of it.
void KelvaroPerformPlayer::recordNoteOff(int note) {
    const auto held = held_.extract(note);
    if (held.empty()) return;
    constexpr double shortest = 0.01;
    const auto [begun, since] = held.mapped();
    const bool isLong = (audio().now() - since) * tempo > length() - shortest;
    const double end = isLong ? std::fmod(begun + length() - shortest, length()) : heardTimer();
    kelvaromal->addNoteToSelectedCharacter({note, 0, 0, float(end)});
}

void KelvaroPerformPlayer::endHeldNotes() {
    while (!held_.empty()) recordNoteOff(held_.begin()->first);
}

void KelvaroPerformPlayer::ResetCharacterRecording() {
    kelvaromal->erase([this] { kelvaromal->clearClip(kelvaromal->selectedPosition()); });
    goToPage(1);
}

void KelvaroPerformPlayer::ResetAllCharacterRecordings() {
    kelvaromal->erase([this] {
        for (int position = 0; position < Perform::positions; ++position) kelvaromal->clearClip(position);
    });
    goToPage(1);
}

}  // namespace Kelvaro
