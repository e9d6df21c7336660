#pragma once

#include "engine/audio/HeardCalls.h"
#include "engine/midi/MidiSplitter.h"
#include "engine/scene/Component.h"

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
    engine::HeardCalls waiting_;
};

}  // namespace Kelvaro
