#include "tests/roads/Explorer.h"

#include <fcntl.h>
#include <unistd.h>

#include <fstream>
#include <regex>
#include <set>

#include "engine/files/Records.h"
#include "engine/ui/Button.h"
#include "engine/ui/forms/InputField.h"
#include "engine/ui/forms/ScrollView.h"

using namespace engine;

namespace {

constexpr const char* startScreen = "StartSelectionScreen_Current";
/// Stands in mails to the parents. What it opens has no other door.
constexpr const char* mailLink = "kelvaro://open?OpenScreen=";

/// Things that are alike count as one: the letters of a word, the levels of a map.
std::string kindOf(const std::string& path) {
    static const std::regex numbers("[0-9]+|_[a-z]\\b");
    return std::regex_replace(path, numbers, "#");
}

/// Things that stand together, such as the animals of a landscape, on whichever map; and all of one panel.
std::array<std::string, 2> families(const std::string& path) {
    std::size_t end = 0;
    for (int level = 0; level < 3 && end != path.npos; ++level) end = path.find('/', end + 1);
    return {kindOf(path.substr(0, path.rfind('/'))), "in " + path.substr(0, end)};
}

}  // namespace

Explorer::Explorer(std::filesystem::path notes, bool isFirstStart)
    : notes_(std::move(notes)),
      play_({.width = 640,
             .height = 360,
             .drawsEveryFrame = false,
             .framesPerSecond = 10,
             .isFirstStart = isFirstStart}) {}

void Explorer::explore(const std::function<bool()>& hasEnough) {
    play_.open("LoadingScene");
    settle();
    // To play all levels would take days.
    play_.earnAll();
    enter();
    while (!hasEnough()) {
        if (owesWayBack()) {
            leave();
            continue;
        }
        const Choice next = choose();
        if (next.thing < 0) return;
        if (next.scene != name_)
            goTowards(next.scene);
        else if (reveal(next.thing))
            tap(next.thing);
        else
            ++scenes_[next.scene].things[std::size_t(next.thing)].misses;
    }
}

// Looking

void Explorer::settle() {
    constexpr int longest = 20;  // seconds
    play_.wait(0.6);
    for (double waited = 0; waited < longest && scenes().activeName() == "LoadingScene"; waited += 0.5)
        play_.wait(0.5);
}

/// Notes what has appeared since the last look.
void Explorer::look() {
    const auto before = std::exchange(shown_, {});
    emptyFields_.clear();
    for (const Play::Thing& thing : play_.things()) {
        if (thing.object->get<Button>()) shown_.emplace(thing.object->path(), thing.place);
        const auto* field = thing.object->get<InputField>();
        if (field && field->text.empty()) emptyFields_.push_back(thing.place);
    }
    std::set<std::string> paths;
    for (const auto& [path, place] : shown_) paths.insert(path);
    bool hasClosed = last_ >= 0;  // what has gone with its own tap shows what was there before it
    for (const Button* button : world().findAll<Button>()) {
        const std::string path = button->object().path();
        if (last_ >= 0 && path == things()[std::size_t(last_)].path) hasClosed = false;
        if (button->canBeUsed() && button->object().getAbove<ScrollView>()) paths.insert(path);
    }
    for (const std::string& path : paths) {
        if (before.contains(path) || (shownBy_.contains(path) && (hasClosed || !shown_.contains(path))))
            continue;
        const auto isKnown = [&](const Thing& thing) {
            return thing.path == path && (thing.opener == -1 || thing.opener == last_);
        };
        shownBy_[path] = last_;
        if (std::ranges::none_of(things(), isKnown)) things().push_back({path, last_});
    }
    const auto hasMoved = [&](const auto& thing) {
        const auto old = before.find(thing.first);
        return old != before.end() && glm::distance(old->second, thing.second) > 30;
    };
    if (last_ >= 0 && std::ranges::count_if(shown_, hasMoved) >= 2) lookAgainAtDoors(before);
}

/// When things have moved on, as cards in a row do, a door that has stayed may lead elsewhere.
void Explorer::lookAgainAtDoors(const std::map<std::string, Vec2>& before) {
    for (const auto& [path, to] : here().doors) {
        const auto now = shown_.find(path);
        const auto old = before.find(path);
        if (now == shown_.end() || old == before.end() || now->second != old->second) continue;
        const auto isKnown = [&](const Thing& thing) { return thing.path == path && thing.opener == last_; };
        if (here().fixedDoors.contains(path) || std::ranges::any_of(things(), isKnown)) continue;
        shownBy_[path] = last_;
        things().push_back({.path = path, .opener = last_, .isSecondLook = true});
    }
}

/// It can be tapped just now, and is what it was when it was found.
bool Explorer::isAtHand(const std::string& scene, const Thing& thing) const {
    if (scene == name_ && thing.path.starts_with(mailLink)) return true;
    if (scene != name_ || !shown_.contains(thing.path)) return false;
    const auto opener = shownBy_.find(thing.path);
    return thing.opener < 0 || (opener != shownBy_.end() && opener->second == thing.opener);
}

/// After a change of scene.
void Explorer::enter() {
    const std::string before = std::exchange(name_, scenes().activeName());
    const int door = std::exchange(last_, -1);
    play_.wait(1.5);
    const bool isNew = !scenes_.contains(name_);
    if (isNew || (door >= 0 && wayUp(before).size() + 1 < wayUp(name_).size())) {
        scenes_[name_].cameFrom = name_ == startScreen ? "" : before;
        scenes_[name_].door = door;
    }
    if (isNew) {
        if (claim("scene " + name_)) {
            Report& report = mine_[name_];
            report.cameFrom = before;
            for (int at = door; at >= 0; at = scenes_[before].things[std::size_t(at)].opener)
                report.taps.insert(report.taps.begin(), scenes_[before].things[std::size_t(at)].path);
            note(name_);
        } else if (!before.empty()) {
            scenes_[name_].isOthers = true;
        }
    }
    // What has opened beside it, such as the backdrop of a game, is left with it.
    for (const auto& scene : world().scenes())
        if (scene->name != name_ && claim("scene " + scene->name))
            mine_[scene->name].taps = {"with " + name_}, note(scene->name);
    shown_.clear();
    shownBy_.clear();
    look();
    if (!isNew) return;
    scenes_[name_].corner = cornerButton();
    if (name_ == startScreen)
        for (const char* screen : {"SignUpScreen", "NotificationScreen"})
            things().push_back({std::string(mailLink) + screen, -1});
}

/// Where each screen has its way back.
std::string Explorer::cornerButton() const {
    const float height = graphics().screenSize().y;
    const auto corner = std::ranges::min_element(
        shown_, {}, [&](const auto& thing) { return thing.second.x + height - thing.second.y; });
    return corner == shown_.end() ? "" : corner->first;
}

// Doing

void Explorer::tapAt(Vec2 place) {
    play_.tap(play_.placeName(place));
    settle();
}

void Explorer::fillForm() {
    constexpr std::size_t most = 3;
    if (emptyFields_.size() > most) emptyFields_.resize(most);
    for (const Vec2 place : std::exchange(emptyFields_, {})) {
        play_.tap(play_.placeName(place));
        play_.type("Ida");
    }
}

void Explorer::tap(int thing) {
    const std::string path = things()[std::size_t(thing)].path;
    things()[std::size_t(thing)].isDone = true;
    ++scenes_[name_].taps[kindOf(path)];
    for (const std::string& family : families(path)) ++fruitless_[family];
    ++scenes_[name_].barren;
    if (const int opener = things()[std::size_t(thing)].opener; opener >= 0)
        ++things()[std::size_t(opener)].fruitless;
    fillForm();
    last_ = thing;
    if (path.starts_with(mailLink))
        links().open(path), settle();
    else
        tapAt(shown_.at(path));
    // A mascot may have to walk there first.
    const std::size_t known = things().size();
    for (double waited = 0; waited < 3 && scenes().activeName() == name_ && things().size() == known;
         waited += 0.5) {
        play_.wait(0.5);
        if (scenes().activeName() == name_) look();
    }
    settle();
    if (scenes().activeName() == name_ && world().findByName("parentalGate"))
        play_.passGate(), settle(), play_.wait(1), settle();
    if (scenes().activeName() == name_) return look();
    const auto [door, isFirst] = here().doors.emplace(path, scenes().activeName());
    if (!isFirst && door->second == scenes().activeName()) here().fixedDoors.insert(path);
    if (!scenes_.contains(scenes().activeName())) {
        scenes_[name_].barren = 0;
        for (int door = thing; door >= 0; door = things()[std::size_t(door)].opener) {
            const std::string& doorPath = things()[std::size_t(door)].path;
            doors_.insert(kindOf(doorPath));
            for (const std::string& family : families(doorPath)) fruitless_[family] = -1000;
        }
    }
    enter();
}

bool Explorer::scrollTo(const std::string& path) {
    for (const Button* button : world().findAll<Button>()) {
        if (button->object().path() != path) continue;
        auto* view = button->object().getAbove<ScrollView>();
        const Box* box = button->object().getAbove<Box>();
        if (!view || !box) return false;
        view->reveal(*box, /*atOnce=*/true);
        play_.wait(0.3);
        look();
        return shown_.contains(path);
    }
    return false;
}

/// Brings it onto the screen, by the taps that it took the first time.
bool Explorer::reveal(int thing) {
    const Thing wanted = scenes_[name_].things[std::size_t(thing)];
    const std::string scene = name_;
    if (isAtHand(scene, wanted)) return true;
    const auto shownBy = shownBy_.find(wanted.path);
    if (shownBy != shownBy_.end() && shownBy->second == wanted.opener && scrollTo(wanted.path)) return true;
    if (wanted.opener >= 0 && last_ != wanted.opener) {
        if (!reveal(wanted.opener)) return false;
        tap(wanted.opener);
        if (name_ != scene) return false;
    }
    if (shown_.contains(wanted.path) || scrollTo(wanted.path)) return true;
    if (wanted.opener >= 0) return false;
    if (shown_.contains(scenes_[name_].corner)) return false;
    play_.press("escape");  // what lies over it
    settle();
    if (scenes().activeName() != name_) return enter(), false;
    look();
    return shown_.contains(wanted.path) || scrollTo(wanted.path);
}

/// By the escape key. It has to press the button in the corner, or that is tried the next time: both have to
/// lead to one place.
void Explorer::leave() {
    const std::string from = name_, corner = cornerButton();
    Report* report = mine_.contains(from) ? &mine_.at(from) : nullptr;
    const bool triesButton = report && !report->escapeLeadsTo.empty() && report->wayBackLeadsTo.empty();
    const auto isPressed = std::make_shared<bool>();
    for (Button* button : world().findAll<Button>())
        if (button->object().path() == corner) button->onClick.connect([isPressed] { *isPressed = true; });
    for (int tries = 0; tries < 4 && scenes().activeName() == from; ++tries) {
        triesButton&& shown_.contains(corner) ? play_.tap(play_.placeName(shown_.at(corner)))
                                              : play_.press("escape");
        settle();
        if (scenes().activeName() == from) play_.wait(1), settle();
    }
    const std::string to = scenes().activeName() == from ? "nowhere" : scenes().activeName();
    if (to == "nowhere") {
        play_.restart();
        play_.open("LoadingScene");
        settle();
    }
    if (report && report->wayBackLeadsTo.empty()) {
        if (!triesButton) report->escapeLeadsTo = to;
        if (*isPressed) report->wayBack = corner, report->wayBackLeadsTo = to;
        if (triesButton && !*isPressed) report->wayBackLeadsTo = "nowhere";
        note(from);
    }
    last_ = -1;
    enter();
}

// Deciding

/// A scene is left at once, which shows the ways back.
bool Explorer::owesWayBack() {
    const auto mine = mine_.find(name_);
    return mine != mine_.end() && !mine->second.cameFrom.empty() && mine->second.wayBackLeadsTo.empty();
}

/// From there to the scene where it began.
std::vector<std::string> Explorer::wayUp(std::string scene) const {
    std::vector<std::string> way{scene};
    while (!scenes_.at(scene).cameFrom.empty() && way.size() < 20)
        way.push_back(scene = scenes_.at(scene).cameFrom);
    return way;
}

int Explorer::cost(const std::string& name, const Thing& thing) const {
    const Scene& scene = scenes_.at(name);
    const auto taps = scene.taps.find(kindOf(thing.path));
    // What a panel holds is soon seen.
    const int opened = thing.opener < 0 ? 0 : scene.things[std::size_t(thing.opener)].fruitless;
    const int hops = name == name_ ? 0 : 1 + int(wayUp(name).size() + wayUp(name_).size()) / 2;
    int sum = 8 * int(wayUp(name).size()) + 2 * hops + 10 * thing.misses + scene.barren / 2;
    sum += taps == scene.taps.end() ? 0 : 4 * taps->second;
    for (const std::string& family : families(thing.path))
        if (const auto known = fruitless_.find(family); known != fruitless_.end())
            sum += std::clamp(3 * known->second, 0, 15);
    if (opened > 2) sum += 2 * opened;
    if (doors_.contains(kindOf(thing.path))) sum -= 8;
    if (thing.isSecondLook) sum += scene.fixedDoors.contains(thing.path) ? 200 : 6;
    if (thing.isOthers || scene.isOthers) sum += 25;
    if (thing.path == scene.corner) sum += 100;
    if (name == name_ && !isAtHand(name, thing)) sum += 2;
    return sum;
}

/// What it has tried least, and doesn't have far to go to.
Explorer::Choice Explorer::choose() {
    while (true) {
        for (const auto& [name, report] : mine_)
            if (name != name_ && !report.escapeLeadsTo.empty() && report.wayBackLeadsTo.empty())
                return {name, 0};
        Choice best;
        int lowest = 200;
        for (auto& [name, scene] : scenes_)
            for (std::size_t i = 0; i < scene.things.size(); ++i)
                if (const Thing& thing = scene.things[i]; !thing.isDone && thing.misses < 3)
                    if (const int price = cost(name, thing); price < lowest)
                        lowest = price, best = {name, int(i)};
        if (best.thing < 0) return best;
        Thing& thing = scenes_[best.scene].things[std::size_t(best.thing)];
        const std::string opener =
            thing.opener < 0 ? "" : scenes_[best.scene].things[std::size_t(thing.opener)].path;
        if (thing.isOthers || thing.misses > 0 || claim(best.scene + opener + thing.path)) return best;
        thing.isOthers = true;
    }
}

/// One scene up, or one down.
void Explorer::goTowards(const std::string& scene) {
    const auto way = wayUp(scene);
    const auto here = std::ranges::find(way, name_);
    if (here == way.end() && !scenes_[name_].cameFrom.empty()) return leave();
    if (here == way.end()) {  // the first-run screens are seen once
        for (Thing& thing : scenes_[scene].things) ++thing.misses;
        return;
    }
    const std::string next = *(here - 1);
    const int door = scenes_[next].door;
    if (door >= 0 && reveal(door)) tap(door);
    if (name_ == next) return;
    for (Thing& thing : scenes_[next].things) ++thing.misses;  // that door leads elsewhere now
}

// Sharing

bool Explorer::claim(const std::string& what) const {
    const auto mark = notes_ / fmt::format("{:016x}", std::hash<std::string>()(what));
    const int file = open(mark.c_str(), O_CREAT | O_EXCL | O_WRONLY, 0600);
    if (file >= 0) close(file);
    return file >= 0;
}

void Explorer::note(const std::string& scene) const {
    std::ofstream(notes_ / (scene + ".json")) << toJson(mine_.at(scene));
}
