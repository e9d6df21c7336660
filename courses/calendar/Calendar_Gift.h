#pragma once

#include <memory>
#include <vector>

#include "courses/map/LevelLocationScript.h"
#include "engine/ui/Image.h"

namespace Kelvaro {

/// A day of the calendar: a parcel on its node, which opens on its date once the day before has been played,
/// and shows what is in it when its own level has been.
class Calendar_Gift : public engine::Component {
public:
    /// Before the avatar, which looks at the state of its node.
    static constexpr int ORDER_EXECUTION = -100;

    engine::Ref<LevelLocationScript> level;  // its `displayLevelNr` is the day of December
    engine::Ref<engine::Image> giftImage, contentImage;
    std::vector<std::shared_ptr<engine::Picture>> contents;  // by day
    engine::Ref<engine::Label> dayLabel;
    bool isCalendarEntry = false;    // no day, but what leads to the calendar: hidden before December
    bool useDeviceSettings = false;  // the device remembers the days that were played, and not the player
    bool contentRevealed = false;

    void buttonTapped();

    void onStart() override;

    FIELDS(level, giftImage, contentImage, contents, dayLabel, isCalendarEntry, useDeviceSettings)
    OPERATIONS(buttonTapped)

private:
    int day() const { return level->displayLevelNr; }
    bool hasStars(int dayOffset) const;
    bool isPlayed(int dayOffset = 0) const;
    bool isJustFinished() const;
    void markPlayed() const;
    void showContent(float share);
    engine::Routine reveal();
};

}  // namespace Kelvaro
