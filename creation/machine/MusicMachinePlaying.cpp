/*
 * Plays the grid's tune as a MIDI song and shows on the grid what is heard. startPlaying runs a
 * routine that waits a second, hands the written tune to the player and stays until its end;
 * meanwhile onFrame lets followSong turn pages, light slots and clap by the ticks already heard.
 * isPlaying_ is set from the tap on, lastEighth_ once something is heard, and stopPlaying resets
 * both. Single slots go past the player: playSlot sends their notes to the MIDI output itself.
 */
#include <algorithm>

#include "creation/machine/MusicMachine.h"
#include "engine/core/Time.h"
#include "engine/midi/Midi.h"

namespace Kelvaro {

using namespace engine;

/// Whoever taps again because nothing is heard yet still wants the tune.
void MusicMachine::startStopPlaying() {
    const bool isHeard = lastEighth_ >= 0;
    if (!isPlaying_)
        startPlaying();
    else if (isHeard)
        stopPlaying();
}

void MusicMachine::startPlaying() {
    stopPlaying();
    isPlaying_ = true;
    playButton->picture = stopImage;
    changePageToPage(0);
    exportMidi();
    starting_ = run(playAfterAMoment());
    onPlay();
}

Routine MusicMachine::playAfterAMoment() {
    co_await seconds(1);
    MidiSeqKaraokeScript& player = *midiSeqKaraokeScript;
    // tune_ is read after the wait, so a change made during that second is still played. With
    // closesPages, slot 16 in 3/4 time starts at quarter 12, right after the twelve slots shown.
    player.Initialize(Machine::writeTune(tune_, voicings(), {.velocity = velocity, .closesPages = true}));
    // The file ends in the middle of a last slot that is clapped.
    int length = 0;
    for (const Machine::Channel& part : tune_.channels) length = std::max(length, part.length());
    // A clap in slot 7 leaves its mark at quarter 7.5, but length is 8, so the total is raised to
    // at least 8 * PPQN ticks.
    player.KelvaroIncreaseTotalTicks(
        std::max(tune_.quartersBefore(length) * Machine::PPQN - player.totalTicks, 0));
    // Notes are sent before they are heard: the second page's first would slip through.
    player.useTicksSelection = !advancedModeOn_ && length > Machine::slotsPerPage;
    // One page: 16 quarters in 4/4 time, 12 in 3/4.
    player.endTicks = tune_.shownSlots() * Machine::PPQN;
    player.Play();
    setupInstruments();
    changeTempoSlider();
    co_await until([&player] {
        return player.state() == MidiSeqStates::Finished ||
               (player.useTicksSelection && player.ticks >= player.endTicks);
    });
    // The last notes are sent but not yet heard.
    co_await seconds(MidiOut::delay);
    // stopPlaying stops whatever starting_ holds. That is this very routine, which still has
    // onFinished to call, so the handle is emptied first.
    starting_ = {};
    stopPlaying();
    onFinished();
}

void MusicMachine::stopPlaying() {
    // A second call does nothing, so callers needn't ask whether a tune is playing.
    if (!std::exchange(isPlaying_, false)) return;
    stop(starting_);
    midiSeqKaraokeScript->Stop();
    playButton->picture = playImage;
    highlight(lastEighth_ = -1);
}

void MusicMachine::setTempo(int tempo) {
    tempoSlider->value = std::clamp(float(tempo), tempoSlider->minValue, tempoSlider->maxValue);
    changeTempoSlider();
}

void MusicMachine::changeTempoSlider() {
    tempoText->text = std::to_string(int(tempoSlider->value));
    // The slider's 60 is the file's own speed; 90 plays it 1.5 times as fast.
    midiSeqKaraokeScript->SetSpeed(tempoSlider->value / 60);
}

void MusicMachine::setupInstruments() {
    // Track 0 is the conductor's, so channel i has track i + 1.
    for (int i = 0; i < Machine::channelCount; ++i)
        if (midiSeqKaraokeScript->IsValidTrackNr(i + 1))
            midiSeqKaraokeScript->SetInstrument(instrumentButtons.at(i)->buttonInstrument().voicing().program,
                                                i + 1);
}

void MusicMachine::changeInstrument() {
    setupInstruments();
    if (!isPlaying_) sound({.rhythm = Machine::quarterNote, .noteValueSet = true});
}

// Following the song

void MusicMachine::onFrame() {
    constexpr double secondsBetweenSaves = 2;
    if (Time::realNow - keptAt_ > secondsBetweenSaves) exportMidi();
    if (isPlaying_ && midiSeqKaraokeScript->state() == MidiSeqStates::Playing && !midi().out.isLoading())
        followSong();
}

void MusicMachine::followSong() {
    const int eighth = int(midiSeqKaraokeScript->heardTicks()) / (Machine::PPQN / 2);
    // Eighth 25 in 3/4 time lies in quarter 12, which is slot 16, the first of the second page. An
    // eighth that was already handled is left alone, or its clap would sound again on each frame.
    const int index = tune_.slotAt(eighth / 2);
    if (eighth == lastEighth_ || index >= Machine::slotCount) return;
    lastEighth_ = eighth;
    changePageToPage(index / Machine::slotsPerPage);
    // Should the page change have stopped the tune, going on would light a slot that stopPlaying
    // had just put out.
    if (!isPlaying_) return;
    highlight(index);
    clapAlong(index, eighth % 2);
}

/// The file has no notes for claps.
void MusicMachine::clapAlong(int index, int beat) {
    const auto claps = [&](const Machine::Channel& part) {
        // Two eighths clap on beats 0 and 1, a longer note on beat 0 alone.
        return part[index].isClapped() && beat < part[index].rhythm.noteBeats;
    };
    if (std::ranges::any_of(tune_.channels, claps)) get<AudioSource>()->play();
}

/// None below 0.
void MusicMachine::highlight(int index) {
    // A long note lights up whole: with a half note in slot 4, index 5 gives 4, and slots 4 and 5
    // both match. No slot's controller is -1.
    const int lit = index < 0 ? -1 : channel().controllerOf(index);
    for (int slot = 0; slot < Machine::slotsPerPage; ++slot)
        blockAt(slot).highLightMusicBlock(channel().controllerOf(indexOf(slot)) == lit);
}

// Single slots

void MusicMachine::sound(const Machine::Slot& slot, MusicBlock* block) { run(playSlot(slot, block)); }

// Slot and block are taken by value because the routine goes on after sound has returned, when a
// slot passed as a temporary is gone.
Routine MusicMachine::playSlot(Machine::Slot slot, Ref<MusicBlock> block) {
    constexpr float secondsPerQuarter = 0.5f, shortest = 0.5f;
    const Machine::Voicing voicing = activeInstrument().voicing();
    const int midiChannel = currentChannel_ + 1;  // as its track has it
    const int note = voicing.noteShift + slot.semitones();
    if (block) block->highLightMusicBlock(true);
    midi().router.setProgram(midiChannel, voicing.program);
    for (int beat = 0; beat < std::max(slot.rhythm.noteBeats, 1); ++beat) {
        if (slot.isClapped()) get<AudioSource>()->play();
        if (slot.noteValueSet) midi().out.noteOn(note, velocity, midiChannel, MidiOut::atOnce);
        // A quarter note lasts 0.5 s, each of two eighths 0.25 s. An empty slot has length 0 and
        // gets 0.25 s too, so that its block lights up visibly.
        co_await seconds(std::max(slot.rhythm.noteLengthInRefToQuarterNote, shortest) * secondsPerQuarter);
        if (slot.noteValueSet) midi().out.noteOff(note, midiChannel, MidiOut::atOnce);
    }
    if (block) block->highLightMusicBlock(false);
}

}  // namespace Kelvaro
