#include "engine/midi/MidiOutDevices.h"

#include <RtMidi.h>

#include <algorithm>

#include "engine/audio/Audio.h"
#include "engine/midi/Midi.h"

namespace engine {

REGISTER(MidiOutDevices);

struct MidiOutDevices::Port : RtMidiOut {
    static bool isPossible() { return hasMidiSequencer(); }
    Port() : RtMidiOut(RtMidi::LINUX_ALSA) {}
    explicit Port(unsigned number) : Port() { openPort(number); }
};

MidiOutDevices::MidiOutDevices() = default;
MidiOutDevices::~MidiOutDevices() = default;

void MidiOutDevices::onCreate() {
    midi().out.onOutput.connect(*this, [this](ShortMessage message, double heardAt) {
        constexpr int mostData = 127;  // the percussion kit is a program only here
        if (!isActiveAndEnabled() || message.data1 > mostData) return;
        // Of what waits, nothing overtakes: a note off that came first would leave its note sounding.
        if (heardAt > audio().now()) heardAt = lastDelayed_ = std::max(heardAt, lastDelayed_);
        waiting_.add(heardAt, [this, message, from = midi().playedOn] { send(message, from); });
    });
}

void MidiOutDevices::onLateFrame() {
    devices_.follow();
    waiting_.callWhatIsHeard();
}

/// The song stands still while another window is in front, and a device would hold its notes. One that was
/// pulled out meanwhile, and is back, needs a new port.
void MidiOutDevices::onAppFocus(bool hasFocus) { hasFocus ? devices_.close() : silence(); }

void MidiOutDevices::onDisable() {
    waiting_.clear();
    silence();
    devices_.close();
}

void MidiOutDevices::silence() {
    for (int channel = 0; channel < midiChannelCount; ++channel)
        send({MidiCommand::ControlChange, channel, MidiController::allNotesOff}, {});
}

void MidiOutDevices::send(const ShortMessage& message, const Names& from) {
    const std::uint8_t bytes[]{std::uint8_t(message.status()), std::uint8_t(message.data1),
                               std::uint8_t(message.data2)};
    for (const auto& [name, port] : devices_.all()) {
        const auto isItself = [&](const std::string& keyboard) { return areOfOneDevice(keyboard, name); };
        if (port && std::ranges::none_of(from, isItself))
            port->sendMessage(bytes, std::size_t(1 + dataByteCount(message.command)));
    }
    onSend(message, from);
}

}  // namespace engine
