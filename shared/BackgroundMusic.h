#pragma once

#include "engine/audio/AudioSource.h"

namespace Kelvaro {

/// Holds the background music of the picture challenges and word games.
class BackgroundMusic : public engine::Component {
public:
    engine::Ref<engine::AudioSource> audioSource;  // the one on its object; or none

    /// None in a scene that has none.
    static BackgroundMusic* find();

    bool music() const { return music_; }
    /// Switches the source on or off. Playing and pausing it are the caller's to do.
    void setMusic(bool isOn);

    void onCreate() override { audioSource = get<engine::AudioSource>(); }

private:
    bool music_ = true;
};

}  // namespace Kelvaro
