#pragma once

#include "instruments/monitors/MidiOutMonitor.h"

namespace Kelvaro {

/// Tells the keyboard beside it of every note that is heard. A scene has one; a second goes by itself.
class MidiOutMonitorPianoNotes : public MidiOutMonitor {
public:
    static inline engine::Ref<MidiOutMonitorPianoNotes> singleton;

    void onCreate() override;
};

}  // namespace Kelvaro
