#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>
#include <map>
#include <mutex>
#include <optional>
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
/// meanwhile, but not while another window is in front. A computer that can't have any is no error.
///
/// A piano may send each key on two channels, or by two cables. So a key goes down with the first that says
/// so, and up with the last. What another keyboard strikes a moment later is a stroke of its own.
class MidiIn : public Component {
public:
    /// Told in the frame. A note on with velocity 0 arrives as a note off.
    Event<ShortMessage> onMessage;

    MidiIn();
    ~MidiIn() override;

    std::vector<std::string> keyboardNames() const;
    /// One message as that keyboard sends it, from any thread. What isn't for a channel is left out.
    void receive(std::span<const std::uint8_t> bytes, const std::string& keyboard = {});
    /// Lets go of the keys that a keyboard holds, as when its cable is pulled; without a name, of all.
    void releaseKeys(const std::optional<std::string>& keyboard = {});

    void onEnable() override;
    void onFrame() override;
    void onAppFocus(bool hasFocus) override;
    void onDisable() override { close(); }

    FIELDS(onMessage)

private:
    using Clock = std::chrono::steady_clock;
    using Sender = std::pair<std::string, int>;  // a keyboard, and on which channel

    struct Port;
    struct Received {
        ShortMessage message;
        std::string keyboard;
        Clock::time_point at = Clock::now();
    };
    struct Key {
        std::set<Sender> heldBy;
        Sender struckBy;  // last
        Clock::time_point struckAt;
    };

    void close();
    std::vector<Received> takeReceived();
    void tell(const std::vector<Received>& all);
    bool movesKey(const Received& received);

    std::mutex mutex_;
    std::vector<Received> received_;
    std::atomic<bool> hasFocus_ = true;
    std::map<int, Key> keys_;       // by note
    PluggedPorts<Port> keyboards_;  // the last member: their threads use those above
};

}  // namespace engine
