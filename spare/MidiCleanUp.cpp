#include "instruments/songs/MidiSeqKaraokeScript.h"

namespace Kelvaro {

/// Leaves no note ringing when the song players on and below its object are hidden with it.
class MidiCleanUp : public engine::Component {
public:
    void onDisable() override {
        // By their own flags: what is above them has been switched off already.
        object().walk([this](engine::SceneObject& below) {
            if (&below != &object() && !below.isActive()) return false;
            if (auto* player = below.get<MidiSeqKaraokeScript>()) player->cleanUpMidi();
            return true;
        });
    }
};

REGISTER(MidiCleanUp);

}  // namespace Kelvaro
