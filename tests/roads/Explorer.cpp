#include "tests/roads/Explorer.h"

#include <regex>

#include "engine/ui/Button.h"
#include "engine/ui/forms/InputField.h"
#include "engine/ui/forms/ScrollView.h"

using namespace engine;

namespace {

constexpr const char* startScreen = "StartSelectionScreen_Current";
/// Stands in mails to the parents. What it opens has no other door.
constexpr const char* mailLink = "kelvaro://open?OpenScreen=";

/// Things that are alike count as one: the letters of a word, the pictures of a row.
std::string kindOf(const std::string& path) {
    static const std::regex numbers("[0-9]+|_[a-z]\\b");
    return std::regex_replace(path, numbers, "#");
}

}  // namespace

Explorer::Report Explorer::explore(int mostTaps) {
    beginAnew();
    scene_ = scenes().activeName();
    report_.scenes = {scene_};
    for (const auto& scene : world().scenes())
        if (scene->name != scene_) report_.scenes.push_back(scene->name);
    tryWaysBack();
    if (!isHere()) beginAnew();
    if (scene_ == startScreen)
        for (const char* screen : {"SignUpScreen", "NotificationScreen"})
            planned_.push_back({std::string(mailLink) + screen});
    plan({}, {});
    for (int taps = 0; taps < mostTaps && !planned_.empty(); ++taps) {
        const Road next = planned_.front();
        planned_.pop_front();
        attempt(next);
    }
    return report_;
}

/// With a new device, from the first start.
void Explorer::beginAnew() {
    play_.reset();
    play_.emplace(Play::Options{
        .width = 640, .height = 360, .drawsEveryFrame = false, .framesPerSecond = 10, .isFirstStart = true});
    play_->open("LoadingScene");
    settle();
    play_->earnAll();  // to play all levels would take days
    play_->wait(1.5);
    look();
    for (const std::string& thing : road_)
        if (!tap(thing)) throw Play::Refused("the road is blocked at " + thing);
    tapped_.clear();
}

bool Explorer::isHere() const { return scenes().activeName() == scene_; }

// Looking

void Explorer::settle() {
    constexpr int longest = 20;  // seconds
    play_->wait(0.6);
    if (scenes().activeName() != "LoadingScene") return;
    for (double waited = 0; waited < longest && scenes().activeName() == "LoadingScene"; waited += 0.5)
        play_->wait(0.5);
    play_->wait(1.5);
}

void Explorer::look() {
    shown_.clear();
    reachable_.clear();
    emptyFields_.clear();
    for (const Play::Thing& thing : play_->things()) {
        if (thing.object->get<Button>()) shown_.emplace(thing.object->path(), thing.place);
        const auto* field = thing.object->get<InputField>();
        if (field && field->text.empty()) emptyFields_.push_back(thing.place);
    }
    for (const auto& [path, place] : shown_) reachable_.insert(path);
    for (const Button* button : world().findAll<Button>())
        if (button->canBeUsed() && button->object().getAbove<ScrollView>())
            reachable_.insert(button->object().path());
}

bool Explorer::bringToSight(const std::string& thing) {
    if (shown_.contains(thing)) return true;
    for (const Button* button : world().findAll<Button>()) {
        if (button->object().path() != thing) continue;
        auto* view = button->object().getAbove<ScrollView>();
        const Box* box = button->object().getAbove<Box>();
        if (!view || !box) return false;
        view->reveal(*box, /*atOnce=*/true);
        play_->wait(0.3);
        look();
        break;
    }
    return shown_.contains(thing);
}

/// Where each screen has its way back.
std::string Explorer::cornerButton() const {
    const float height = graphics().screenSize().y;
    const auto corner = std::ranges::min_element(
        shown_, {}, [&](const auto& thing) { return thing.second.x + height - thing.second.y; });
    return corner == shown_.end() ? "" : corner->first;
}

// Doing

void Explorer::fillForm() {
    constexpr std::size_t most = 3;
    if (emptyFields_.size() > most) emptyFields_.resize(most);
    for (const Vec2 place : emptyFields_) {
        play_->tap(play_->placeName(place));
        play_->type("Ida");
    }
}

/// And looks what comes of it.
bool Explorer::tap(const std::string& thing) {
    const bool isLink = thing.starts_with(mailLink);
    if (!isLink && !bringToSight(thing)) return false;
    const std::string before = scenes().activeName();
    const auto reachableBefore = reachable_;
    fillForm();
    isLink ? links().open(thing) : play_->tap(play_->placeName(shown_.at(thing)));
    settle();
    look();
    // A mascot may have to walk there first.
    for (int tries = 0; tries < 5 && scenes().activeName() == before && reachable_ == reachableBefore; ++tries)
        settle(), look();
    if (world().findByName("parentalGate")) play_->passGate(), play_->wait(1), settle(), look();
    return true;
}

/// To the scene before this one, as far as that takes no more than what closes a window first.
void Explorer::leave(const std::function<void()>& how) {
    for (int tries = 0; tries < 4 && isHere(); ++tries) how(), settle();
    look();
}

/// The escape key has to press the button in the corner, or both have to lead to one place.
void Explorer::tryWaysBack() {
    const auto arrivedAt = [this] { return isHere() ? "nowhere" : scenes().activeName(); };
    const std::string corner = cornerButton();
    const auto isPressed = std::make_shared<bool>();
    for (Button* button : world().findAll<Button>())
        if (button->object().path() == corner) button->onClick.connect([isPressed] { *isPressed = true; });
    leave([this] { play_->press("escape"); });
    report_.escapeLeadsTo = report_.buttonLeadsTo = arrivedAt();
    if (*isPressed) return;
    beginAnew();
    leave([&] { if (shown_.contains(corner)) tap(corner); });
    report_.buttonLeadsTo = arrivedAt();
}

// Deciding

/// What a tap has brought comes next. Where it brings the same window again, as each level of a map does,
/// only the doors there are worth another try.
void Explorer::plan(const std::set<std::string>& before, const Road& taps) {
    std::vector<Road> next;
    for (const std::string& thing : reachable_) {
        if (before.contains(thing) || (!known_.insert(thing).second && !doors_.contains(thing))) continue;
        next.push_back(taps);
        next.back().push_back(thing);
    }
    // An arrow may bring yet more.
    if (!next.empty() && !taps.empty() && shown_.contains(taps.back())) {
        next.push_back(taps);
        next.back().push_back(taps.back());
    }
    planned_.insert(planned_.begin(), next.begin(), next.end());
}

/// Does all but the last of these taps, unless they are done.
bool Explorer::repeat(const Road& taps) {
    const Road first(taps.begin(), taps.end() - 1);
    if (tapped_ == first && isHere()) return true;
    const bool hasRepeats = std::set(taps.begin(), taps.end()).size() < taps.size();
    if (!hasRepeats && isHere() && !bringToSight(taps[0])) play_->press("escape"), settle(), look();
    if (hasRepeats || !isHere() || !bringToSight(taps[0])) beginAnew();
    for (const std::string& thing : first)
        if (!tap(thing) || !isHere()) return false;
    tapped_ = first;
    return true;
}

void Explorer::attempt(const Road& taps) {
    constexpr int enough = 4;
    const std::string& thing = taps.back();
    int& fruitless = fruitless_[kindOf(thing)];
    if (fruitless >= enough || !repeat(taps)) return;
    const auto before = reachable_;
    if (!tap(thing)) return;
    if (isHere()) {
        const std::size_t planned = planned_.size();
        plan(before, taps);
        if (planned_.size() == planned) ++fruitless;
        if (reachable_ != before) tapped_ = taps;
        return;
    }
    doors_.insert(thing);
    Road road = road_;
    road.insert(road.end(), taps.begin(), taps.end());
    report_.found.push_back({scenes().activeName(), road});
    tapped_.clear();
    play_->press("escape");
    settle();
    look();
}
