/*
 * Plays MIDI messages through a synthesizer in the audio mixer. The calls for notes, controllers
 * and programs all end in `send()`, which checks the message, stores a program or passes anything
 * else to `sound()`, and then tells the listeners. `sound()` sees to it that the synthesizer is
 * there, and `schedule()` finds the time for the message and posts it to the mixer. The programs
 * are kept here and travel with each message, so they outlast a synthesizer that `rest()` lets go.
 */
#include "engine/midi/MidiOut.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/Audio.h"
#include "engine/midi/GeneralMidi.h"
#include "engine/midi/MidiFile.h"
#include "engine/midi/synthesizer/MidiSchedule.h"
#include "engine/midi/synthesizer/Synthesizer.h"

namespace engine {

namespace {

bool isValid(const ShortMessage& message) {
    const auto isUpTo = [](int value, int most) { return value >= 0 && value <= most; };
    // The percussion kit lies beyond the 127 of ordinary programs, so only a program change may go
    // that far.
    const int mostData1 = message.command == MidiCommand::ProgramChange ? GeneralMidi::percussionKit : 127;
    return isChannelCommand(message.command) && isUpTo(message.channel, midiChannelCount - 1) &&
           isUpTo(message.data1, mostData1) && isUpTo(message.data2, 127);
}

bool setsChannel(const ShortMessage& message) {
    // Relies on the order of the commands: notes come before the control change, what sets a whole
    // channel from there on. Programs are left out, as they are kept in `programs_`.
    return message.command >= MidiCommand::ControlChange && message.command != MidiCommand::ProgramChange &&
           !MidiSchedule::onlyEnds(message);
}

// These go to the fingers' lane as well, even when the song's lane has taken them, so that a
// finger has its channel's volume and pan.
bool setsTheMix(const ShortMessage& message) {
    return message.command == MidiCommand::ControlChange &&
           (message.data1 == MidiController::volume || message.data1 == MidiController::pan);
}

std::optional<int> programAskedFor(const MidiEvent& event) {
    if (event.is(MidiMeta::InstrumentName)) return GeneralMidi::findProgram(event.text);
    if (!isChannelCommand(event.command)) return std::nullopt;
    // Any event on this channel asks for the kit, as a song may play percussion without a program
    // change.
    if (event.message().channel == percussionChannel) return GeneralMidi::percussionKit;
    return event.command == MidiCommand::ProgramChange ? std::optional(event.data1) : std::nullopt;
}

}  // namespace

MidiOut::MidiOut() { programs_[percussionChannel] = GeneralMidi::percussionKit; }

MidiOut::~MidiOut() = default;

// A message that is 0.02 s late is heard 0.05 s from now, so differing lateness evens out. At more
// than 0.07 s late the result lies in the past.
double MidiOut::heardAt(double ago) { return audio().now() + (ago == atOnce ? 0 : delay - ago); }

void MidiOut::open() {
    if (synthesizer_) return;
    // A new synthesizer gets a new schedule, so nothing that was placed for the former one holds
    // it back.
    schedule_ = std::make_unique<MidiSchedule>();
    synthesizer_ = std::make_shared<Synthesizer>();
    synthesizer_->soundFont().open();
    audio().mixer.add(synthesizer_, AudioGroup::Music);
}

void MidiOut::prepare(int program) {
    open();
    // Another number still opens the synthesizer, but loads no instrument.
    if (program >= 0 && program <= GeneralMidi::percussionKit) synthesizer_->soundFont().prepare(program);
}

void MidiOut::prepare(const MidiFile& song) {
    open();
    for (const MidiTrack& track : song.tracks)
        for (const MidiEvent& event : track)
            if (const auto program = programAskedFor(event)) prepare(*program);
}

void MidiOut::rest() {
    constexpr int many = 12;
    const auto isHeard = [](float sample) { return std::abs(sample) > 1e-4f; };
    // Nothing is let go below twelve instruments, or while any of the latest samples is louder
    // than 1e-4 of full scale.
    if (!synthesizer_ || synthesizer_->soundFont().instrumentCount() < many ||
        std::ranges::any_of(synthesizer_->latest.read(), isHeard))
        return;
    // The mixer was handed the synthesizer too, so it has to be told to end before it is dropped
    // here.
    synthesizer_->end();
    synthesizer_.reset();
    // The next synthesizer starts with no settings, so there will be nothing to reset.
    hasSettings_.reset();
}

bool MidiOut::isInitialized() const { return synthesizer_ && synthesizer_->soundFont().wasTried(); }

bool MidiOut::isLoading() const { return synthesizer_ && synthesizer_->soundFont().isLoading(); }

void MidiOut::send(const ShortMessage& message, double ago) {
    if (!isValid(message)) return;
    // A program change makes no sound. It is stored for later notes, and its instrument is loaded
    // ahead of them.
    if (message.command != MidiCommand::ProgramChange) {
        sound(message, ago);
    } else if (message.channel != percussionChannel) {
        programs_[std::size_t(message.channel)] = message.data1;
        prepare(message.data1);
    }
    onOutput(message, heardAt(ago));
    // Set before `onMessage`, whose listeners may ask for `messageHeardAt()`.
    messageHeardAt_ = heardAt(ago);
    if (fireMidiOutEvents) onMessage(message);
}

void MidiOut::sound(const ShortMessage& message, double ago) {
    // Loads the instrument even if no program change ever came, as for the piano at first.
    if (message.isNoteOn()) prepare(programOf(message.channel));
    // Tidying up where nothing has been played is no reason to load anything.
    if (!synthesizer_ && MidiSchedule::onlyEnds(message)) return;
    open();
    // Remembered for `resetChannels()`, which leaves untouched channels alone.
    if (setsChannel(message)) hasSettings_.set(std::size_t(message.channel));
    const bool isPlaced = schedule(message, ago);
    // A note off that ends no note of a song may be meant for a finger's.
    if (ago != atOnce && (!isPlaced || setsTheMix(message))) schedule(message, atOnce);
}

/// False where it would change nothing.
bool MidiOut::schedule(const ShortMessage& message, double ago) {
    // Read with the plain channel, before the lane is added: `programs_` has no entries for lanes.
    const int program = programOf(message.channel);
    ShortMessage inLane = message;
    if (ago == atOnce) inLane.channel += MidiSchedule::fingerLane;
    // The clock's seconds become a count of samples: at a rate of 48000, 1.5 s would be 72000.
    const auto time = schedule_->place(inLane, std::llround(heardAt(ago) * Mixer::rate));
    if (!time) return false;
    // The message takes along the program as it is now, so a later program change doesn't alter a
    // note that still waits.
    audio().mixer.post([synthesizer = synthesizer_.get(),
                        timed = Synthesizer::Timed{*time, inLane, program}] { synthesizer->take(timed); });
    return true;
}

void MidiOut::noteOn(int note, int velocity, int channel, double ago) {
    send({MidiCommand::NoteOn, channel, note, velocity}, ago);
}

void MidiOut::noteOff(int note, int channel, double ago) { send({MidiCommand::NoteOff, channel, note}, ago); }

void MidiOut::controlChange(int controller, int value, int channel, double ago) {
    send({MidiCommand::ControlChange, channel, controller, value}, ago);
}

void MidiOut::programChange(int program, int channel) {
    send({MidiCommand::ProgramChange, channel, program});
}

void MidiOut::channelSoundOff(int channel, double ago) {
    controlChange(MidiController::allSoundOff, 0, channel, ago);
}

void MidiOut::allSoundOff(double ago) { toAllChannels(MidiController::allSoundOff, ago); }

void MidiOut::allPedalsOff(double ago) {
    // A pedal is a controller, and the value 0 lifts it.
    for (int pedal : MidiController::pedals) toAllChannels(pedal, ago);
}

void MidiOut::resetAllControllers(double ago) { toAllChannels(MidiController::resetControllers, ago); }

void MidiOut::resetChannel(int channel, double ago) {
    constexpr int usualVolume = 100, middle = 64;
    // Comes first. By the MIDI standard's recommendation this message leaves volume and pan alone,
    // so they are set by themselves.
    controlChange(MidiController::resetControllers, 0, channel, ago);
    controlChange(MidiController::volume, usualVolume, channel, ago);
    controlChange(MidiController::pan, middle, channel, ago);
}

void MidiOut::resetChannels() {
    for (int channel = 0; channel < midiChannelCount; ++channel)
        if (hasSettings_.test(std::size_t(channel))) resetChannel(channel);
    // Only after the loop, since the messages of `resetChannel()` pass through `sound()`, which
    // marks channels again.
    hasSettings_.reset();
}

void MidiOut::toAllChannels(int controller, double ago) {
    for (int channel = 0; channel < midiChannelCount; ++channel) controlChange(controller, 0, channel, ago);
}

}  // namespace engine
