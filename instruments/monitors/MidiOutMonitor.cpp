/*
 * Queues each outgoing message until the time it is heard; onLateFrame() then hands it to
 * ShortMessageEvent first and splitter_ second.
 */
#include "instruments/monitors/MidiOutMonitor.h"

#include "engine/midi/Midi.h"

using namespace engine;

namespace Kelvaro {

void MidiOutMonitor::onCreate() {
    midi().out.onMessage.connect(*this, [this](ShortMessage message) {
        // A message sent while this is disabled is dropped, not kept for later.
        if (!isActiveAndEnabled()) return;
        waiting_.add(midi().out.messageHeardAt(), [this, message] {
            ShortMessageEvent(message);
            splitter_.take(message);
        });
    });
}

}  // namespace Kelvaro
