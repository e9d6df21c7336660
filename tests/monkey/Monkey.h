#pragma once

#include <fstream>
#include <functional>
#include <random>

#include "tests/monkey/Belongings.h"
#include "tests/play.h"

/// Plays at random: taps, drags, several fingers, keys, typed text, windows of all shapes, links, restarts,
/// and a cloud that comes and goes. It likes best what it has seldom touched, and so it gets around.
///
/// All that it does are steps of a journey, which it writes down, so that `./test play` can repeat them.
class Monkey {
public:
    Monkey(std::uint64_t seed, const std::filesystem::path& diary);

    /// Until it has had enough. Throws when something is wrong with the app.
    void play(const std::function<bool()>& hasEnough);
    /// Which screens it has seen, and how often; and how much memory was in use after each start.
    std::string report() const;

    /// How its journey is to be repeated.
    static Play::Options options(std::uint64_t seed);
    static std::string optionsInWords(std::uint64_t seed);

private:
    void act(const std::string& step);
    void start();

    void tapThing();
    void tapAnywhere();
    void dragThing();
    void useManyFingers();
    void pressKey();
    void typeText();
    void resize();
    void lookAway();
    void changeCloud();
    void openLink();
    void restart();
    void wait();
    void lookAround();

    /// Leaves everything by the escape key, and looks whether all is as it should be at home.
    void goHome();
    void checkSilence();
    void checkLog();
    void checkBelongings();
    void checkMemory();

    std::size_t below(std::size_t count) { return chance_() % count; }
    std::string anywhere();
    std::string placeOfSomething();

    std::mt19937_64 chance_;
    std::ofstream diary_;
    Play play_;
    std::map<std::string, Belongings> belongings_;  // by player
    std::map<std::string, int> touched_;            // how often, by screen and thing
    std::map<std::string, int> seen_;               // how often it came to a screen
    std::string screen_;
    int trouble_ = 0;             // so many steps on, the log may still tell of a faulty cloud
    std::vector<double> memory_;  // megabytes in use, each time just after a start
    int leaps_ = 0;               // of it
};
