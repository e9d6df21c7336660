/*
 * Asks the audio on each frame whether it is silent, but passes a text to `AdultNotices` only when
 * the answer changes, and an empty one when sound is back.
 */
#include "app/localization/Worded.h"
#include "engine/audio/Audio.h"
#include "shared/AdultNotices.h"

namespace Kelvaro {

/// Tells adults while there is no loudspeaker.
class SilenceNotice : public engine::Component {
public:
    void onFrame() override {
        const bool isSilent = engine::audio().isSilent();
        if (std::exchange(wasSilent_, isSilent) == isSilent) return;
        get<AdultNotices>()->tell(
            "sound", isSilent
                         ? worded("notice_silent",
                                  "Nothing can be heard: this computer has no loudspeaker or headphones. The "
                                  "games speak to children who can’t read yet.")
                         : "");
    }

private:
    // Starting with false, a silent computer is reported on the first frame.
    bool wasSilent_ = false;
};
REGISTER(SilenceNotice);

}  // namespace Kelvaro
