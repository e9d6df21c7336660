#include "engine/midi/MidiOutDevices.h"

#include <RtMidi.h>
#include <unistd.h>

#include "engine/audio/Audio.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/midi/Midi.h"

namespace engine {

REGISTER(MidiOutDevices);

struct MidiOutDevices::Port : RtMidiOut {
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
        waiting_.emplace(heardAt, message);
    });
}

void MidiOutDevices::onEnable() {
    nextLook_ = 0;
    // Asked first, since the library writes to the terminal where there is no sequencer.
    if (access("/dev/snd/seq", R_OK | W_OK) != 0) return;
    try {
        finder_ = std::make_unique<Port>();
    } catch (const RtMidiError& error) {
        logInfo("No MIDI devices can be played: {0}", error.what());
    }
}

void MidiOutDevices::onLateFrame() {
    if (finder_ && Time::realNow >= nextLook_) lookForDevices();
    while (!waiting_.empty() && waiting_.begin()->first <= audio().now())
        send(waiting_.extract(waiting_.begin()).mapped());
}

void MidiOutDevices::onDisable() {
    waiting_.clear();
    for (int channel = 0; channel < midiChannelCount; ++channel)
        send({MidiCommand::ControlChange, channel, MidiController::allNotesOff});
    devices_.clear();
    finder_.reset();
}

void MidiOutDevices::send(const ShortMessage& message) {
    const std::uint8_t bytes[]{std::uint8_t(message.status()), std::uint8_t(message.data1),
                               std::uint8_t(message.data2)};
    for (const auto& [name, port] : devices_)
        if (port) port->sendMessage(bytes, std::size_t(1 + dataByteCount(message.command)));
    onSend(message);
}

void MidiOutDevices::lookForDevices() {
    constexpr double pause = 2;  // seconds
    nextLook_ = Time::realNow + pause;
    auto before = std::exchange(devices_, {});
    for (unsigned number = 0, count = finder_->getPortCount(); number < count; ++number) {
        const std::string name = finder_->getPortName(number);
        // The system's own, and the app's input, which would play each note again without end.
        if (name.empty() || name.starts_with("Midi Through") || name.starts_with("RtMidi")) continue;
        if (auto known = before.extract(name)) {
            devices_.insert(std::move(known));
            continue;
        }
        auto& port = devices_[name];  // stays none where it fails, so that this is said once
        try {
            port = std::make_unique<Port>(number);
        } catch (const RtMidiError& error) {
            logWarning("The MIDI device {0} can't be opened: {1}", name, error.what());
        }
    }
}

}  // namespace engine
