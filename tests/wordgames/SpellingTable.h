#pragma once

#include <doctest/doctest.h>

#include "app/GameManagerScript.h"
#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "playerdata/UserManagerScript.h"
#include "tests/play.h"
#include "wordgames/spelling/SpellingGameManager.h"
#include "wordgames/spelling/modes/WordListenMode.h"

/// A child at a level of the spelling game, who knows the answers and may pretend not to.
class SpellingTable {
public:
    using Type = Kelvaro::KelvaroReadingLevelType;
    using Item = Kelvaro::SpellingGameItem;

    /// What to drag where; or, without `to`, what to tap.
    struct Move {
        std::string from, to;
    };

    explicit SpellingTable(Play::Hand hand = Play::Hand::Touch)
        : play({.width = 1024, .height = 768, .drawsEveryFrame = false, .framesPerSecond = 15}) {
        play.use(hand);
        play.wait(1.5);
        engine::takeLogLines();
    }
    /// An error in a hook or a routine is only logged.
    ~SpellingTable() {
        for (const auto& line : engine::takeLogLines())
            if (line.level == engine::LogLevel::Error) FAIL_CHECK(line.text);
    }

    static Kelvaro::KelvaroCourseSO& course(const std::string& name = "Animals") {
        return *engine::assets().content<Kelvaro::KelvaroCourseSO>("courses/" + name + ".json");
    }
    void open(Kelvaro::KelvaroLevelSO& level, int levelNr, Kelvaro::KelvaroCourseSO& within = course()) {
        auto& app = *Kelvaro::GameManagerScript::instance;
        app.visit(Kelvaro::LevelVisit::onMapOf(within).to(level, levelNr));
        play.open(level.scene);
        skip(1);
    }
    /// The first such level of the first course.
    void open(Type type) {
        for (std::size_t i = 0; i < course().levels.size(); ++i) {
            auto* level = dynamic_cast<Kelvaro::KelvaroReadingLevel*>(course().levels[i].get());
            if (level && level->kelvaroReadingLevelType == type) return open(*level, int(i));
        }
        FAIL("there is no such level");
    }

    Kelvaro::SpellingGameManager& game() { return *engine::world().find<Kelvaro::SpellingGameManager>(); }
    Kelvaro::GameStatusUI& score() { return *game().gameStatusUI; }
    Item& item(const std::string& name) {
        engine::SceneObject* object = engine::world().findByName(name);
        REQUIRE_MESSAGE(object, name);
        return *object->get<Item>();
    }
    /// What the narrator is saying.
    std::string heard() {
        const auto& voice = *game().host->narrator->get<engine::AudioSource>();
        return voice.isPlaying() ? voice.clip->name() : "";
    }
    /// Of the open level, as they are kept; -1 before it was ever finished.
    int storedStars() {
        const auto& app = *Kelvaro::GameManagerScript::instance;
        const auto* result = Kelvaro::UserManagerScript::instance->pdata().TryGetJLevelProgress(
            app.kelvaroCourse->iD(), app.selectedLevelNr);
        return result ? result->GetStarCount() : -1;
    }

    /// In long frames, which is quicker.
    void skip(double seconds) {
        for (double time = 0; time < seconds; time += 0.25) {
            play.engine().update(0.25);
            play.lookAtTheClock();
        }
    }

    /// All the moves that are right just now, or all that are wrong.
    std::vector<Move> moves(bool areRight) {
        std::vector<Move> found;
        for (auto* character : engine::world().findAll<Kelvaro::WordListenCharacter>())
            if (character->hasCorrect == areRight) found.push_back({character->object().name});
        const auto items = engine::world().findAll<Item>();
        for (Item* from : items)
            for (Item* to : items)
                if (goesTo(*from, *to) && (from->letter == to->letter) == areRight)
                    found.push_back({from->object().name, to->object().name});
        return found;
    }
    void make(const Move& move) {
        if (const auto* listening = engine::world().find<Kelvaro::WordListenMode>())
            while (game().isRoundOpen() && !listening->canBeAnswered()) play.wait(0.1);
        if (move.to.empty()) return play.tap(move.from);
        play.hold(1, move.from);
        play.move(1, move.to);
        play.release(1);
    }
    void answer() { make(moves(true).at(0)); }
    /// Where anything can still be done wrong.
    void blunder() {
        const auto wrong = moves(false);
        if (wrong.empty()) return;
        make(wrong.front());
        skip(0.5);
    }

    /// Does `step` again and again while a round is open, until the score board is up.
    void playToTheEnd(const std::function<void()>& step) {
        for (int steps = 0; !game().gameFinished; ++steps) {
            REQUIRE(steps < 200);
            if (game().isRoundOpen())
                step();
            else
                skip(3.5);
        }
        skip(2);
        play.see("scoreBoard");
    }
    void playToTheEnd() {
        playToTheEnd([this] { answer(); });
    }

    Play play;

private:
    static bool goesTo(const Item& from, const Item& to) {
        const std::string &start = from.object().name, &goal = to.object().name;
        if (from.isDone() || to.isDone()) return false;
        return (start.starts_with("letter_") && goal.starts_with("box_")) ||
               (start.starts_with("word_") && goal.starts_with("heading_")) ||
               (start.starts_with("left_") && goal.starts_with("right_"));
    }
};
