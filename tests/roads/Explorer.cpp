#include "tests/roads/Explorer.h"

#include "courses/map/ScrollViewKelvaroScript.h"
#include "engine/ui/Button.h"
#include "engine/ui/forms/InputField.h"
#include "engine/ui/forms/ScrollView.h"

using namespace engine;

namespace {

constexpr const char* escape = "escape";
constexpr const char* startScreen = "StartSelectionScreen_Current";
/// Stands in mails to the parents. What it opens has no other door.
constexpr const char* mailLink = "kelvaro://open?OpenScreen=";

/// Things that stand together are of one family: the letters of a word, the pictures of a row.
std::string familyOf(const std::string& path) { return path.substr(0, path.rfind('/')); }

}  // namespace

Explorer::Report Explorer::explore(const std::string& wanted, int mostTaps) {
    beginAnew();
    const auto isWanted = [&](auto& scene) { return scene->name == wanted; };
    // The backdrop of a game opens after it.
    for (int tries = 0; tries < 5 && std::ranges::none_of(world().scenes(), isWanted); ++tries)
        play_->wait(0.5);
    if (std::ranges::none_of(world().scenes(), isWanted)) throw Play::Refused("the road leads elsewhere");
    scene_ = scenes().activeName();
    tryWaysBack();
    if (mostTaps == 0) return report_;
    if (!isHere()) comeBack();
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
    way_.clear();
    followRoad(0);
}

void Explorer::followRoad(std::size_t from) {
    for (std::size_t i = from; i < road_.size(); ++i) {
        if (way_.size() == i) way_.push_back(scenes().activeName());
        if (!tap(road_[i])) throw Play::Refused("the road is blocked at " + road_[i]);
    }
    tapped_.clear();
    history_.clear();
}

/// Perhaps from a scene that the road goes through.
void Explorer::comeBack() {
    const auto here = std::ranges::find(way_, scenes().activeName());
    try {
        if (here != way_.end()) followRoad(std::size_t(here - way_.begin()));
    } catch (const Play::Refused&) {
        // it looks different now
    }
    if (!isHere()) beginAnew();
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
    // A row may be on its way to where the child has come to.
    for (int tries = 0; tries < 20 && reachable_.contains(thing) && !shown_.contains(thing); ++tries) {
        for (const Button* button : world().findAll<Button>())
            if (auto* view = button->object().getAbove<ScrollView>();
                view && button->object().path() == thing) {
                // A map that a finger moves no longer follows the avatar.
                if (auto* map = view->get<Kelvaro::ScrollViewKelvaroScript>()) map->stopFollowing();
                view->reveal(*button->object().getAbove<Box>(), /*atOnce=*/true);
            }
        play_->wait(0.3);
        look();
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
    const bool isLink = thing.starts_with(mailLink), isKey = thing == escape;
    if (!isLink && !isKey && !bringToSight(thing)) return false;
    const std::string before = scenes().activeName();
    const auto reachableBefore = reachable_;
    history_.push_back(thing);
    if (isKey) {
        play_->press(thing);
    } else if (isLink) {
        links().open(thing);
    } else {
        fillForm();
        play_->tap(play_->placeName(shown_.at(thing)));
    }
    settle();
    look();
    // A mascot may have to walk there first.
    for (int tries = 0; tries < 10 && scenes().activeName() == before && reachable_ == reachableBefore;
         ++tries)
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
    comeBack();
    leave([&] {
        if (shown_.contains(corner)) tap(corner);
    });
    report_.buttonLeadsTo = arrivedAt();
}

// Deciding

/// What a tap has brought comes next. Where it brings the same window again, as each level of a map does,
/// only the doors there are worth another try.
void Explorer::plan(const std::set<std::string>& before, const Road& taps) {
    std::vector<Road> next;
    for (const std::string& thing : reachable_) {
        const bool isNew = known_.insert(thing).second;
        if (before.contains(thing) || (!isNew && !doors_.contains(thing))) continue;
        next.push_back(taps);
        next.back().push_back(thing);
    }
    // An arrow may bring yet more.
    if (!next.empty() && !taps.empty() && shown_.contains(taps.back())) {
        next.insert(next.begin(), taps);
        next.front().push_back(taps.back());
    }
    planned_.insert(planned_.begin(), next.begin(), next.end());
}

/// Does all but the last of these taps, unless they are done.
bool Explorer::repeat(const Road& taps) {
    const Road first(taps.begin(), taps.end() - 1);
    if (tapped_ == first && isHere()) return true;
    const bool hasRepeats = std::set(taps.begin(), taps.end()).size() < taps.size();
    if (!hasRepeats && isHere() && !bringToSight(taps[0])) tap(escape);
    if (!isHere()) comeBack();
    if (hasRepeats || !bringToSight(taps[0])) beginAnew();
    tapped_.clear();
    for (const std::string& thing : first) {
        if (!tap(thing) || !isHere()) return false;
        tapped_.push_back(thing);
    }
    return true;
}

void Explorer::attempt(const Road& taps) {
    constexpr int enough = 8;
    const std::string& thing = taps.back();
    int& fruitless = fruitless_[familyOf(thing)];
    if (fruitless >= enough || !repeat(taps)) return;
    const auto before = reachable_;
    const auto placeOfThing = [&] { return shown_.contains(thing) ? shown_.at(thing) : Vec2(); };
    bringToSight(thing);
    const Vec2 place = placeOfThing();
    if (!tap(thing)) return;
    if (isHere()) {
        const std::size_t planned = planned_.size();
        plan(before, taps);
        // A card that has come to the middle opens at the next tap.
        if (placeOfThing() != place && (taps.size() == 1 || taps[taps.size() - 2] != thing)) {
            planned_.push_front(taps);
            planned_.front().push_back(thing);
        }
        if (planned_.size() == planned) ++fruitless;
        if (reachable_ != before) tapped_ = taps;
        return;
    }
    if (taps.size() > 1) doors_.insert(thing);
    play_->wait(1);  // a game's backdrop opens after it
    for (const auto& scene : world().scenes()) report_.found.push_back({scene->name, taps});
    if (history_ != taps) report_.found.push_back({scenes().activeName(), history_});
    tap(escape);
    tapped_.clear();
    history_.clear();
}
