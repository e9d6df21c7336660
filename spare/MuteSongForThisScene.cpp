#include "shared/BackgroundMusic.h"

namespace Kelvaro {

/// For a scene in which the child has to listen. A `MuteAudioToggle` in a later one brings the music back.
class MuteSongForThisScene : public engine::Component {
public:
    void onStart() override {
        const BackgroundMusic* manager = BackgroundMusic::find();
        if (manager && manager->audioSource && manager->audioSource->isPlaying())
            manager->audioSource->setEnabled(false);
    }
};
REGISTER(MuteSongForThisScene);

}  // namespace Kelvaro
