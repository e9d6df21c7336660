/*
 * Turns key presses, from a MIDI keyboard or from other callers of `playPianoNote`, into sound,
 * into the band composer's recording and into input for a game. A press first has to prove itself
 * a new stroke where that matters, and in drum mode it is exchanged for the note that is wanted
 * next. Then it sounds, through a band musician if one is selected, and goes to the game. A
 * release takes the same way back. It relies on what the press left in `sounding_`,
 * `midiKeysDown_` and `lastPlayedPianoNote`, so that it ends what was really begun.
 */
#include "engine/audio/Audio.h"
#include "engine/midi/Midi.h"
#include "instruments/keyboard/PianoScript.h"
#include "instruments/songs/Musician.h"

using namespace engine;

namespace Kelvaro {

namespace {

constexpr int keyVelocity = 70;
constexpr int rhythmBaseNote = 60;
constexpr float durationNotKnown = -1;

// On the percussion channel the number picks an instrument and not a pitch; 39 is the hand clap of
// General MIDI. It isn't entered in `sounding_`, so no release ends it.
void soundClap() {
    constexpr int handClap = 39;
    midi().out.noteOn(handClap, keyVelocity, percussionChannel, MidiOut::atOnce);
}

}  // namespace

void PianoScript::playPianoNote(int index, bool midiOut, const KeyPress& how) {
    // Must come before `beginsStroke`, which reads the age of the press from here.
    press = how;
    const bool isNew = beginsStroke(index + pianoOffset);
    if (rhythmDrumActive) {
        if (!isNew) return;
        // Whatever is hit stands for the note that is wanted.
        const std::optional<NoteToPlay> next = FindNextPianoNoteAsNoteToPlay();
        // The clap takes the place of the piano note, so `midiOut` is dropped. It is heard even
        // when no note is wanted any more.
        if (clapsNow(midiOut)) midiOut = false;
        if (!next) {
            if (IPianoGame* game = skillGameManagerPiano()) game->struckInVain();
            return;
        }
        index = next->midiNumber - rhythmBaseNote;
        // Remembered for the release, which can't tell from the drum that was hit which key went
        // down.
        lastPlayedPianoNote = next;
    }
    if (Musician* musician = performer())
        perform(*musician, index);
    else if (midiOut)
        sound(index, 0, index + pianoOffset);
    pressInGame(index, isNew);
}

void PianoScript::stopPianoNote(int index, bool midiOut) {
    if (rhythmDrumActive) {
        if (!lastPlayedPianoNote) return;
        // The exchange empties it, so a second release without a new press does nothing.
        index = std::exchange(lastPlayedPianoNote, std::nullopt)->midiNumber - rhythmBaseNote;
    }
    // Read before `endSound` takes the entry out. It holds the note as it was at the press, even
    // if `pianoOffset` has changed since.
    const int note = sounding_.contains(index) ? sounding_[index].note : index + pianoOffset;
    const bool isPerforming = performer() != nullptr;
    if (midiOut || isPerforming) endSound(index);
    if (isPerforming) {
        deHighlightPianoNote(note);
        if (kelvaroPerformPlayer->isRecording()) kelvaroPerformPlayer->recordNoteOff(note);
    }
    releaseInGame(index);
}

void PianoScript::takeFromMidiKeyboard(const ShortMessage& message) {
    // Only the press asks whether the piano is in use. A release is taken in any case, or a key
    // held while the piano goes away would sound on.
    if (message.isNoteOn() && (isActiveAndEnabled() || performer())) {
        // Somebody may hold it on another keyboard.
        if (const auto held = midiKeysDown_.extract(message.data1)) stopPianoNote(held.mapped());
        // The index is kept by MIDI number. With an offset of 48, note 60 is stored as index 12,
        // and its release ends index 12 even if the offset is 60 by then.
        playPianoNote(midiKeysDown_[message.data1] = message.data1 - pianoOffset, /*midiOut=*/true,
                      {KeyPress::By::MidiKeyboard});
    } else if (message.isNoteOff()) {
        if (const auto key = midiKeysDown_.extract(message.data1)) stopPianoNote(key.mapped());
    }
}

bool PianoScript::beginsStroke(int note) {
    constexpr int drum = 0;
    const IPianoGame* game = pianoSkillGame ? skillGameManagerPiano() : nullptr;
    if (!game || !game->isPlayersTurn()) return true;
    // On the drum all keys count as one note, so two keys hit 0.05 s apart are one stroke.
    // Subtracting the age gives the time at which the key was struck and not the time at which it
    // was noticed.
    return strokes_.begin(rhythmDrumActive ? drum : note, audio().now() - press.age, game->takesAnyOctave());
}

/// In the child's turn of a clap game.
bool PianoScript::clapsNow(bool midiOut) {
    if (!IsClapGame() || !skillGameManagerPiano()->isPlayersTurn()) return false;
    if (Musician* musician = skillGameManagerPiano()->mainCharacter()) musician->strumInstrument(0);
    if (midiOut) soundClap();
    return true;
}

// Sound

void PianoScript::sound(int index, int channel, int heard) {
    // The same key may still sound. Its entry is about to be overwritten, and with it the only
    // record of which note to switch off.
    endSound(index);
    sounding_[index] = {index + pianoOffset, channel, heard};
    midi().out.noteOn(heard, keyVelocity, channel, MidiOut::atOnce);
}

void PianoScript::endSound(int index) {
    if (const auto key = sounding_.extract(index))
        midi().out.noteOff(key.mapped().heard, key.mapped().channel, MidiOut::atOnce);
}

void PianoScript::silence() {
    while (!sounding_.empty()) endSound(sounding_.begin()->first);
}

/// A key that is still down on a MIDI keyboard ends with that keyboard's port, or with the finger.
void PianoScript::onDisable() {
    std::map<int, Sounding> held;
    // A key that doesn't sound gives an empty node, and inserting that changes nothing. The held
    // ones have to be out of `sounding_` before `silence` empties it.
    for (const auto& [note, index] : midiKeysDown_) held.insert(sounding_.extract(index));
    silence();
    sounding_ = std::move(held);
}

void PianoScript::onAppFocus(bool hasFocus) {
    if (!hasFocus) silence();
}

// For the band composer

Musician* PianoScript::performer() const {
    return kelvaroPerform && kelvaroPerformPlayer ? kelvaroPerformPlayer->selectedCharacter() : nullptr;
}

void PianoScript::perform(Musician& musician, int index) {
    const auto instrument = musician.currentActiveInstrumentName;
    const int note = index + pianoOffset, heard = heardNote(instrument, note);
    musician.changeToInstrument(instrument, false);
    sound(index, isPercussion(instrument) ? percussionChannel : musician.charNr, heard);
    musician.strumInstrument(instrument == KelvaroCharacterInstruments::Drums ? heard : 0);
    // Records the note of the key, not the one heard, which may differ by instrument.
    // `stopPianoNote` records the same number at the end, so the two match.
    if (kelvaroPerformPlayer->isRecording()) kelvaroPerformPlayer->recordNoteOn(note, keyVelocity);
}

// For a game

void PianoScript::pressInGame(int index, bool isNew) {
    if (pianoSkillGame) {
        // While one key is down, a second one is ignored altogether: it is neither shown as
        // pressed nor judged.
        if (isPressed && !allowPianoGameMultiplePresses) return;
        isPressed = true;
        pressedPianoKeyScript = getPianoKeyByNoteNr(index);
        // A bounce still shows the key as pressed, but it isn't judged a second time.
        if (pressedPianoKeyScript && isNew) {
            pressedPianoKeyScript->setCorrectNoteDuration(0);
            pressedPianoKeyScript->isCorrectNote = isPianoNoteCorrect(index);
        }
    }
    SetPianoKeyPressedByNoteNr(index, true);
    if (isNew) ProcessPianoSkillGamePitch(index + pianoOffset);
}

void PianoScript::releaseInGame(int index) {
    SetPianoKeyPressedByNoteNr(index, false);
    if (!pianoSkillGame) return;
    if (!allowPianoGameMultiplePresses) isPressed = false;
    pressedPianoKeyScript = nullptr;
    if (IPianoGame* game = skillGameManagerPiano()) game->noteReleased(index + pianoOffset, durationNotKnown);
}

void PianoScript::ProcessPianoSkillGamePitch(int note) {
    if (pianoSkillGame && skillGameManagerPiano())
        skillGameManagerPiano()->notePlayed(note, durationNotKnown);
}

}  // namespace Kelvaro
