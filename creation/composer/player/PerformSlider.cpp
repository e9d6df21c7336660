/*
 * Keeps a slider and its label in step with one value of the player. Moving the slider calls the
 * player, which limits the value, and each frame writes the player's value back, so changes made
 * elsewhere show too.
 */
#include <cmath>

#include "creation/composer/player/KelvaroPerformPlayer.h"
#include "engine/scene/World.h"
#include "engine/text/Label.h"
#include "engine/ui/forms/Slider.h"

namespace Kelvaro {

/// Ties a slider to the player's tempo, or to one of its volumes. Any number of them may
/// show the same value.
class PerformSlider : public engine::Component {
public:
    static constexpr int ofTempo = -1;

    // Either `ofTempo` or an index into the player's volumes, where 4 is the drums. It must be set
    // before `onCreate`, which takes the slider's range from it: 30 to 180 for the tempo, 0 to 150
    // for a volume.
    int volumeNr = ofTempo;
    engine::Ref<engine::Slider> slider;
    engine::Ref<engine::Label> text;

    void onCreate() override {
        slider->wholeNumbers = true;
        slider->minValue = isTempo() ? Perform::slowest * beatsAMinute : 0;
        slider->maxValue = isTempo() ? Perform::fastest * beatsAMinute : Perform::loudest;
        slider->onValueChanged.connect(*this, [this](engine::Slider* moved) {
            isTempo() ? player_->changeTempo(moved->value / beatsAMinute)
                      : player_->changeVolume(volumeNr, int(moved->value));
        });
    }

    void onStart() override { player_ = engine::world().find<KelvaroPerformPlayer>(); }
    void onFrame() override {
        // Rounded, since a tempo that came from dividing by 60 may come back just below the whole
        // number.
        const int value =
            isTempo() ? int(std::lrint(player_->tempo * beatsAMinute)) : player_->volumes.at(volumeNr);
        slider->value = float(value);
        text->text = std::to_string(value);
    }

    FIELDS(volumeNr, slider, text)

private:
    static constexpr float beatsAMinute = 60;  // at tempo 1

    bool isTempo() const { return volumeNr == ofTempo; }

    engine::Ref<KelvaroPerformPlayer> player_;
};

REGISTER(PerformSlider);

}  // namespace Kelvaro
