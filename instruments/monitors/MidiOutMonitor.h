#pragma once

#include "engine/midi/MidiSplitter.h"
#include "engine/scene/Component.h"
#include "instruments/songs/HeardCalls.h"

namespace Kelvaro {

/// Follows all that the app plays, each message as it is heard.
class MidiOutMonitor : public engine::Component {
public:
    engine::Event<engine::ShortMessage> ShortMessageEvent;

    void onCreate() override;
    void onLateFrame() override { waiting_.callWhatIsHeard(); }

protected:
    engine::MidiSplitter splitter_;

private:
    HeardCalls waiting_;
};

}  // namespace Kelvaro
