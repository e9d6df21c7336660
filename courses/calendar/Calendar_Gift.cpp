/*
 * Sets up a day of the calendar once, at its start: the state of its node, and the parcel or its
 * picture. What was played comes from the player's stars or from the device's settings. A day that
 * was just finished starts as a closed parcel, is marked as played and then fades to its picture.
 */
#include "courses/calendar/Calendar_Gift.h"

#include <fmt/format.h>
#include <chrono>

#include "app/GameManagerScript.h"
#include "engine/animation/Tween.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Time.h"
#include "engine/files/Settings.h"
#include "engine/ui/Button.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;

REGISTER(Calendar_Gift);

namespace {

// The year is fixed, so in later years every day has come.
bool hasCome(int dayOfDecember) {
    using namespace std::chrono;
    return Time::date >= DateTime(sys_days(year(2022) / December / dayOfDecember));
}

std::string settingOf(int day) { return fmt::format("Cal_Level_Finished_{}", day); }

}  // namespace

void Calendar_Gift::onStart() {
    using enum LevelLocationScript::State;
    if (isCalendarEntry) return object().setActive(hasCome(1));
    level->object().name = fmt::format("day{}", day());
    dayLabel->text = std::to_string(day());
    // Pictures repeat when there are fewer than days: with 5, day 7 shows index 1, from (7 - 1) %
    // 5. The list mustn't be empty.
    contentImage->picture = contents[(day() - 1) % contents.size()];

    const bool isNew = isJustFinished();
    // In the player's record a day just finished already counts as played, so it is taken out here
    // to begin as a parcel.
    contentRevealed = isPlayed() && !isNew;
    showContent(contentRevealed ? 1 : 0);
    const bool isOpen = (day() == 1 || isPlayed(-1)) && hasCome(day());
    level->setState(contentRevealed || isNew ? Played : isOpen ? Playable : Locked);
    if (isNew) run(reveal());
}

void Calendar_Gift::buttonTapped() { level->get<Button>()->click(); }

bool Calendar_Gift::hasStars(int dayOffset) const {
    const std::string& map = GameManagerScript::instance->selectedMapName;
    return userManager().pdata().GetLevelStars(map, level->levelNr + dayOffset).any();
}

bool Calendar_Gift::isPlayed(int dayOffset) const {
    return useDeviceSettings ? settings().number(settingOf(day() + dayOffset)) > 0 : hasStars(dayOffset);
}

bool Calendar_Gift::isJustFinished() const {
    if (useDeviceSettings) return hasStars(0) && !isPlayed();
    const PData& player = userManager().pdata();
    const bool hasNews = player.justFinishedANewSkillGame &&
                         player.justFinishedCourse == GameManagerScript::instance->selectedMapName;
    // The flag names the course but not the level, so the last one with stars is taken: with stars
    // in 0 to 4, only 4 has none after it.
    return hasNews && hasStars(0) && !hasStars(1);
}

void Calendar_Gift::markPlayed() const {
    if (useDeviceSettings)
        settings().setNumber(settingOf(day()), 1);
    else
        userManager().SavePlayerProgress([](PData& player) { player.SetJustFinishedNewSkillGame(false); },
                                         {"justFinishedANewSkillGame"},
                                         /*refresh=*/false);
}

void Calendar_Gift::showContent(float share) {
    contentImage->color.a = share;
    giftImage->color.a = 1 - share;
}

Routine Calendar_Gift::reveal() {
    co_await seconds(1);
    get<AudioSource>()->play();
    // Before the fade, so that leaving during its three seconds doesn't bring the reveal back.
    markPlayed();
    tween(*this).value(0.f, 1.f, 3, [this](float share) { showContent(share); });
}

}  // namespace Kelvaro
