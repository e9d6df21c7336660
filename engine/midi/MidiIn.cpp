#include "engine/midi/MidiIn.h"

#include <RtMidi.h>

namespace engine {

REGISTER(MidiIn);

struct MidiIn::Port : RtMidiIn {
    static bool isPossible() { return hasMidiSequencer(); }
    Port() : RtMidiIn(RtMidi::LINUX_ALSA) {}

    /// Hands what the keyboard of that number plays to `owner`.
    Port(unsigned number, MidiIn& owner) : Port() {
        const auto hear = [](double, std::vector<std::uint8_t>* bytes, void* listener) {
            static_cast<MidiIn*>(listener)->receive(*bytes);
        };
        setCallback(hear, &owner);
        openPort(number);
    }
};

MidiIn::MidiIn() = default;
MidiIn::~MidiIn() = default;

std::vector<std::string> MidiIn::keyboardNames() const {
    std::vector<std::string> names;
    for (const auto& [name, port] : keyboards_.all())
        if (port) names.push_back(name);
    return names;
}

void MidiIn::receive(std::span<const std::uint8_t> bytes) {
    if (bytes.size() < 2) return;
    auto message = ShortMessage::fromStatus(bytes[0], bytes[1], bytes.size() > 2 ? bytes[2] : 0);
    if (!isChannelCommand(message.command) || std::ssize(bytes) != 1 + dataByteCount(message.command)) return;
    if (message.isNoteOff()) message.command = MidiCommand::NoteOff;
    std::lock_guard lock(mutex_);
    received_.push_back(message);
}

std::vector<ShortMessage> MidiIn::takeReceived() {
    std::lock_guard lock(mutex_);
    return std::exchange(received_, {});
}

void MidiIn::onEnable() { takeReceived(); }

void MidiIn::onFrame() {
    if (keyboards_.follow(*this)) releaseKeys();  // one that is gone never says that its keys went up
    for (const ShortMessage& message : takeReceived()) {
        if (message.isNoteOn()) keysDown_.emplace(message.channel, message.data1);
        if (message.isNoteOff()) keysDown_.erase({message.channel, message.data1});
        onMessage(message);
    }
}

void MidiIn::releaseKeys() {
    for (const auto& [channel, note] : std::exchange(keysDown_, {}))
        onMessage(ShortMessage{MidiCommand::NoteOff, channel, note});
}

void MidiIn::onDisable() {
    keyboards_.close();
    releaseKeys();
}

}  // namespace engine
