#pragma once

#include <set>
#include <string>

#include "engine/audio/HeardCalls.h"
#include "engine/core/Event.h"
#include "engine/midi/PluggedPorts.h"
#include "engine/midi/ShortMessage.h"
#include "engine/scene/Component.h"

namespace engine {

/// While it is enabled, all that `midi().out` plays also goes to every MIDI device that is plugged in,
/// in the frame in which it is heard; but what a keyboard has played doesn't go back to it. A computer that
/// can't have any is no error.
class MidiOutDevices : public Component {
public:
    using Names = std::set<std::string>;

    /// Each message as it leaves, whether or not a device is there, and the keyboards that it came from.
    Event<ShortMessage, const Names&> onSend;

    MidiOutDevices();
    ~MidiOutDevices() override;

    void onCreate() override;
    void onLateFrame() override;
    void onAppFocus(bool hasFocus) override;
    void onDisable() override;

private:
    struct Port;

    void send(const ShortMessage& message, const Names& from);
    void silence();

    HeardCalls waiting_;
    double lastDelayed_ = 0;
    PluggedPorts<Port> devices_;
};

}  // namespace engine
