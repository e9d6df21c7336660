/*
 * Drives the app with randomly chosen steps and throws as soon as something looks wrong. play()
 * draws a habit by weight; the habit turns into text steps, and act() writes each to the diary,
 * hands it to Play and notes the screen it led to. The log is checked after each habit. Belongings
 * are compared around restarts and at home, and memory is measured at each start. The random draws
 * come from one generator, so adding or reordering a draw changes the whole journey of a seed.
 */
#include "tests/monkey/Monkey.h"

#include <fmt/format.h>
#include <malloc.h>

#include <numeric>

#include "engine/core/Log.h"
#include "engine/core/Pattern.h"

using namespace engine;

namespace {

constexpr const char *startScreen = "StartSelectionScreen_Current", *firstRun = "Onboarding_Quorvan_Current";

// The exception ends play() and goes to its caller; no check goes on after a complaint.
[[noreturn]] void complain(const std::string& complaint) { throw std::runtime_error(complaint); }

/// Things that are alike count as one: the letters of a word, the levels of a map.
std::string kindOf(const SceneObject& object) {
    // Runs of digits, and an underscore with one small letter at the very end, become #. So
    // Map/Level7 and Map/Level12 share a count, as do Word/letter_a and Word/letter_b. The scene's
    // name in front stays as it is.
    static const Pattern numbers("[0-9]+|_[a-z]$");
    return scenes().activeName() + numbers.replaceAll(object.path(), [](auto&) { return "#"; });
}

#if defined(__SANITIZE_ADDRESS__) || __has_feature(address_sanitizer)
// AddressSanitizer puts its own allocator in place of malloc, so the C library's figures wouldn't
// show what is in use.
extern "C" std::size_t __sanitizer_get_current_allocated_bytes();
double megabytesInUse() { return double(__sanitizer_get_current_allocated_bytes()) / 1e6; }
#else
// Blocks in use on the heap, plus the large ones that were mapped on their own.
double megabytesInUse() { return double(mallinfo2().uordblks + mallinfo2().hblkhd) / 1e6; }
#endif

}  // namespace

Play::Options Monkey::options(std::uint64_t seed) {
    return {.width = 640,
            .height = 360,
            .seed = seed,
            .drawsEveryFrame = false,
            .framesPerSecond = 20,
            .isFirstStart = true};
}

// Has to agree with options(): a journey is repeated from these words, and with another size, seed
// or frame rate the same steps could lead elsewhere.
std::string Monkey::optionsInWords(std::uint64_t seed) {
    return fmt::format("--size 640x360 --seed {} --quick --frames 20 --first-start", seed);
}

Monkey::Monkey(std::uint64_t seed, const std::filesystem::path& diary)
    : chance_(seed), diary_(diary), play_(options(seed)) {
    // Drops what was logged while Play was set up, so that checkLog judges the journey alone.
    takeLogLines();
}

void Monkey::act(const std::string& step) {
    diary_ << step << std::endl;  // it has to be there when the app falls over
    play_.step(step);
    // A visit is counted on arrival, so further steps on the same screen add nothing.
    if (scenes().activeName() == screen_) return;
    screen_ = scenes().activeName();
    ++seen_[screen_];
}

void Monkey::play(const std::function<bool()>& hasEnough) {
    const std::pair<int, void (Monkey::*)()> habits[]{
        {600, &Monkey::tapThing},      {60, &Monkey::tapAnywhere}, {100, &Monkey::dragThing},
        {30, &Monkey::useManyFingers}, {40, &Monkey::pressKey},    {40, &Monkey::typeText},
        {10, &Monkey::resize},         {8, &Monkey::lookAway},     {12, &Monkey::changeCloud},
        {4, &Monkey::openLink},        {3, &Monkey::restart},      {60, &Monkey::wait},
        {20, &Monkey::lookAround},     {6, &Monkey::goHome},
    };
    // The weights add up to 993, so tapThing gets about six turns in ten. The sum is taken from
    // the table, which can thus be changed freely.
    int all = 0;
    for (const auto& [weight, act] : habits) all += weight;
    start();
    while (!hasEnough()) {
        // Walks through the table until the number is used up: 650 - 600 leaves 50, and 50 - 60
        // falls below zero, so it is tapAnywhere. The number is less than the sum, so the walk
        // stops within the table.
        int choice = int(below(std::size_t(all)));
        const auto* habit = habits;
        while ((choice -= habit->first) >= 0) ++habit;
        (this->*habit->second)();
        checkLog();
    }
    // Ends at home and starts once more, so that the last gains, too, have to outlive a restart.
    goHome();
    restart();
}

void Monkey::start() {
    act("open LoadingScene");
    act("wait 5");
    // Measured at the same point of each start, before anything else is opened, or the values
    // couldn't be compared.
    checkMemory();
    checkBelongings();
    if (below(2)) act("earn-all");
}

// What it does

std::string Monkey::anywhere() {
    const Vec2 size = graphics().screenSize();
    return play_.placeName({float(below(std::size_t(size.x))), float(below(std::size_t(size.y)))});
}

std::string Monkey::placeOfSomething() {
    const auto things = play_.things();
    // The empty list has to be asked about first, as below(0) would divide by zero. One time in
    // four it picks any place even so.
    return things.empty() || below(4) == 0 ? anywhere() : play_.placeName(things[below(things.size())].place);
}

/// Mostly that which it has touched least.
void Monkey::tapThing() {
    // Half the time the gate is passed, and otherwise tapped at like anything else.
    if (world().findByName("parentalGate") && below(2)) return act("pass-gate");
    const auto things = play_.things();
    if (things.empty()) return act("wait 1");
    // A kind that was never touched gets an entry of 0 here, and so goes before those that were.
    const auto touches = [&](const Play::Thing& thing) { return touched_[kindOf(*thing.object)]; };
    // The best of seven draws, in which a thing may turn up twice. That favours the seldom touched
    // without shutting out the rest.
    const Play::Thing* chosen = &things[below(things.size())];
    for (int look = 0; look < 6; ++look)
        if (const auto& other = things[below(things.size())]; touches(other) < touches(*chosen))
            chosen = &other;
    // Counted before the tap, which may change the scene and with it the name of the kind.
    ++touched_[kindOf(*chosen->object)];
    diary_ << "# " << chosen->object->path() << '\n';
    act("tap " + play_.placeName(chosen->place));
    if (below(3) == 0) wait();
}

void Monkey::tapAnywhere() { act("tap " + anywhere()); }

void Monkey::dragThing() { act("drag " + placeOfSomething() + " " + placeOfSomething()); }

void Monkey::useManyFingers() {
    // Two to five fingers. They are all down before the first one moves, and are lifted in reverse
    // order.
    const int fingers = 2 + int(below(4));
    act("use touch");
    for (int finger = 1; finger <= fingers; ++finger)
        act(fmt::format("hold {} {}", finger, placeOfSomething()));
    for (int finger = 1; finger <= fingers; ++finger)
        if (below(2)) act(fmt::format("move {} {}", finger, placeOfSomething()));
    for (int finger = fingers; finger >= 1; --finger) act(fmt::format("release {}", finger));
    // Otherwise touch stays on for the habits that follow.
    if (below(2)) act("use mouse");
}

void Monkey::pressKey() {
    const char* keys[]{"escape", "tab",  "tab", "return", "space", "left", "right", "up", "down", "backspace",
                       "delete", "home", "end", "a",      "s",     "d",    "f",     "1",  "f1",   "f12"};
    act(std::string("press ") + keys[below(std::size(keys))]);
}

void Monkey::typeText() {
    const char* texts[]{"monkey@example.org",
                        "Secret123",
                        "Ida",
                        "4",
                        "16",
                        "25",
                        "0000",
                        "cat",
                        "Zoë 🐒",
                        "שלום",
                        "...",
                        "<b>",
                        "%s{0}",
                        "\\\"",
                        "A very long name that goes on and on and doesn't want to end anywhere"};
    // Quoting keeps a text with spaces in one piece, and puts a backslash before quote marks and
    // backslashes within it.
    std::ostringstream step;
    step << "type " << std::quoted(texts[below(std::size(texts))]);
    act(step.str());
}

void Monkey::resize() {
    const char* sizes[]{"640 360",  "640 360", "640 480", "480 640",  "360 640",
                        "1000 300", "320 200", "240 240", "1280 720", "1 1"};
    act(std::string("resize ") + sizes[below(std::size(sizes))]);
    act("wait 0.5");
    // Of these sizes just 1 1 is narrower than 200. It is undone at once, as hardly anything could
    // be hit in such a window.
    if (graphics().screenSize().x < 200) act("resize 640 360");
}

void Monkey::lookAway() {
    act("focus away");
    act("wait 1");
    act("focus back");
}

void Monkey::changeCloud() {
    const char* conditions[]{"fine", "fine", "slow", "away", "failing", "never"};
    const std::string condition = conditions[below(std::size(conditions))];
    act("cloud " + condition);
    // While the cloud is faulty its errors are forgiven without end; once it is fine they are for
    // a while longer, since calls begun earlier may still fail.
    trouble_ = condition == "fine" ? 20 : std::numeric_limits<int>::max();
}

void Monkey::openLink() {
    const char* screens[]{"SignUpScreen", "NotificationScreen", "Advent_Calendar", "Nowhere"};
    act(std::string("link kelvaro://open?OpenScreen=") + screens[below(std::size(screens))]);
    act("wait 2");
}

void Monkey::restart() {
    // Takes in what was gained since the last check, so that start() compares with the newest
    // state.
    checkBelongings();
    act("restart");
    start();
}

// Seven times in eight 1 to 3, otherwise 1 to 20.
void Monkey::wait() { act(fmt::format("wait {}", 1 + below(below(8) ? 3 : 20))); }

/// Draws a frame, which it otherwise leaves out.
void Monkey::lookAround() { act("shot /dev/null"); }

// What it looks at

void Monkey::goHome() {
    act("cloud fine");
    // Endless forgiveness shrinks to 20, but a smaller rest stays, so going home grants no new
    // one.
    trouble_ = std::min(trouble_, 20);
    act("wait 4");
    const std::string from = screen_;
    // act() keeps screen_ up to date, which is what ends this loop. After 12 tries it gives up,
    // and the complaint below names where it began.
    for (int tries = 0; screen_ != startScreen && tries < 12; ++tries) {
        act("press escape");
        // A form with words in it asks first, and escape says no.
        if (tries > 3 && world().findByName("askLeave")) act("tap askLeave/Panel/Confirm");
        act("wait 4");
    }
    // Closes panels that lie over the start screen. The screen is checked afterwards, so escape
    // mustn't lead away from it either.
    for (int panel = 0; panel < 3; ++panel) act("press escape");
    act("wait 1");
    // Before the opening has been shown, the first-run screen is as far as escape leads, and there
    // is nothing to check there yet.
    if (screen_ == firstRun && !Kelvaro::userManager().OpeningScreenShown()) return;
    if (screen_ != startScreen)
        complain(fmt::format("the escape key leads from {} only to {}", from, screen_));
    checkBelongings();
    checkSilence();
}

/// With its music off the start screen has to fall silent, unless a game is still heard.
void Monkey::checkSilence() {
    // Gives the sample farthest from zero with its sign, hence the abs at each use; no samples
    // count as silence.
    const auto loudest = [] {
        const std::vector<float> samples = audio().heard(0.5).samples();
        return samples.empty() ? 0
                               : *std::ranges::max_element(samples, {}, [](float s) { return std::abs(s); });
    };
    // Remembered before the tap, which switches the setting, so that the second tap happens only
    // if there was a first.
    const bool hadMusic = !Kelvaro::userManager().pdata().muteBackgroundSound;
    if (hadMusic) act("tap top/music");
    // Waits at least once and up to 30 times, so that a sound may fade; it stops early when all is
    // quiet.
    for (int seconds = 0; seconds < 30 && (seconds == 0 || std::abs(loudest()) > 0.001f); ++seconds)
        act("wait 1");
    if (std::abs(loudest()) > 0.001f) complain("something still sounds on the start screen");
    if (hadMusic) act("tap top/music");
}

void Monkey::checkLog() {
    // Takes off one per habit, and leaves the endless value alone. As this comes before the check,
    // 20 forgives 19 checks.
    trouble_ -= trouble_ > 0 && trouble_ < std::numeric_limits<int>::max();
    static const Pattern forced("outside services|Firebase|[Cc]loud");
    for (const LogLine& line : takeLogLines())
        if (line.level >= LogLevel::Error && !(trouble_ > 0 && forced.isFoundIn(line.text)))
            complain("the log has an error: " + line.text);
}

void Monkey::checkBelongings() {
    const auto& user = Kelvaro::userManager();
    if (!user.IsInitialized()) return;
    const auto& player = user.pdata();
    // The time of a reset is part of the key, so a player who was reset begins a new record and
    // isn't taken for one who lost everything.
    const std::string who =
        fmt::format("{} {} {}", user.session.fib_currentUserId(), user.GetCurrentPlayerId(),
                    player.resetTime ? player.resetTime->shortText() : "");
    const Belongings now = Belongings::of(player);
    if (belongings_.contains(who))
        if (const std::string lost = belongings_[who].lackingIn(now); !lost.empty())
            complain("the player has lost " + lost);
    // The newest state replaces the old one, so what was gained since mustn't be lost from now on.
    belongings_[who] = now;
}

/// Sounds and pictures that are kept make it grow at first, and what is open differs; in a long run that
/// evens out. Instruments and engraver come in one leap each, and stay: from then on it is counted anew.
void Monkey::checkMemory() {
    constexpr std::size_t span = 8;
    constexpr double mostGrowth = 15, leap = 60;
    constexpr int mostLeaps = 2;
    const double inUse = megabytesInUse();
    // More than 60 MB above the last start is a leap. Two are allowed, each of which begins the
    // series anew; the third is a complaint.
    if (!memory_.empty() && inUse > memory_.back() + leap) {
        memory_.clear();
        if (++leaps_ > mostLeaps) complain(fmt::format("memory leaps to {:.0f} MB", inUse));
    }
    memory_.push_back(inUse);
    // Needs 24 starts since the last leap. The means compare the latest 8 with the 8 before, so at
    // 24 the first 8, where memory still fills up, are left out.
    if (memory_.size() < 3 * span) return;
    const auto mean = [&](auto end) { return std::accumulate(end - span, end, 0.) / span; };
    const double before = mean(memory_.end() - span), now = mean(memory_.end());
    // From a mean of 200 MB, 214 passes and 216 doesn't. Shrinking is fine.
    if (now > before + mostGrowth)
        complain(fmt::format("memory grows from {:.0f} to {:.0f} MB", before, now));
}

std::string Monkey::report() const {
    std::string lines = "megabytes in use after each start:";
    for (const double megabytes : memory_) lines += fmt::format(" {:.1f}", megabytes);
    lines += fmt::format("\n{} screens:", seen_.size());
    for (const auto& [screen, times] : seen_) lines += fmt::format("\n{:6} {}", times, screen);
    return lines + '\n';
}
