
/*
 * Turns a press on a world's button into log entries and a note in the player's record, and then
 * into either a scene change or a toggle of the side bar.
 */
#include "app/GameManagerScript.h"
#include "app/outside/KelvaroAnalytics.h"
#include "app/road/SceneManager.h"
#include "courses/map/worlds/OverviewSideBar.h"
#include "playerdata/UserManagerScript.h"

namespace Kelvaro {

using namespace engine;

/// The buttons of the worlds. Each opens its map; that of the open one works the `OverviewSideBar` beside
/// this.
class WorldMapManager : public Component {
public:
    void changeSceneTo(const std::string& sceneName) {
        // Once a scene change has begun, further presses are dropped, so it is neither logged nor
        // loaded twice. A toggle of the side bar doesn't set the flag.
        if (isLeaving_) return;
        for (const char* event : {"App Screen Open", "Course Start"})
            Report::logEvent(event, {{"Screen Type", "Theory"}, {"Screen Name", sceneName}});
        // Comes before the scene check, so that a press on the open world's button is noted too.
        noteWorld(sceneName);
        // The side bar is looked up on this same object, so both components have to sit together.
        if (SceneManagement::SceneManager::GetActiveScene() == sceneName)
            return get<OverviewSideBar>()->openCloseSideBar();
        isLeaving_ = true;
        GameManagerScript::instance->loadSpecificLevelThroughLoadingScene(sceneName,
                                                                          ScreenOrientation::LandscapeLeft);
    }

    OPERATIONS(changeSceneTo)

private:
    using Report = KelvaroAnalytics::KAmplitude;

    static void noteWorld(const std::string& sceneName) {
        PData& player = userManager().pdata();
        // On a false answer nothing is saved and no start is reported. Otherwise the world is
        // added before the properties are read, so they include it.
        if (!player.AddPlayedKelvaroWorld(sceneName)) return;
        userManager().SavePlayerProgress(nullptr, {"kelvaroWorldsPlayed"}, false);
        Report::setUserProperty("Worlds Started", player.kelvaroWorldsPlayed);
        Report::setUserProperty("Worlds Total Played", player.GetKelvaroWorldsPlayedCount());
        Report::logEvent("World Start", {{"Screen Name", sceneName}});
    }

    bool isLeaving_ = false;
};
REGISTER(WorldMapManager);

}  // namespace Kelvaro
