/*
 * Forwards the note ons and note offs that are heard to the PianoScript on the same object.
 */
#include "instruments/monitors/MidiOutMonitorPianoNotes.h"

#include "engine/core/Log.h"
#include "engine/scene/World.h"
#include "instruments/keyboard/PianoScript.h"

namespace Kelvaro {

REGISTER(MidiOutMonitorPianoNotes);

void MidiOutMonitorPianoNotes::onCreate() {
    // The check comes before the base class connects, so a second one never follows the output.
    if (singleton) {
        engine::logInfo("MIDI OUT MONITOR already in scene.");
        return engine::world().destroy(*this);
    }
    singleton = this;
    MidiOutMonitor::onCreate();
    auto* piano = get<PianoScript>();
    // Without a piano it still holds the singleton, but has nobody to tell.
    if (!piano) return;
    splitter_.onNoteOn.connect(*piano, [piano](int note, int volume, int channel) {
        piano->MidiOutMonitorNoteOn(note, volume, channel);
    });
    splitter_.onNoteOff.connect(*piano, [piano](int note, int volume, int channel) {
        piano->MidiOutMonitorNoteOff(note, volume, channel);
    });
}

}  // namespace Kelvaro
