#pragma once

#include <doctest/doctest.h>

#include "app/GameManagerScript.h"
#include "engine/assets/Assets.h"
#include "tests/playerdata/Tablet.h"
#include "wordgames/status/GameStatusUI.h"

/// A level of "Animals" without its game: the test tells the scorer what the child did.
struct ScoredLevel : Tablet {
    explicit ScoredLevel(int levelNr = 0) {
        game().visit(Kelvaro::LevelVisit::onMapOf(course()));
        game().selectLevel(levelNr);
    }

    static Kelvaro::KelvaroCourseSO& course() {
        return *engine::assets().content<Kelvaro::KelvaroCourseSO>("courses/Animals.json");
    }
    static Kelvaro::GameManagerScript& game() { return *Kelvaro::GameManagerScript::instance; }

    /// Opens the level, or opens it again. `changes` are members of the template's instance.
    Kelvaro::GameStatusUI& start(const std::string& changes = R"("GameStatusUI": {"maxTime": 20})") {
        showOnCanvas(R"({"template": "templates/wordgames/GameStatus.json", )" + changes + "}");
        return status();
    }
    Kelvaro::GameStatusUI& status() { return *engine::world().find<Kelvaro::GameStatusUI>(); }
    Kelvaro::JScoreBoard& board() { return *status().jScoreBoard; }

    /// One letter a round: r right, f with a fault, h with a hint, b with both.
    void playRounds(std::string_view rounds, float secondsEach) {
        for (char round : rounds) {
            if (round == 'f' || round == 'b') status().FaultMade(false);
            if (round == 'h' || round == 'b') status().HintGiven();
            status().currentTime = secondsEach;
            status().Correct();
        }
    }
    void playLevel(std::string_view rounds, float secondsEach) {
        start();
        playRounds(rounds, secondsEach);
        status().saveProgress();
    }
    const Kelvaro::JLevelProgress& stored(int levelNr = 0) {
        const auto* result = player().TryGetJLevelProgress("Animals", levelNr);
        REQUIRE(result);
        return *result;
    }
};
