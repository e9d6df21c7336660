/*
 * Walks the app through its levels and then its scenes, and calls the visitor once each has had
 * time to settle. Levels come first because each notes the scene it was played in, and the later
 * round over the scenes leaves those out. What to visit is read from the names of the asset files,
 * so new courses and scenes join without a change here.
 */
#include "tests/pictures/Tour.h"

#include <fmt/format.h>

#include "app/GameManagerScript.h"
#include "app/road/SceneManager.h"
#include "engine/assets/Assets.h"

namespace {

using Kelvaro::KelvaroCourseSO;
using Kelvaro::SharedUtil::LevelTypeEnum;

/// Of the files in a folder of the assets, in order.
std::set<std::string> names(const std::string& folder) {
    // A directory is listed in no particular order; the set sorts the names, so that each run goes
    // the same way.
    std::set<std::string> found;
    for (const auto& file : std::filesystem::directory_iterator(engine::assets().folder() / folder))
        if (file.path().extension() == ".json") found.insert(file.path().stem());
    return found;
}

Kelvaro::GameManagerScript& game() { return *Kelvaro::GameManagerScript::instance; }

// Levels of these types are passed over by `seeLevels` and take no number.
bool happensOnMap(LevelTypeEnum type) {
    using enum LevelTypeEnum;
    return type == typeReward || type == typeLearningCard || type == typeKeyReward ||
           type == typeDiplomaCourseFinished;
}

KelvaroCourseSO& course(const std::string& id) {
    return *engine::assets().content<KelvaroCourseSO>("courses/" + id + ".json");
}

KelvaroCourseSO* courseOfMap(const std::string& scene) {
    // Where several courses share a scene, the first by name is taken.
    for (const std::string& id : names("courses"))
        if (KelvaroCourseSO& each = course(id); each.scene == scene) return &each;
    return nullptr;
}

}  // namespace

Tour::Tour(int width, int height, Visitor visitor, std::string wanted)
    : Play({.width = width, .height = height, .drawsEveryFrame = false}),
      visitor_(std::move(visitor)),
      wanted_(std::move(wanted)) {
    open("LoadingScene");
    wait(5);
    // Set after the loading scene has had its five seconds, and before the first visit.
    Kelvaro::GameManagerScript::_openMode = true;
}

void Tour::seeAll() {
    for (const std::string& id : names("courses")) seeLevels(id);
    for (const std::string& scene : names("scenes")) seeScene(scene);
}

void Tour::seeLevels(const std::string& courseId) {
    KelvaroCourseSO& map = course(courseId);
    if (map.scene.empty()) return;
    // Counts on through all five lists, and only for levels that are shown.
    int nr = 0;
    for (const auto* levels :
         {&map.levels, &map.instrumentLevels, &map.rhythmLevels, &map.melodyLevels, &map.pianoLevels})
        for (const auto& level : *levels)
            if (level && !happensOnMap(level->levelType)) seeLevel(map, *level, nr++);
}

void Tour::seeLevel(KelvaroCourseSO& map, Kelvaro::KelvaroLevelSO& level, int nr) {
    const std::string name = fmt::format("{}-{:02}-{}", map.name(), nr + 1, level.name());
    // An empty `wanted_` is found in any name, so everything is visited. The number was given
    // before this test, so a level's name is the same in a partial tour as in a full one.
    if (name.find(wanted_) == name.npos) return;
    game().visit(Kelvaro::LevelVisit::onMapOf(map).to(level, nr));
    game().goToSelectedLevel(false);
    wait(9);
    // Noted after the wait, when the level's own scene has had time to become the active one.
    seenScenes_.insert(Kelvaro::SceneManagement::SceneManager::GetActiveScene());
    visitor_(*this, name);
}

void Tour::seeScene(const std::string& name) {
    if (seenScenes_.contains(name) || name.find(wanted_) == name.npos) return;
    KelvaroCourseSO* map = courseOfMap(name);
    // A scene that is no course's map gets an empty visit, so that the level visited before
    // doesn't linger.
    game().visit(map ? Kelvaro::LevelVisit::onMapOf(*map) : Kelvaro::LevelVisit());
    open(name);
    wait(4);
    visitor_(*this, name);
}
