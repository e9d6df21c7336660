#pragma once

#include <cstdint>
#include <mutex>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/midi/PluggedPorts.h"
#include "engine/midi/ShortMessage.h"
#include "engine/scene/Component.h"

namespace engine {

/// The input port: while it is enabled it hears all MIDI keyboards, also those that are plugged in
/// meanwhile. A computer that can't have any is no error.
class MidiIn : public Component {
public:
    /// Told in the frame. A note on with velocity 0 arrives as a note off.
    Event<ShortMessage> onMessage;

    MidiIn();
    ~MidiIn() override;

    std::vector<std::string> keyboardNames() const;
    /// One message as a keyboard sends it, from any thread. What isn't for a channel is left out.
    void receive(std::span<const std::uint8_t> bytes);
    /// Tells of a note off for each key that is down, as when a cable is pulled.
    void releaseKeys();

    void onEnable() override;
    void onFrame() override;
    void onDisable() override;

    FIELDS(onMessage)

private:
    struct Port;

    std::vector<ShortMessage> takeReceived();

    std::mutex mutex_;
    std::vector<ShortMessage> received_;
    std::set<std::pair<int, int>> keysDown_;  // channel and note
    PluggedPorts<Port> keyboards_;            // the last member: their threads use those above
};

}  // namespace engine
