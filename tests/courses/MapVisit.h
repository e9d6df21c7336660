#pragma once

#include <doctest/doctest.h>

#include "app/GameManagerScript.h"
#include "app/road/SceneManager.h"
#include "courses/content/SelectedLevel.h"
#include "courses/map/PlayerIconMovementScript.h"
#include "engine/analytics/Analytics.h"
#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/scene/World.h"
#include "playerdata/UserManagerScript.h"
#include "tests/courses/FirstLevels.h"
#include "tests/play.h"

/// A child at the maps. Levels aren't played, only scored. No error may be logged meanwhile.
class MapVisit : public Play {
public:
    MapVisit() : Play({.drawsEveryFrame = false}) {
        engine::takeLogLines();
        use(Hand::Touch);
        wait(0.5);
    }
    ~MapVisit() {
        for (const auto& line : engine::takeLogLines())
            CHECK_MESSAGE(line.level < engine::LogLevel::Error, line.text);
    }

    static Kelvaro::PData& player() { return Kelvaro::UserManagerScript::instance->pdata(); }
    static Kelvaro::GameManagerScript& game() { return *Kelvaro::GameManagerScript::instance; }
    static Kelvaro::KelvaroCourseSO& course(const std::string& id) {
        return *engine::assets().content<Kelvaro::KelvaroCourseSO>("courses/" + id + ".json");
    }
    static Kelvaro::PlayerIconMovementScript& avatar() {
        return *engine::world().find<Kelvaro::PlayerIconMovementScript>(/*inactiveToo=*/true);
    }
    static Kelvaro::LevelLocationScript& node(int nr) { return *avatar().mapManagerScript->nodes().at(nr); }
    static std::string scene() { return Kelvaro::SceneManagement::SceneManager::GetActiveScene(); }

    static Kelvaro::JLevelProgress result(int stars) { return {stars > 0, stars > 1, stars > 2}; }
    /// On an earlier day: the stars of each level, from the first.
    static void hasPlayed(const std::string& id, const std::vector<int>& stars) {
        for (int nr = 0; nr < std::ssize(stars); ++nr) player().SetJLevelProgress(id, nr, result(stars[nr]));
        constexpr int gift = 8;  // follows a course's levels, and was opened then
        player().SetTopLevelNr(id, std::ssize(stars) == gift ? gift + 1 : int(stars.size()));
    }

    void visit(const std::string& id) {
        keepFirstLevels();
        open(course(id).scene);
        wait(0.2);
    }
    /// The level whose panel is open ends so, and its map comes back.
    void win(int stars) {
        see("playButton");
        Kelvaro::SelectedLevel::find()->finish(result(stars), stars);
        visit(game().kelvaroCourse->iD());
    }
    void comeBackTomorrow(const std::string& id) {
        wait(0.2);
        restart();
        wait(0.5);
        visit(id);
    }
    /// By way of the loading scene, within ten seconds.
    void waitForScene(const std::string& name) {
        for (int i = 0; i < 200 && scene() != name; ++i) wait(0.05);
        REQUIRE(scene() == name);
    }

    /// A sign for each node: its stars if it is played, ">" if it is next, "-" if it is locked.
    static std::string nodes() {
        using enum Kelvaro::LevelLocationScript::State;
        std::string signs;
        for (const auto& each : avatar().mapManagerScript->nodes())
            signs += each->state() == Played     ? char('0' + each->levelStarCount)
                     : each->state() == Playable ? '>'
                                                 : '-';
        return signs;
    }
    /// The name of the phrase that the guide is saying.
    static std::string said() {
        const auto& voice = *avatar().guide->get<engine::AudioSource>();
        return voice.isPlaying() ? std::filesystem::path(voice.clip->path()).stem().string() : "";
    }
    static int reported(const std::string& event) {
        return int(std::ranges::count(engine::analytics().entries(), event, &engine::Reports::Entry::name));
    }
};
