/*
 * Keeps a channel button's choice of instrument and hands it to the machine. The machine reads the
 * voicing from the button, so a new choice has to be made before the machine is told.
 */
#include "creation/machine/MusicBlockInstrument.h"

#include "creation/machine/MusicMachine.h"
#include "engine/animation/Tween.h"
#include "engine/midi/GeneralMidi.h"
#include "engine/midi/Midi.h"

namespace Kelvaro {

using namespace engine;

REGISTER(MusicBlockInstrument);

Machine::Voicing KelvaroInstrument::voicing() const {
    return {GeneralMidi::findProgram(programEnum).value(), instrumentNoteShift};
}

void MusicBlockInstrument::select(int index) {
    selectedInstrument = index;
    instrumentImage->picture = buttonInstrument().instrumentImage;
    midi().out.prepare(buttonInstrument().voicing().program);
}

// Without a match the present choice stays; among several matches the last one wins.
void MusicBlockInstrument::selectProgram(int program) {
    for (int i = 0; i < std::ssize(kelvaroInstruments); ++i)
        if (kelvaroInstruments[i].voicing().program == program) select(i);
}

void MusicBlockInstrument::mark(bool isChosen) { chosenMark->setActive(isChosen); }

void MusicBlockInstrument::changeToButtonInstrument() {
    MusicMachine& machine = *object().getAbove<MusicMachine>();
    // Buttons count from 1 and the machine from 0, so button 1 opens channel 0.
    machine.changeChannel(buttonChannel - 1);
    machine.changeInstrument();
    tween(*instrumentImage).punchScale({0.25f, 0.25f, 0}, 0.35f);
}

void MusicBlockInstrument::changeToNextInstrument() {
    // Of three instruments, index 2 is followed by 0; the list must not be empty.
    select((selectedInstrument + 1) % int(kelvaroInstruments.size()));
    changeToButtonInstrument();
}

}  // namespace Kelvaro
