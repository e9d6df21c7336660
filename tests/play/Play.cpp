/*
 * Plays the app as a person would: names are looked up among what is drawn on the screen, turned
 * into points, and fed to the engine as pointer and key events. Game time passes only while frames
 * are stepped, nearly always through `wait`, so each action waits a little for the app to answer.
 * `find` is the base of all looking, `putDown` and `lift` of all touching, and `fingers_`
 * remembers between calls which fingers are down and where. `step` offers the same actions as
 * lines of text. What can't be done throws a `Refused`.
 */
#include "tests/play.h"

#include <fmt/format.h>
#include <unistd.h>

#include <fstream>
#include <iomanip>
#include <iostream>
#include <sstream>

#include "app/startup/Start.h"
#include "courses/content/KelvaroCourseSO.h"
#include "engine/audio/AudioSource.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Drawable.h"
#include "engine/input/HitTest.h"
#include "engine/input/TextInput.h"
#include "playerdata/UserManagerScript.h"

using namespace engine;

namespace {

/// The words on a component that shows any.
std::string textOf(const Component& component) {
    // Looks the field up by name, so it works for any class with a `text`. The type is compared
    // first because the cast below is unchecked.
    const FieldInfo* field = component.classInfo().field("text");
    if (!field || field->type->id != typeid(std::string)) return {};
    return *static_cast<const std::string*>(field->in(component));
}

/// The object or the nearest one above it that goes by that name; none where none does.
SceneObject* named(const std::string& what, SceneObject& object) {
    // The slash before the name makes it match whole parts of a path: "close" fits "panel/close"
    // but not "panel/disclose".
    for (auto* at = &object; at; at = at->parent())
        if (at->name == what || at->path().ends_with("/" + what)) return at;
    return nullptr;
}

bool answersToTouch(const SceneObject& object) {
    return std::ranges::any_of(object.components(), [](auto& component) {
        const Hooks& hooks = component->classInfo().hooks;
        return component->isActiveAndEnabled() && (hooks.press || hooks.click || hooks.drag);
    });
}

bool isServer(const std::string& service) { return service.find("://") != service.npos; }

Play::Hand handNamed(const std::string& name) {
    if (name != "mouse" && name != "touch") throw Play::Refused("there are only mouse and touch to use");
    return name == "mouse" ? Play::Hand::Mouse : Play::Hand::Touch;
}

}  // namespace

/// Something that is on the screen.
struct Play::Sight {
    // Null for a place given as "@320,100". Else it belongs to the engine, so look it up again
    // once time has passed.
    SceneObject* object;
    Rect area;  // in pixels from the lower left corner
    std::string text;
};

// `ownFolder_` is declared before `surroundings_`, so its path exists by now, and before
// `engine_`, so the folder outlives the engine that writes into it.
Play::Play(const Options& options)
    : surroundings_{.title = "Kelvaro",
                    .assetsFolder = KELVARO_ASSETS,
                    .dataFolder = options.data.empty() ? ownFolder_.path : options.data,
                    .cloudFile = isServer(options.cloud) ? "" : options.cloud,
                    .cloudAddress = isServer(options.cloud) ? options.cloud : "",
                    .microphoneFile = options.microphone,
                    .width = options.width,
                    .height = options.height,
                    .hasWindow = false,
                    .seed = options.seed},
      drawsEveryFrame_(options.drawsEveryFrame),
      frameTime_(1. / options.framesPerSecond) {
    surroundings_.date = options.date;
    restart();
    if (options.isFirstStart) return;
    // Done after `restart`, which prepares the app whose data is changed here.
    Kelvaro::userManager().lpdata.isOpeningScreenShown = true;
    Kelvaro::userManager().SaveLPData();
}

Play::~Play() = default;

void Play::resize(int width, int height) {
    // Kept here too, so that a restart comes back in the new size.
    surroundings_.width = width;
    surroundings_.height = height;
    engine_->graphics.resize(width, height);
}

void Play::restart() {
    // The conditions live in the engine and must be taken out before it goes. On the first call,
    // from the constructor, there is none yet and the defaults apply.
    const CloudConditions conditions = engine_ ? engine_->cloud.conditions : CloudConditions();
    fingers_.clear();
    // The old engine ends before the new one begins; assigning alone would have both alive for a
    // while, on the same data folder.
    engine_.reset();
    engine_ = std::make_unique<Engine>(surroundings_);
    engine_->cloud.conditions = conditions;
    Kelvaro::prepare();
}

void Play::cloud(const std::string& condition) {
    const std::map<std::string, CloudConditions> known{
        {"fine", {}},
        {"slow", {.answersAfter = 3}},
        {"away", {.isOffline = true}},
        {"failing", {.isFailing = true}},
        {"never", {.answersAfter = -1}},
    };
    if (!known.contains(condition)) throw Refused(fmt::format("the cloud can't be \"{}\"", condition));
    // Replaces all conditions at once: "away" after "slow" is no longer slow.
    engine_->cloud.conditions = known.at(condition);
}

// Looking

std::vector<Play::Sight> Play::sights() {
    // Without a camera nothing is seen, and the list is empty. What lies behind something else is
    // still listed; `pointAt` looks into that.
    std::vector<Sight> seen;
    const Camera* camera = engine_->graphics.mainCamera();
    if (!camera) return seen;
    const Rect screen{{0, 0}, engine_->graphics.screenSize()};
    for (Drawable* drawable : engine_->world.findAll<Drawable>()) {
        if (!drawable->isActiveAndEnabled()) continue;
        const Bounds bounds = drawable->worldBounds();
        // Cut to the screen: on one 1280 wide, what reaches from -100 to 200 is seen from 0 to
        // 200. What starts at 1300 ends up with its low side above its high side and is left out
        // below.
        const Vec2 low = glm::max(camera->toScreen(bounds.min()), screen.min);
        const Vec2 high = glm::min(camera->toScreen(bounds.max()), screen.max());
        if (low.x >= high.x || low.y >= high.y) continue;
        seen.push_back({&drawable->object(), {low, high - low}, textOf(*drawable)});
    }
    return seen;
}

Play::Sight Play::find(const std::string& what) {
    // The height is turned around, since areas count from the bottom: on a screen 720 high,
    // "@320,100" is the point (320, 620). It has no object and no size.
    if (float x, y; std::sscanf(what.c_str(), "@%f,%f", &x, &y) == 2)
        return {nullptr, {{x, engine_->graphics.screenSize().y - y}, {0, 0}}, {}};
    // A text comes before a name and must match in full; the first one found wins.
    const auto seen = sights();
    for (const Sight& sight : seen)
        if (!sight.text.empty() && sight.text == what) return sight;
    // An object may be known by its name and be seen through all that is below it.
    Sight found{};
    // The first sight with that name above it settles which object is meant. From then on the
    // areas of all sights below it are joined: one from (10, 10) to (50, 30) and one from (40, 20)
    // to (90, 60) make 80 by 50 at (10, 10).
    for (const Sight& sight : seen) {
        if (!found.object) found.object = named(what, *sight.object);
        if (!found.object || !sight.object->isBelow(*found.object)) continue;
        // A width of 0 means that nothing was joined yet. Starting from the sight's own area keeps
        // the corner (0, 0) out of the result.
        const Rect& area = found.area.size.x > 0 ? found.area : sight.area;
        const Vec2 low = glm::min(area.min, sight.area.min);
        found.area = {low, glm::max(area.max(), sight.area.max()) - low};
    }
    if (!found.object) throw Refused(fmt::format("there is no \"{}\" on the screen", what));
    return found;
}

Vec2 Play::pointAt(const std::string& what) {
    const Sight sight = find(what);
    const Vec2 point = sight.area.center();
    // A bare place is taken as it is, whatever lies there.
    if (!sight.object) return point;
    const Hit hit = hitTest(point);
    // A hit on a part of the thing, or on something that contains it, is as good as a hit on the
    // thing itself. Anything else on a canvas covers it.
    if (hit.isOnCanvas && !hit.object->isBelow(*sight.object) && !sight.object->isBelow(*hit.object))
        throw Refused(fmt::format("{} lies over \"{}\"", hit.object->path(), what));
    return point;
}

std::string Play::placeName(Vec2 place) const {
    // The reverse of what `find` reads, rounded to whole pixels: (320, 620) on a height of 720
    // becomes "@320,100".
    return fmt::format("@{:.0f},{:.0f}", place.x, engine_->graphics.screenSize().y - place.y);
}

Rect Play::placeOf(const std::string& what) { return find(what).area; }

void Play::see(const std::string& what) { find(what); }

void Play::missing(const std::string& what) {
    try {
        find(what);
    } catch (const Refused&) {
        return;
    }
    // Stands outside the `try`, or it would be caught there. A place such as "@320,100" is always
    // found and so is always refused here.
    throw Refused(fmt::format("\"{}\" is on the screen", what));
}

std::string Play::tree() {
    std::string lines;
    const float height = engine_->graphics.screenSize().y;
    for (const Sight& sight : sights()) {
        const Rect& area = sight.area;
        // Tells the upper left corner, so the top edge is turned around: with a height of 720, an
        // area whose top is at 650 is listed at 70.
        lines += fmt::format("{:>5.0f},{:<5.0f}{:>5.0f}x{:<5.0f} {}", area.min.x, height - area.max().y,
                             area.size.x, area.size.y, sight.object->path());
        if (!sight.text.empty()) lines += fmt::format("  \"{}\"", sight.text);
        lines += '\n';
    }
    return lines;
}

void Play::shot(const std::filesystem::path& file) {
    // Without drawing there is no picture to read yet, so one frame is drawn first, which also
    // lets one frame of game time pass.
    if (!drawsEveryFrame_) engine_->step(frameTime_);
    if (!writePng(engine_->graphics.read(), file)) throw Refused("the picture can't be written");
}

// Doing

void Play::open(const std::string& scene) {
    auto load = engine_->scenes.load(scene);
    // The failure is asked for after two frames. A scene that is still on its way passes, so
    // callers wait on for it.
    wait(2 * frameTime_);
    if (load->hasFailed) throw Refused("there is no scene " + scene);
}

void Play::wait(double seconds) {
    // Half a frame less, so that rounding in the sum can't add a frame: 0.05 seconds at 60 frames
    // per second are 3 frames, and 0 seconds are one.
    const double end = std::max(seconds, frameTime_) - frameTime_ / 2;  // at least one frame
    for (double time = 0; time < end; time += frameTime_) {
        // Without the focus game time stands still, but the loop still counts its frames and comes
        // to an end.
        const double passing = engine_->hasFocus() ? frameTime_ : 0;
        drawsEveryFrame_ ? engine_->step(passing) : stepUnseen(passing);
        if (!recording_.empty()) recordFrame();
        lookAtTheClock();
    }
}

void Play::interruptAfter(double seconds) { patience_ = Time::now + seconds; }

void Play::lookAtTheClock() {
    if (Time::now < patience_) return;
    // Put back before the throw, so that the interruption comes once and the app can be played on
    // afterwards.
    patience_ = 1e9;
    throw TimeIsUp();
}

void Play::record(const std::filesystem::path& folder) {
    // Must come before the folder changes, as the sound belongs with the pictures of the old one.
    // After pictures 00000 to 00119 it is 00120.wav. The exchange leaves the buffer empty for the
    // next recording, while the numbers go on.
    if (!recordedSound_.empty())
        std::ofstream(recording_ / fmt::format("{:05}.wav", recordedFrames_))
            << AudioClip("recorded", 2, Mixer::rate, std::exchange(recordedSound_, {})).toWav();
    recording_ = folder;
    for (auto* source : engine_->world.findAll<AudioSource>())
        if (source->group == AudioGroup::Music) source->mute = !recording_.empty();
}

void Play::recordFrame() {
    shot(recording_ / fmt::format("{:05}.png", recordedFrames_++));
    // Takes just one frame's length of sound for each picture, so that both stay equally long.
    const std::vector<float> heard = engine_->audio.heard(frameTime_).samples();
    recordedSound_.insert(recordedSound_.end(), heard.begin(), heard.end());
}

/// Pictures are still taken in: a scene on its way waits for them.
void Play::stepUnseen(double passing) {
    engine_->update(passing);
    engine_->graphics.pictures.beginFrame();
    engine_->graphics.pictures.endFrame();
    engine_->world.endOfFrame();
}

int Play::freeFinger() const {
    int finger = 1;
    while (fingers_.contains(finger)) ++finger;
    return finger;
}

Vec2& Play::placeOfFinger(int finger) {
    // The reference lets `move` write the new place. A finger that isn't down is refused here for
    // `move` and `lift` alike.
    if (!fingers_.contains(finger)) throw Refused(fmt::format("finger {} holds nothing", finger));
    return fingers_.at(finger);
}

void Play::putDown(int finger, Vec2 point) {
    while (!engine_->input.isSeen()) wait(frameTime_);  // nobody taps what can't be seen yet
    // Checked before anything is fed or noted, so a refused press leaves the fingers as they were.
    if (finger < 1 || fingers_.contains(finger)) throw Refused(fmt::format("finger {} isn't free", finger));
    if (hand_ == Hand::Mouse && finger > 1) throw Refused("a mouse has no second finger; use touch");
    // A mouse arrives before it presses, so that what lies there can notice it hovering; a finger
    // comes from nowhere.
    if (hand_ == Hand::Mouse) engine_->input.feed(PointerMoved{0, point});
    // Fingers count from 1 and pointers from 0, so finger 1 and the mouse are both pointer 0.
    engine_->input.feed(PointerPressed{finger - 1, point, /*isFinger=*/hand_ == Hand::Touch});
    fingers_[finger] = point;
}

void Play::lift(int finger) {
    engine_->input.feed(PointerReleased{finger - 1, placeOfFinger(finger)});
    fingers_.erase(finger);
}

void Play::hold(int finger, const std::string& what) {
    // Waits below until a press here no longer counts as the second half of a double tap, and
    // looks for the thing again after each frame, since it may move. A bare place doesn't wait,
    // which `doubleTap` relies on.
    Vec2 point = pointAt(what);
    // Whoever looks for a thing takes longer than the second half of a double tap.
    for (const bool isSought = find(what).object; isSought && engine_->touches.isSecondHalf(point);
         point = pointAt(what))
        wait(frameTime_);
    putDown(finger, point);
    wait(0.08);
}

// Uses `placeOf` and not `pointAt`, so the target may be covered, for instance by what the finger
// is dragging.
void Play::move(int finger, const std::string& where) { move(finger, placeOf(where).center()); }

void Play::move(int finger, Vec2 to) {
    const int steps = int(std::lround(1 / (3 * frameTime_)));  // a third of a second
    // The finger's place becomes the target at once, and the old place is kept as the start.
    const Vec2 from = std::exchange(placeOfFinger(finger), to);
    for (int i = 1; i <= steps; ++i) {
        // At 60 frames per second there are 20 steps; the last has a share of 1 and lands on the
        // target.
        engine_->input.feed(PointerMoved{finger - 1, glm::mix(from, to, float(i) / steps)});
        wait(frameTime_);
    }
    wait(0.1);
}

void Play::release(int finger) {
    lift(finger);
    wait(0.1);
}

void Play::tap(const std::string& what) {
    const int finger = freeFinger();
    hold(finger, what);
    release(finger);
}

void Play::doubleTap(const std::string& what) {
    // Turned into a bare place, so that the second tap hits the same spot even if the first one
    // moved or removed the thing, and comes without the wait in `hold`.
    const std::string place = placeName(pointAt(what));
    tap(place);
    tap(place);
}

void Play::drag(const std::string& what, const std::string& where) {
    const int finger = freeFinger();
    // Found before the pick-up, while the dragged thing can't lie over it yet.
    const Vec2 to = pointAt(where);
    hold(finger, what);
    move(finger, to);
    release(finger);
}

std::vector<Play::Thing> Play::things() {
    // A button's picture and its words lead to the same object, which is kept once, with the place
    // found first.
    std::map<int, Thing> found;  // by the id of what answers there
    for (const Sight& sight : sights()) {
        SceneObject* touched = hitTest(sight.area.center()).object;
        while (touched && !answersToTouch(*touched)) touched = touched->parent();
        if (touched) found.emplace(touched->id(), Thing{touched, sight.area.center()});
    }
    std::vector<Thing> all;
    for (const auto& [id, thing] : found) all.push_back(thing);
    return all;
}

void Play::tapEverything(const std::vector<std::string>& except) {
    // One finger does for all, as it is lifted again before the next thing.
    const int finger = freeFinger();
    // The list is made once, before the first tap. Only the points are used, since an object may
    // be gone by its turn.
    for (const auto& [object, point] : things()) {
        // What lies there by now: the taps before may have changed the screen.
        SceneObject* touched = hitTest(point).object;
        if (touched && std::ranges::any_of(except, [&](auto& name) { return named(name, *touched); }))
            continue;
        putDown(finger, point);
        wait(frameTime_);
        lift(finger);
        wait(frameTime_);
    }
}

void Play::type(const std::string& text) {
    // One character at a time, as fingers do.
    for (std::size_t i = 0; i < text.size();) {
        // The bytes of one UTF-8 character stay together: those after the first have 10 as their
        // upper bits, so "é", the bytes C3 A9, goes out as one sign.
        std::size_t end = i + 1;
        while (end < text.size() && (text[end] & 0xC0) == 0x80) ++end;
        const std::string sign = text.substr(i, end - i);
        // Asked anew for each character, since the last one may have opened or closed a field, but
        // kept over the wait, so that a key pressed is also released.
        const bool isText = isTextInputOn();
        if (isText)
            engine_->input.feed(TextTyped{sign});
        else
            engine_->input.feed(KeyPressed{{.key = sign}});
        wait(0.05);
        if (!isText) engine_->input.feed(KeyReleased{sign});
        i = end;
    }
}

void Play::press(const std::string& key) {
    engine_->input.feed(KeyPressed{{.key = key}});
    wait(0.05);
    engine_->input.feed(KeyReleased{key});
    wait(0.05);
}

void Play::passGate() {
    wait(0.1);
    // The answers are named by their value: where the question reads 7, "square49" is dragged.
    const int root = std::stoi(textOf(*find("parentalGate/Panel/question").object->get<Drawable>()));
    drag(fmt::format("square{}", root * root), "parentalGate/Panel/answer");
}

void Play::earnAll() {
    constexpr int mostLevels = 60;  // of a course
    using namespace Kelvaro;
    const auto earn = [](PData& player) {
        for (auto& file :
             std::filesystem::directory_iterator(std::filesystem::path(KELVARO_ASSETS) / "courses")) {
            if (!file.is_regular_file()) continue;
            const auto course =
                assets().content<KelvaroCourseSO>("courses/" + file.path().filename().string());
            // Keys are collected before locked courses are left out, so theirs count too.
            for (const auto& key : course->levels)
                if (key && !key->keyID.empty()) player.AddCollectedKey(key->keyID);
            if (course->isACourseLock) continue;
            player.SetupCourse(course->iD());
            player.SetTopLevelNr(course->iD(), mostLevels);
            for (int level = 0; level < mostLevels; ++level) {
                player.SetLevelGroupSavedStars(course->iD(), level, 3);
                player.SetJLevelProgress(course->iD(), level, {1, 1, 1});
            }
        }
        // Added to what the player has, so each call gives another 500.
        player.kelvaroTokens += 500;
    };
    // Names what `earn` changes; keep the two in step.
    const std::vector<std::string> changed{"jLevelProgresses", "savedStars", "topLevel", "collectedKeys",
                                           "kelvaroTokens"};
    userManager().SavePlayerProgress(earn, changed, /*refresh=*/true);
    wait(0.2);
}

void Play::step(const std::string& line) {
    std::istringstream words(line);
    std::string verb;
    words >> verb;
    if (verb.empty() || verb[0] == '#') return;
    std::vector<std::string> given;
    // Quotes hold words together: tap "Play again" gives one word after the verb. An empty pair of
    // quotes counts as a word too, which is how record "" ends a recording.
    for (std::string word; words >> std::quoted(word);) given.push_back(word);
    // Takes any number of names, so it can't go through the table with its fixed counts.
    if (verb == "tap-everything") return tapEverything(given);
    // Missing words become empty here; the count is checked further down, before anything runs.
    const std::string first = given.size() > 0 ? given[0] : "", second = given.size() > 1 ? given[1] : "";

    // Each verb with the number of words it takes. The functions refer to the local words above,
    // so they are good for this call only.
    const std::map<std::string, std::pair<int, std::function<void()>>> steps = {
        {"open", {1, [&] { open(first); }}},
        {"wait", {1, [&] { wait(std::stod(first)); }}},
        {"tap", {1, [&] { tap(first); }}},
        {"double-tap", {1, [&] { doubleTap(first); }}},
        {"drag", {2, [&] { drag(first, second); }}},
        {"use", {1, [&] { use(handNamed(first)); }}},
        {"hold", {2, [&] { hold(std::stoi(first), second); }}},
        {"move", {2, [&] { move(std::stoi(first), second); }}},
        {"release", {1, [&] { release(std::stoi(first)); }}},
        {"type", {1, [&] { type(first); }}},
        {"press", {1, [&] { press(first); }}},
        {"pass-gate", {0, [&] { passGate(); }}},
        {"earn-all", {0, [&] { earnAll(); }}},
        {"record", {1, [&] { record(first); }}},
        {"see", {1, [&] { see(first); }}},
        {"missing", {1, [&] { missing(first); }}},
        {"tree", {0, [&] { std::cout << tree() << std::flush; }}},
        {"shot", {1, [&] { shot(first); }}},
        {"resize", {2, [&] { resize(std::stoi(first), std::stoi(second)); }}},
        {"focus", {1, [&] { engine_->setFocus(first == "back"); }}},
        {"link", {1, [&] { engine_->links.open(first); }}},
        {"restart", {0, [&] { restart(); }}},
        {"cloud", {1, [&] { cloud(first); }}},
        // As when the battery runs out: nothing is said, saved or closed.
        {"die", {0, [] { _exit(0); }}},
    };
    const auto known = steps.find(verb);
    if (known == steps.end()) throw Refused(fmt::format("there is no step \"{}\"", verb));
    if (int(given.size()) != known->second.first)
        throw Refused(fmt::format("{} takes {} of what follows it", verb, known->second.first));
    known->second.second();
}
