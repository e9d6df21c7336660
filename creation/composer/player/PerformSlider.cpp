#include <cmath>

#include "creation/composer/player/KelvaroPerformPlayer.h"
#include "engine/text/Label.h"
#include "engine/ui/forms/Slider.h"

namespace Kelvaro {

/// Ties a slider to the player's tempo, or to one of its volumes. Any number of them may
/// show the same value.
class PerformSlider : public engine::Component {
public:
    static constexpr int ofTempo = -1;

    engine::Ref<KelvaroPerformPlayer> player;
    int volumeNr = ofTempo;
    engine::Ref<engine::Slider> slider;
    engine::Ref<engine::Label> text;

    void onCreate() override {
        slider->wholeNumbers = true;
        slider->minValue = isTempo() ? Perform::slowest * beatsAMinute : 0;
        slider->maxValue = isTempo() ? Perform::fastest * beatsAMinute : Perform::loudest;
        slider->onValueChanged.connect(*this, [this](engine::Slider* moved) {
            isTempo() ? player->changeTempo(moved->value / beatsAMinute)
                      : player->changeVolume(volumeNr, int(moved->value));
        });
    }

    void onFrame() override {
        const int value =
            isTempo() ? int(std::lrint(player->tempo * beatsAMinute)) : player->volumes.at(volumeNr);
        slider->value = float(value);
        text->text = std::to_string(value);
    }

    FIELDS(player, volumeNr, slider, text)

private:
    static constexpr float beatsAMinute = 60;  // at tempo 1

    bool isTempo() const { return volumeNr == ofTempo; }
};

REGISTER(PerformSlider);

}  // namespace Kelvaro
