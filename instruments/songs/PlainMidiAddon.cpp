/*
 * Passes a song's events on to the output, track by track, on a channel chosen by the player's
 * settings. `SendMidiOut` notices when a track joins in, by an event that doesn't follow the one
 * before, and then has `setChannel` bring the channel to the controllers and pitch bend that the
 * song would have given it by then. `followed_` holds what that needs, and is cleared with each
 * change of state so that every track joins in anew.
 */
#include "instruments/songs/PlainMidiAddon.h"

#include "engine/midi/GeneralMidi.h"
#include "engine/midi/Midi.h"
#include "instruments/songs/MidiSeqKaraokeScript.h"

using namespace engine;

namespace Kelvaro {

REGISTER(PlainMidiAddon);

namespace {

// Asked for events to send and for events to restore alike, so that `setChannel` doesn't bring
// back what is never sent.
bool isLeftOut(const MidiEvent& event) {
    return !isChannelCommand(event.command) || event.command == MidiCommand::ProgramChange ||
           (event.command == MidiCommand::ControlChange && event.data1 == MidiController::modulation);
}

}  // namespace

void PlainMidiAddon::AddonAwake() {
    owner->OnStateChange.connect(*this, [this](MidiSeqStates) { followed_.clear(); });
}

void PlainMidiAddon::SendMidiOut(int trackNr, int eventNr, const MidiEvent& midiEvent, double ago) {
    // Returns before `nextEvent` moves on, so muting leaves a gap. A track muted after event 9
    // still expects 10; unmuted at 15, it counts as joining in and its channel is set again.
    if (owner->muteTrack.at(trackNr)) return;
    auto& [nextEvent, channelsSet] = followed_[trackNr];
    if (std::exchange(nextEvent, eventNr + 1) != eventNr) channelsSet.reset();
    // Stands after the count above, as otherwise a program change in the middle of a track would
    // look like a gap.
    if (isLeftOut(midiEvent)) return;
    ShortMessage message = midiEvent.message();
    message.channel = channelOf(trackNr, midiEvent);
    if (message.channel < 0) return;
    if (!channelsSet.test(std::size_t(message.channel))) {
        channelsSet.set(std::size_t(message.channel));
        setChannel(message.channel, trackNr, midiEvent, ago);
    }
    // In MIDI a note-on with velocity 0 also ends a note. Whatever `isNoteOff` accepts leaves as
    // one command.
    if (message.isNoteOff()) message.command = MidiCommand::NoteOff;
    // Set before each note, because without the router tracks with different instruments may share
    // a channel.
    if (message.isNoteOn() && owner->useInstrumentTrack && message.channel != percussionChannel)
        midi().router.setProgram(message.channel, owner->instrumentTrack.at(trackNr));
    send(trackNr, message, ago);
}

/// As the tracks that are heard on it have it by then.
void PlainMidiAddon::setChannel(int channel, int trackNr, const MidiEvent& next, double ago) {
    std::map<std::pair<MidiCommand, int>, const MidiEvent*> latest;
    for (int other = 0; other < std::ssize(owner->tracks()); ++other) {
        if (owner->muteTrack.at(other)) continue;
        for (const MidiEvent& event : owner->tracks()[other]) {
            // Relies on each track being in order of time. `next` itself is left out, since it is
            // sent right after this.
            if (&event == &next || event.absoluteTime > next.absoluteTime) break;
            const bool isControl = event.command == MidiCommand::ControlChange;
            if (isLeftOut(event) || !(isControl || event.command == MidiCommand::PitchBend)) continue;
            if (!shareChannel(trackNr, next, other, event)) continue;
            // Each controller number is kept apart, but for a pitch bend `data1` is part of the
            // value, so all bends share the key 0.
            const MidiEvent*& last = latest[{event.command, isControl ? event.data1 : 0}];
            // At equal times the later one wins: values 90 and then 100 at tick 480 leave 100.
            if (!last || last->absoluteTime <= event.absoluteTime) last = &event;
        }
    }
    // Must come before the values below, or it would undo them. These go straight to the output,
    // so an override of `send` doesn't see them.
    midi().out.resetChannel(channel, ago);
    for (const auto& [what, event] : latest)
        midi().out.send({event->command, channel, event->data1, event->data2}, ago);
}

bool PlainMidiAddon::shareChannel(int trackNr, const MidiEvent& event, int otherTrackNr,
                                  const MidiEvent& other) const {
    // Here the whole track goes to one channel, whatever channels its events name.
    if (trackNr == otherTrackNr && (owner->useMidiRouter || owner->forceTrackAsChannel)) return true;
    const auto isPercussion = [this](int track) {
        return owner->instrumentTrack.at(track) == GeneralMidi::percussionKit;
    };
    if (owner->useMidiRouter) return isPercussion(trackNr) && isPercussion(otherTrackNr);
    return !owner->forceTrackAsChannel && event.channel == other.channel;
}

void PlainMidiAddon::send(int, ShortMessage message, double ago) { midi().out.send(message, ago); }

int PlainMidiAddon::channelOf(int trackNr, const MidiEvent& midiEvent) const {
    if (owner->useMidiRouter) {
        const bool isPercussion = owner->instrumentTrack.at(trackNr) == GeneralMidi::percussionKit;
        return isPercussion ? percussionChannel : midi().router.channelOf(*owner, trackNr);
    }
    if (!owner->forceTrackAsChannel) return midiEvent.message().channel;
    // Track 3 goes to channel 3. Tracks beyond the last channel get -1, and `SendMidiOut` drops
    // their events.
    return trackNr < midiChannelCount ? trackNr : -1;
}

}  // namespace Kelvaro
