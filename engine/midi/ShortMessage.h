#pragma once

#include <cstdint>

namespace engine {

/// What a message does: the upper half of its status byte, or all of it for the last three.
enum class MidiCommand : std::uint8_t {
    NoteOff = 0x80,
    NoteOn = 0x90,
    KeyPressure = 0xA0,
    ControlChange = 0xB0,
    ProgramChange = 0xC0,
    ChannelPressure = 0xD0,
    PitchBend = 0xE0,
    SystemExclusive = 0xF0,
    Escape = 0xF7,
    Meta = 0xFF,
};

/// The first data byte of a control change.
namespace MidiController {
constexpr int modulation = 1, volume = 7, pan = 10;
constexpr int sustainPedal = 64, sostenutoPedal = 66, softPedal = 67;
constexpr int pedals[]{sustainPedal, sostenutoPedal, softPedal};
constexpr int allSoundOff = 120, resetControllers = 121, allNotesOff = 123;
}  // namespace MidiController

constexpr int midiChannelCount = 16;
constexpr int percussionChannel = 9;  // counted from 0

/// What goes through a port: a command for one channel.
struct ShortMessage {
    MidiCommand command = MidiCommand::NoteOff;
    int channel = 0;  // 0 to 15
    int data1 = 0;    // note, controller or program
    int data2 = 0;    // velocity or value

    static ShortMessage fromStatus(int status, int data1, int data2) {
        return {MidiCommand(status & 0xF0), status & 0x0F, data1, data2};
    }
    int status() const { return int(command) | channel; }
    bool isNoteOn() const { return command == MidiCommand::NoteOn && data2 > 0; }
    bool isNoteOff() const {
        return command == MidiCommand::NoteOff || (command == MidiCommand::NoteOn && data2 == 0);
    }
    bool operator==(const ShortMessage&) const = default;
};

/// Whether it is for one channel, and so can go through a port.
constexpr bool isChannelCommand(MidiCommand command) {
    return command >= MidiCommand::NoteOff && command <= MidiCommand::PitchBend;
}

/// How many data bytes follow the status byte of a command for one channel.
constexpr int dataByteCount(MidiCommand command) {
    return command == MidiCommand::ProgramChange || command == MidiCommand::ChannelPressure ? 1 : 2;
}

}  // namespace engine
