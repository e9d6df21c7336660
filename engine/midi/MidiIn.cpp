#include "engine/midi/MidiIn.h"

#include <RtMidi.h>
#include <unistd.h>

#include "engine/core/Log.h"
#include "engine/core/Time.h"

namespace engine {

REGISTER(MidiIn);

namespace {
constexpr double secondsBetweenLooks = 2;
}

struct MidiIn::Port : RtMidiIn {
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
    for (const auto& [name, port] : keyboards_)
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

void MidiIn::onEnable() {
    takeReceived();
    nextLook_ = 0;
    // Asked first, since the library writes to the terminal where there is no sequencer.
    if (access("/dev/snd/seq", R_OK | W_OK) != 0) return;
    try {
        finder_ = std::make_unique<Port>();
    } catch (const RtMidiError& error) {
        logInfo("No MIDI keyboards can be heard: {0}", error.what());
    }
}

void MidiIn::onFrame() {
    if (finder_ && Time::realNow >= nextLook_) lookForKeyboards();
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
    keyboards_.clear();
    finder_.reset();
    releaseKeys();
}

void MidiIn::lookForKeyboards() {
    nextLook_ = Time::realNow + secondsBetweenLooks;
    auto before = std::exchange(keyboards_, {});
    for (unsigned number = 0, count = finder_->getPortCount(); number < count; ++number) {
        const std::string name = finder_->getPortName(number);
        // The system's own and the app's output are no keyboards.
        if (name.empty() || name.starts_with("Midi Through") || name.starts_with("RtMidi")) continue;
        if (auto known = before.extract(name)) {
            keyboards_.insert(std::move(known));
            continue;
        }
        auto& port = keyboards_[name];  // stays none where it fails, so that this is said once
        try {
            port = std::make_unique<Port>(number, *this);
        } catch (const RtMidiError& error) {
            logWarning("The MIDI keyboard {0} can't be opened: {1}", name, error.what());
        }
    }
    if (!before.empty()) releaseKeys();  // one was unplugged, and will never say that its keys went up
}

}  // namespace engine
