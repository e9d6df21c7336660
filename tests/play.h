#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/Engine.h"
#include "tests/TemporaryFolder.h"

/// A person at the app, out of sight: the real app, started as by its icon, then looked at, tapped
/// and typed into. Things are named by their object, by the end of their path ("panel/close") or by
/// the text that is to be read on them.
///
///     Play play({.data = folder});
///     play.open("LoadingScene");
///     play.wait(5);
///     play.tap("Play");
///     play.see("starRow");
///
/// A place goes by "@320,100": pixels from the upper left corner, as `tree` tells them.
class Play {
public:
    struct Options {
        std::filesystem::path data;        // empty: a folder of its own, gone when this ends
        std::filesystem::path microphone;  // a sound file that the app hears when it listens
        // The address of a server, or a file with a service that several devices share; else each has its
        // own.
        std::string cloud;
        int width = 1280, height = 720;
        std::uint64_t seed = 1;
        bool drawsEveryFrame = true;  // off, long journeys are much quicker; `shot` still draws
        int framesPerSecond = 60;
        bool isFirstStart = false;             // else this device has seen the first-run screens
        std::optional<engine::DateTime> date;  // by the device's clock, at the start
    };

    /// What the person points with. A mouse hovers on its way, and there is only one.
    enum class Hand { Mouse, Touch };

    explicit Play(const Options& options);
    Play() : Play(Options()) {}
    ~Play();

    // Each throws a `Refused` when it can't be done as a person would do it.

    void open(const std::string& scene);
    /// In seconds of game time.
    void wait(double seconds);
    /// Whoever plays on beyond that many seconds from now is interrupted by a `TimeIsUp`.
    void interruptAfter(double seconds);
    struct TimeIsUp {};
    /// For whoever lets the time pass in other ways than `wait`.
    void lookAtTheClock();
    void use(Hand hand) { hand_ = hand; }
    void tap(const std::string& what);
    /// Twice at the same place, as fast as people do.
    void doubleTap(const std::string& what);
    void drag(const std::string& what, const std::string& where);
    /// Several things at once: fingers count from 1, and each stays down until it is released.
    /// `tap` and `drag` meanwhile take one that is free.
    void hold(int finger, const std::string& what);
    void move(int finger, const std::string& where);
    /// The same to a point in pixels from the lower left corner.
    void move(int finger, engine::Vec2 to);
    void release(int finger);
    /// As a small child does: each thing that answers to a touch, two frames for each, without a
    /// look at what comes of it. Spares what goes by one of these names.
    void tapEverything(const std::vector<std::string>& except = {});
    /// What answers to a touch, and where a finger finds it: pixels from the lower left corner.
    struct Thing {
        engine::SceneObject* object;
        engine::Vec2 place;
    };
    std::vector<Thing> things();
    void type(const std::string& text);
    /// A key by name: "return", "tab", "escape" …
    void press(const std::string& key);
    /// Does the sum of the parental gate, and drags the answer to its place.
    void passGate();
    /// Gives the player in use all stars, keys and 500 tokens, as if every level had been played.
    void earnAll();
    void see(const std::string& what);
    void missing(const std::string& what);
    /// Where it is seen, in pixels from the lower left corner.
    engine::Rect placeOf(const std::string& what);
    /// What is on the screen: place in pixels from the upper left corner, path, text.
    std::string tree();
    void shot(const std::filesystem::path& file);
    /// From now on every frame is a numbered picture in that folder; an empty one ends it, and leaves there
    /// what was heard meanwhile but for the scene's music, numbered like the next picture.
    void record(const std::filesystem::path& folder);
    /// Gives the window another size.
    void resize(int width, int height);
    /// Closes the app and starts it again, with what it has kept. No scene is open yet.
    void restart();
    /// How the outside services are from now on, also after a restart: "fine", "slow", "away", "failing"
    /// or "never" ready.
    void cloud(const std::string& condition);

    /// One step as a line of text: "tap \"Play again\"".
    void step(const std::string& line);

    struct Refused : std::runtime_error {
        using std::runtime_error::runtime_error;
    };

    engine::Engine& engine() { return *engine_; }

    /// The name of a place.
    std::string placeName(engine::Vec2 place) const;

private:
    struct Sight;

    std::vector<Sight> sights();
    Sight find(const std::string& what);
    engine::Vec2 pointAt(const std::string& what);
    void stepUnseen(double passing);
    void recordFrame();
    int freeFinger() const;
    engine::Vec2& placeOfFinger(int finger);
    void putDown(int finger, engine::Vec2 point);
    void lift(int finger);

    TemporaryFolder ownFolder_;
    engine::Surroundings surroundings_;
    std::unique_ptr<engine::Engine> engine_;
    const bool drawsEveryFrame_;
    const double frameTime_;  // seconds
    double patience_ = 1e9;   // game time
    std::filesystem::path recording_;
    int recordedFrames_ = 0;
    std::vector<float> recordedSound_;
    Hand hand_ = Hand::Mouse;
    std::map<int, engine::Vec2> fingers_;  // those that are down
};
