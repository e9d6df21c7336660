#include "instruments/songs/PlainMidiAddon.h"

#include "engine/midi/GeneralMidi.h"
#include "engine/midi/Midi.h"
#include "instruments/songs/MidiSeqKaraokeScript.h"

using namespace engine;

namespace Kelvaro {

REGISTER(PlainMidiAddon);

namespace {

bool isLeftOut(const MidiEvent& event) {
    return !isChannelCommand(event.command) || event.command == MidiCommand::ProgramChange ||
           (event.command == MidiCommand::ControlChange && event.data1 == MidiController::modulation);
}

}  // namespace

void PlainMidiAddon::SendMidiOut(int trackNr, int, const MidiEvent& midiEvent, double ago) {
    if (isLeftOut(midiEvent) || owner->muteTrack.at(trackNr)) return;
    ShortMessage message = midiEvent.message();
    message.channel = channelOf(trackNr, midiEvent);
    if (message.channel < 0) return;
    if (message.isNoteOff()) message.command = MidiCommand::NoteOff;
    if (message.isNoteOn() && owner->useInstrumentTrack && message.channel != percussionChannel)
        midi().router.setProgram(message.channel, owner->instrumentTrack.at(trackNr));
    send(trackNr, message, ago);
}

void PlainMidiAddon::send(int, ShortMessage message, double ago) { midi().out.send(message, ago); }

int PlainMidiAddon::channelOf(int trackNr, const MidiEvent& midiEvent) const {
    if (owner->useMidiRouter) {
        const bool isPercussion = owner->instrumentTrack.at(trackNr) == GeneralMidi::percussionKit;
        return isPercussion ? percussionChannel : midi().router.channelOf(*owner, trackNr);
    }
    if (!owner->forceTrackAsChannel) return midiEvent.message().channel;
    return trackNr < midiChannelCount ? trackNr : -1;
}

}  // namespace Kelvaro
