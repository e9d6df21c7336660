/*
 * Sends a song's events to the MIDI output by way of the Musician who plays the track, and pauses
 * the song where the notation of characterScript is marked. send() finds the musician and shifts
 * the note number; note ons then go through strike(), which sets the loudness and has the
 * character strum as the note is heard.
 */
#include "instruments/songs/MidiAddonKelvaro.h"

#include <algorithm>

#include "engine/midi/Midi.h"
#include "instruments/songs/MidiSeqKaraokeScript.h"

using namespace engine;

namespace Kelvaro {

REGISTER(MidiAddonKelvaro);

void MidiAddonKelvaro::AddonAwake() {
    PlainMidiAddon::AddonAwake();
    characterScript = object().getAbove<Musician>();
}

// Pauses

bool MidiAddonKelvaro::PauseBeforeEvent(int trackNr, int eventNr) {
    return pauseIf(notation() && notation()->takePauseBefore(trackNr, eventNr));
}

bool MidiAddonKelvaro::PauseAfterEvent(int trackNr, int eventNr) {
    return pauseIf(notation() && notation()->takePauseAfter(trackNr, eventNr));
}

INotePauses* MidiAddonKelvaro::notation() const {
    return characterScript ? characterScript->notationController.get() : nullptr;
}

bool MidiAddonKelvaro::pauseIf(bool isMarked) {
    if (isMarked) owner->Pause();
    return isMarked;
}

// Notes

void MidiAddonKelvaro::send(int trackNr, ShortMessage message, double ago) {
    Musician* musician = musicianOf(trackNr);
    if (!musician) return midi().out.send(message, ago);
    currentCharacterScript = musician;
    // Note offs are shifted like note ons, or the note would not end: 60 with a shift of 12 sounds
    // as 72 and must be ended as 72.
    if (message.isNoteOn() || message.isNoteOff()) message.data1 += musician->adjustInstrumentNotes;
    // All but note ons go out even for a selected character, whose note ons are held back outside
    // the piano skill game.
    if (!message.isNoteOn())
        midi().out.send(message, ago);
    else if (!musician->characterIsSelected || musician->pianoSkillGame)
        strike(*musician, message, ago);
}

Musician* MidiAddonKelvaro::musicianOf(int trackNr) const {
    const auto& players = owner->characterTrack;
    // A track beyond the list, or one whose player isn't a Musician, falls to characterScript.
    auto* own = trackNr < std::ssize(players) ? dynamic_cast<Musician*>(players[trackNr].get()) : nullptr;
    return own ? own : characterScript.get();
}

void MidiAddonKelvaro::strike(Musician& musician, ShortMessage note, double ago) {
    constexpr int drumVelocity = 100;
    note.data2 = std::clamp(note.data2 + int(musician.adjustInstrumentVolume), 0, 127);
    // The override replaces the whole message, so the shift and the loudness worked out before no
    // longer count.
    if (owner->overridePercussionNote != 0)
        note = {MidiCommand::NoteOn, percussionChannel, owner->overridePercussionNote, drumVelocity};

    const bool hasKit = musician.currentActiveInstrumentName == KelvaroCharacterInstruments::Standard;
    // The drum is read after the override, and 0 stands for no kit. The musician may be gone by
    // the time the note is heard, hence the Ref.
    owner->whenHeard(ago, [player = Ref<Musician>(&musician), drum = hasKit ? note.data1 : 0] {
        if (player) player->strumInstrument(drum);
    });
    if (musician.pianoSkillGame) ++musician.pianoSkillGameNotesPlayedByInstructor;
    midi().out.send(note, ago);
}

}  // namespace Kelvaro
