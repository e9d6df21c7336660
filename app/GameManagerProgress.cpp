// What `GameManagerScript` tells of stars and progress.

#include <cmath>

#include "app/GameManagerScript.h"
#include "app/outside/KelvaroAnalytics.h"
#include "courses/content/CourseProgress.h"
#include "engine/core/Contains.h"
#include "engine/core/Log.h"
#include "playerdata/UserManagerScript.h"
#include "shared/KeyboardCode.h"

namespace Kelvaro {

using engine::contains;

namespace {

/// As reports call the kind of level that was played.
std::string gameName(const GameManagerScript& game) {
    // Only piano levels with a loaded level get suffixes. Both can apply, and then the one for
    // taking turns comes first.
    const auto type = game.selectedSkillGametype;
    std::string name(engine::EnumNames<SharedUtil::LevelTypeEnum>::of(type));
    if (type != SharedUtil::LevelTypeEnum::typePiano || !game.kelvaroLevel) return name;
    const KeyboardCode code{game.kelvaroLevel->difficulty};
    if (code.isInTurns()) name += "IPlayUPlay";
    if (code.isDrummed()) name += "Drum";
    return name;
}

/// ";stars;percent" over the levels of these kinds.
std::string starsOf(const std::vector<SharedUtil::LevelTypeEnum>& kinds, const KelvaroCourseSO& course,
                    const PData& player) {
    int stars = 0, levels = 0;
    for (std::size_t i = 0; i < course.levels.size(); ++i) {
        // An empty slot is skipped but still uses up its index, because stars are looked up by the
        // level's position in the course.
        if (!course.levels[i] || !contains(kinds, course.levels[i]->levelType)) continue;
        ++levels;
        stars += int(player.GetLevelStars(course.iD(), int(i)).count());
    }
    // Without levels of these kinds the share is 0 instead of a division by zero. If a level had 3
    // stars at most, 7 stars over 4 levels would be 700 / 12, rounded to 58.
    const double share = levels ? 100. * stars / (CourseProgress::starsPerLevel * levels) : 0;
    return fmt::format(";{};{}", stars, std::nearbyint(share));
}

}  // namespace

void GameManagerScript::logSkillLevel(const std::string& eventName, int starsCollected) {
    engine::Json values;
    // Without a course the event simply lacks this value. The other values are sent in either
    // case.
    if (kelvaroCourse) values["CourseName"] = kelvaroCourse->title;
    values["SkillGameType"] = gameName(*this);
    values["LevelNr"] = selectedLevelNr;
    values["StarsCollected"] = starsCollected;
    KelvaroAnalytics::KAmplitude::logEvent(eventName, std::move(values));
}

int GameManagerScript::getTotalStarsForCourse(const KelvaroCourseSO& course) const {
    // Worked out anew from the current player's data at each call, so there is no stored total to
    // keep up to date.
    return CourseProgress(course, userManagerScript->pdata()).possibleStars();
}

int GameManagerScript::getUserStarsForCourse(const KelvaroCourseSO& course) const {
    return CourseProgress(course, userManagerScript->pdata()).earnedStars();
}

void GameManagerScript::reportCourseStart(const KelvaroCourseSO& course) const {
    using KAmplitude = KelvaroAnalytics::KAmplitude;
    const PData& player = userManagerScript->pdata();
    // Read once, so that the list and the count reported below agree.
    const PData::Ids started = player.FindStartedCourses();
    KAmplitude::setUserProperty("Courses Started", started);
    KAmplitude::setUserProperty("Courses Total Started", started.size());
    KAmplitude::logEvent("Course Start", {{"Name", course.title}, {"Level", player.currentCourse}});
}

void GameManagerScript::reportUserProgressInMap(const KelvaroCourseSO& course) const {
    const PData& player = userManagerScript->pdata();
    const int topLevel = player.GetTopLevelNr(course.iD());
    // A player who has not got anywhere in the course is not reported. The check for levels also
    // keeps the division below from having zero as its divisor.
    if (topLevel <= 0 || course.levels.empty()) return;
    // The first number is how far the player has come: level 5 of 12 gives 42 percent. Here empty
    // slots count as levels, unlike in `starsOf`.
    std::string text = fmt::format("{};{};{}", std::nearbyint(100. * topLevel / double(course.levels.size())),
                                   getUserStarsForCourse(course), getTotalStarsForCourse(course));
    // The pairs carry no labels, so a reader knows them by position alone. Changing this order
    // changes what the line means. With the three numbers before them, the text has eleven fields.
    for (auto* kinds : {&listOfInstrumentSkillGameTypes, &listOfRhythmSkillGameTypes,
                        &listOfMelodySkillGameTypes, &listOfPianoSkillGameTypes})
        text += starsOf(*kinds, course, player);
    engine::logInfo("GM.reportUserProgressInMap - Reporting course Progress: {0}: {1}", course.iD(), text);
}

}  // namespace Kelvaro
