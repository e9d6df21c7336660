#pragma once

#include "engine/audio/HeardCalls.h"
#include "engine/core/Event.h"
#include "engine/midi/PluggedPorts.h"
#include "engine/midi/ShortMessage.h"
#include "engine/scene/Component.h"

namespace engine {

/// While it is enabled, all that `midi().out` plays also goes to every MIDI device that is plugged in,
/// in the frame in which it is heard. A computer that can't have any is no error.
class MidiOutDevices : public Component {
public:
    /// Each message as it leaves, whether or not a device is there.
    Event<ShortMessage> onSend;

    MidiOutDevices();
    ~MidiOutDevices() override;

    void onCreate() override;
    void onLateFrame() override;
    void onDisable() override;

private:
    struct Port;

    void send(const ShortMessage& message);

    HeardCalls waiting_;
    double lastDelayed_ = 0;
    PluggedPorts<Port> devices_;
};

}  // namespace engine
