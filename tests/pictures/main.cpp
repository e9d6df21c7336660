#include <fmt/format.h>

#include <iostream>
#include <set>

#include "app/GameManagerScript.h"
#include "app/road/SceneManager.h"
#include "courses/content/KelvaroCourseSO.h"
#include "engine/assets/Assets.h"
#include "tests/play.h"

// Takes a picture of each screen and of each level, to be looked at side by side.

namespace {

using Kelvaro::SharedUtil::LevelTypeEnum;

/// Of the files in a folder of the assets, in order.
std::set<std::string> names(const std::string& folder) {
    std::set<std::string> found;
    for (const auto& file : std::filesystem::directory_iterator(engine::assets().folder() / folder))
        if (file.path().extension() == ".json") found.insert(file.path().stem());
    return found;
}

class Tour : public Play {
public:
    Tour(const std::filesystem::path& folder, int width, int height)
        : Play({.width = width, .height = height, .drawsEveryFrame = false}), folder_(folder) {
        open("LoadingScene");
        wait(5);
        Kelvaro::GameManagerScript::_openMode = true;
    }

    void seeLevels(const std::string& id) {
        Kelvaro::KelvaroCourseSO& map = course(id);
        if (map.scene.empty()) return;
        int nr = 0;
        for (const auto* levels :
             {&map.levels, &map.instrumentLevels, &map.rhythmLevels, &map.melodyLevels, &map.pianoLevels})
            for (const auto& level : *levels)
                if (level && !happensOnMap(level->levelType)) seeLevel(map, *level, nr++);
    }

    void seeScene(const std::string& name) {
        if (seenScenes_.contains(name)) return;
        Kelvaro::KelvaroCourseSO* map = courseOfMap(name);
        game().visit(map ? Kelvaro::LevelVisit::onMapOf(*map) : Kelvaro::LevelVisit());
        open(name);
        wait(4);
        take(name);
    }

private:
    static Kelvaro::GameManagerScript& game() { return *Kelvaro::GameManagerScript::instance; }

    static bool happensOnMap(LevelTypeEnum type) {
        using enum LevelTypeEnum;
        return type == typeReward || type == typeLearningCard || type == typeKeyReward ||
               type == typeDiplomaCourseFinished;
    }

    static Kelvaro::KelvaroCourseSO* courseOfMap(const std::string& scene) {
        for (const std::string& id : names("courses"))
            if (Kelvaro::KelvaroCourseSO& each = course(id); each.scene == scene) return &each;
        return nullptr;
    }

    static Kelvaro::KelvaroCourseSO& course(const std::string& id) {
        return *engine::assets().content<Kelvaro::KelvaroCourseSO>("courses/" + id + ".json");
    }

    void seeLevel(Kelvaro::KelvaroCourseSO& map, Kelvaro::KelvaroLevelSO& level, int nr) {
        game().visit(Kelvaro::LevelVisit::onMapOf(map).to(level, nr));
        game().goToSelectedLevel(false);
        wait(9);
        seenScenes_.insert(Kelvaro::SceneManagement::SceneManager::GetActiveScene());
        take(fmt::format("{}-{:02}-{}", map.name(), nr + 1, level.name()));
    }

    void take(const std::string& name) { shot(folder_ / (name + ".png")); }

    const std::filesystem::path folder_;
    std::set<std::string> seenScenes_;
};

}  // namespace

int main(int count, char** arguments) {
    int width = 1280, height = 720;
    if (count < 2 || (count > 2 && std::sscanf(arguments[2], "%dx%d", &width, &height) != 2)) {
        std::cerr << "Takes a picture of each screen and each level.\n\n  pictures FOLDER [WIDTHxHEIGHT]\n";
        return 2;
    }
    std::filesystem::create_directories(arguments[1]);
    Tour tour(arguments[1], width, height);
    for (const std::string& id : names("courses")) tour.seeLevels(id);
    for (const std::string& scene : names("scenes")) tour.seeScene(scene);
}
