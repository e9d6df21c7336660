#pragma once

#include <deque>
#include <map>
#include <optional>
#include <set>

#include "tests/play.h"

/// Follows a road from the first start to a scene, leaves it by its ways back, then tries what is to be
/// tapped there, and tells which scenes that has opened. Nobody tells it what leads where.
class Explorer {
public:
    /// The buttons to tap, one after the other.
    using Road = std::vector<std::string>;

    struct Discovery {
        std::string scene;
        Road road;

        FIELDS(scene, road)
    };
    struct Report {
        std::string escapeLeadsTo;  // a scene
        std::string buttonLeadsTo;  // that in the corner
        std::vector<Discovery> found;
        std::string trouble;  // why the end of the road wasn't reached

        FIELDS(escapeLeadsTo, buttonLeadsTo, found, trouble)
    };

    explicit Explorer(Road road) : road_(std::move(road)) {}

    /// `wanted` is the scene at the end of the road. Throws when it isn't there.
    Report explore(const std::string& wanted, int mostTaps);

private:
    void beginAnew();
    void followRoad(std::size_t from);
    void comeBack();
    bool isHere() const;
    void settle();
    void look();
    bool bringToSight(const std::string& thing);
    void fillForm();
    bool tap(const std::string& thing);
    void leave(const std::function<void()>& how);
    void tryWaysBack();
    std::string cornerButton() const;

    void plan(const std::set<std::string>& before, const Road& taps);
    bool repeat(const Road& taps);
    void attempt(const Road& taps);

    const Road road_;
    Report report_;
    std::optional<Play> play_;
    std::string scene_;                          // at the end of the road
    std::vector<std::string> way_;               // the scene of each tap of the road
    std::map<std::string, engine::Vec2> shown_;  // the buttons on the screen
    std::set<std::string> reachable_;            // these, and those to scroll to
    std::vector<engine::Vec2> emptyFields_;

    Road tapped_;                           // what has brought what is on the screen
    Road history_;                          // all taps since the scene opened
    std::deque<Road> planned_;              // the next one first
    std::set<std::string> known_, doors_;   // of the things here; doors have led to other scenes
    std::map<std::string, int> fruitless_;  // taps on each family of things
};
