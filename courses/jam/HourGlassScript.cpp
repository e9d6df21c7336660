#include "courses/musicians/CharacterScript.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

/// The jam's timer: its image fills as the musician's song is heard.
class HourGlassScript : public engine::Component {
public:
    engine::Ref<CharacterScript> character;

    void onFrame() override {
        const MidiSeqKaraokeScript& player = *character->midiSeqKaraokeScript();
        if (player.totalTicks > 0)
            get<engine::Image>()->fillAmount = float(player.heardTicks() / player.totalTicks);
    }

    FIELDS(character)
};

REGISTER(HourGlassScript);

}  // namespace Kelvaro
