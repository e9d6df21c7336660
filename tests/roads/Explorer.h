#pragma once

#include <functional>
#include <map>
#include <set>

#include "tests/play.h"

/// Finds its own way through the app: taps each button, looks what has come of it, and remembers. Nobody
/// tells it the roads. Several may share the work: what one has begun to try the others leave to it.
class Explorer {
public:
    /// What is known of a scene.
    struct Report {
        std::string cameFrom;
        std::vector<std::string> taps;       // that led from there to here
        std::string escapeLeadsTo, wayBack;  // a scene; a button
        std::string wayBackLeadsTo;

        FIELDS(cameFrom, taps, escapeLeadsTo, wayBack, wayBackLeadsTo)
    };

    /// `notes` is the folder where explorers share what they know: a file for each scene.
    Explorer(std::filesystem::path notes, bool isFirstStart);

    void explore(const std::function<bool()>& hasEnough);

private:
    /// A button, as it appears after a tap on another one: each level of a map opens the same panel, but
    /// the button there leads elsewhere.
    struct Thing {
        std::string path;
        int opener;  // -1: it is there when the scene opens
        bool isDone = false;
        bool isOthers = false;  // another explorer has begun to try it
        int misses = 0;
        int fruitless = 0;  // taps on what it has opened
        bool isSecondLook = false;
    };
    struct Scene {
        std::string cameFrom;
        int door = -1;  // the thing there that leads here
        std::vector<Thing> things;
        std::map<std::string, std::string> doors;  // and where each led first
        std::set<std::string> fixedDoors;          // led there again, after things had moved
        std::map<std::string, int> taps;           // of each kind of thing
        bool isOthers = false;                     // another explorer was there first
        int barren = 0;                            // taps since one led to a new scene
        std::string corner;                        // the button there
    };
    Scene& here() { return scenes_[name_]; }
    struct Choice {
        std::string scene;
        int thing = -1;
    };

    void settle();
    void look();
    void lookAgainAtDoors(const std::map<std::string, engine::Vec2>& before);
    void fillForm();
    bool isAtHand(const std::string& scene, const Thing& thing) const;
    void enter();
    std::string cornerButton() const;
    void tap(int thing);
    void tapAt(engine::Vec2 place);
    bool reveal(int thing);
    bool scrollTo(const std::string& path);
    void leave();

    std::vector<Thing>& things() { return scenes_[name_].things; }
    bool owesWayBack();
    Choice choose();
    int cost(const std::string& scene, const Thing& thing) const;
    std::vector<std::string> wayUp(std::string scene) const;
    void goTowards(const std::string& scene);

    bool claim(const std::string& what) const;
    void note(const std::string& scene) const;

    const std::filesystem::path notes_;
    Play play_;
    std::map<std::string, Scene> scenes_;
    std::map<std::string, Report> mine_;         // scenes that it was the first to enter
    std::map<std::string, int> fruitless_;       // taps on each family of things, while none of them led on
    std::set<std::string> doors_;                // kinds of things that have led to new scenes
    std::string name_;                           // of the open scene
    std::map<std::string, engine::Vec2> shown_;  // the buttons on the screen
    std::vector<engine::Vec2> emptyFields_;
    std::map<std::string, int> shownBy_;  // the thing whose tap has made each button appear
    int last_ = -1;                       // tapped in this scene
};
