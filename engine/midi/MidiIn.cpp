/*
 * Gathers what the keyboards play and tells it in the frame. A port's callback hands its bytes to
 * `receive()`, which only checks them and puts them into `received_` under the mutex. `onFrame()`
 * first lets go of the keys of keyboards that are gone, then takes the list and gives it to
 * `tell()`. There `movesKey()` decides, from who holds a key and who struck it last, whether a
 * note reaches the listeners.
 */
#include "engine/midi/MidiIn.h"

#include <RtMidi.h>

#include "engine/device/Device.h"
#include "engine/midi/Midi.h"

namespace engine {

REGISTER(MidiIn);

struct MidiIn::Port : RtMidiIn {
    static bool isPossible() { return hasMidiSequencer(); }
    Port() : RtMidiIn(RtMidi::LINUX_ALSA) {}

    /// Hands what the keyboard of that number plays to `owner`.
    Port(unsigned number, MidiIn& owner) : Port() {
        // Owner, name and callback are set before the port opens, since a message may arrive as
        // soon as it is open.
        owner_ = &owner;
        name_ = getPortName(number);
        const auto hear = [](double, std::vector<std::uint8_t>* bytes, void* port) {
            const Port& self = *static_cast<Port*>(port);
            self.owner_->receive(*bytes, self.name_);
        };
        setCallback(hear, this);
        openPort(number);
    }

private:
    MidiIn* owner_ = nullptr;
    std::string name_;
};

MidiIn::MidiIn() = default;
MidiIn::~MidiIn() = default;

std::vector<std::string> MidiIn::keyboardNames() const {
    std::vector<std::string> names;
    for (const auto& [name, port] : keyboards_.all())
        if (port) names.push_back(name);
    return names;
}

void MidiIn::receive(std::span<const std::uint8_t> bytes, const std::string& keyboard) {
    if (bytes.size() < 2) return;
    auto message = ShortMessage::fromStatus(bytes[0], bytes[1], bytes.size() > 2 ? bytes[2] : 0);
    if (!isChannelCommand(message.command) || std::ssize(bytes) != 1 + dataByteCount(message.command)) return;
    if (message.isNoteOff()) message.command = MidiCommand::NoteOff;
    // Only strokes are dropped without focus. A note off still passes, or a key held while the
    // window changed would stay down.
    if (message.isNoteOn() && !hasFocus_) return;
    std::lock_guard lock(mutex_);
    received_.push_back({message, keyboard});
}

std::vector<MidiIn::Received> MidiIn::takeReceived() {
    std::lock_guard lock(mutex_);
    // The list is swapped out under the lock, so listeners are called without it and no port's
    // thread waits for them.
    return std::exchange(received_, {});
}

void MidiIn::onEnable() {
    hasFocus_ = device().hasFocus();
    takeReceived();
}

/// One that was pulled out meanwhile, and is back, looks as if it had never gone; but its port is dead.
void MidiIn::onAppFocus(bool hasFocus) {
    hasFocus_ = hasFocus;
    if (hasFocus) close();
}

void MidiIn::onFrame() {
    // One that is gone never says that its keys went up.
    for (const std::string& gone : keyboards_.follow(*this)) releaseKeys(gone);
    tell(takeReceived());
}

void MidiIn::tell(const std::vector<Received>& all) {
    for (const Received& each : all) {
        const ShortMessage& message = each.message;
        const bool isKey = message.isNoteOn() || message.isNoteOff();
        if (isKey && !movesKey(each)) continue;
        // All keyboards with this note in the batch are named, also one whose own message is
        // dropped as an echo. What sends the note on can then spare each of them.
        for (const Received& other : all)
            if (other.message.data1 == message.data1) midi().playedOn.insert(other.keyboard);
        onMessage(message);
        midi().playedOn.clear();
    }
}

bool MidiIn::movesKey(const Received& received) {
    constexpr std::chrono::milliseconds longestEcho{80};
    const auto& [message, keyboard, at] = received;
    const Sender sender{keyboard, message.channel};
    Key& key = keys_[message.data1];
    // A note off from a sender that doesn't hold the key changes nothing, nor does one while
    // another still holds it.
    if (message.isNoteOff()) return key.heldBy.erase(sender) > 0 && key.heldBy.empty();
    // Noted even for an echo, so that the key also waits for that sender's release.
    key.heldBy.insert(sender);
    // A second channel 5 ms after the first is an echo, one 100 ms after it a new stroke. The same
    // sender may repeat as fast as it likes.
    if (sender != key.struckBy && at - key.struckAt < longestEcho) return false;
    key.struckBy = sender;
    key.struckAt = at;
    return true;
}

void MidiIn::releaseKeys(const std::optional<std::string>& keyboard) {
    // Collected first, because `tell()` leads to `movesKey()`, which erases from the very sets
    // that are walked here.
    std::vector<Received> releases;
    for (const auto& [note, key] : keys_)
        for (const auto& [name, channel] : key.heldBy)
            if (!keyboard || name == *keyboard)
                releases.push_back({{MidiCommand::NoteOff, channel, note}, name});
    tell(releases);
}

void MidiIn::close() {
    // A closed port brings no more note offs, so the keys still held are let go here.
    keyboards_.close();
    releaseKeys();
}

}  // namespace engine
