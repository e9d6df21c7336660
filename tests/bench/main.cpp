/*
 * Runs all the benchmarks in a row, or with an option just one group of them. It fills two test
 * screens itself, and measures saving, starting and memory. For the last two it starts its own
 * program again as a child process, so that nothing already loaded here counts. The child prints
 * two numbers into a pipe, which run collects and the caller parses. The order in main matters
 * around the cold start, which needs the files out of memory, and the warm one, which needs them
 * back in.
 */
#include <GLES3/gl3.h>
#include <fmt/format.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <ctime>
#include <fstream>
#include <iostream>
#include <string>

#include "engine/animation/Tween.h"
#include "engine/core/Time.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/text/Label.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"
#include "playerdata/UserManagerScript.h"
#include "tests/Help.h"
#include "tests/bench/Band.h"
#include "tests/bench/Composer.h"
#include "tests/bench/Groups.h"
#include "tests/bench/Karaoke.h"
#include "tests/bench/Listening.h"
#include "tests/bench/ListeningGames.h"
#include "tests/bench/Measure.h"
#include "tests/bench/Notation.h"
#include "tests/bench/Piano.h"
#include "tests/bench/Screens.h"
#include "tests/bench/Serving.h"
#include "tests/bench/Synthesis.h"
#include "tests/pictures/Tour.h"
#include "tests/play.h"

// Measures what a child feels: whether a frame is ready in time, how soon there is something to
// see, and how much room the app takes. Run it on a quiet machine.

using namespace engine;

namespace {

class Turner : public Component {
public:
    // Scaled by the frame's time, so the speed doesn't depend on how many frames there are.
    void onFrame() override { transform().rotate(90 * Time::delta); }
};
REGISTER(Turner);

const std::vector<std::string> pictures = {"animals/cow",  "animals/dog", "food/apple",
                                           "plants/tulip", "things/ball", "weather/cloud"};

SceneObject& addSprite(int index) {
    SceneObject& object = world().add("sprite");
    object.add<SpriteRenderer>().picture =
        Picture::load("pictures/" + pictures[index % pictures.size()] + ".svg");
    // A grid of 50 columns and 28 rows: index 75 is column 25 of row 1, at x = 0 and y = -4.64.
    // From index 1400 on the places repeat.
    object.transform.setPosition({float(index % 50) * 0.36f - 9, float(index / 50 % 28) * 0.36f - 5, 0});
    return object;
}

/// One background, 150 sprites, 40 labels, 20 running tweens.
void fillUsualScreen() {
    SceneObject& background = world().add("background");
    background.add<SpriteRenderer>().picture = Picture::load("pictures/loading/valley.svg");
    background.transform.setPosition({0, 0, 10});
    for (int i = 0; i < 150; ++i) {
        // Steps of 9 scatter the sprites over the grid. The last index is 1341, below 1400, so no
        // two share a place.
        SceneObject& sprite = addSprite(i * 9);
        sprite.transform.setLocalScale(Vec3(0.7f));
        if (i < 20) tween(sprite).moveBy({0, 1, 0}, 1).back().forever();
    }
    SceneObject& canvas = world().add("canvas");
    canvas.add<Canvas>();
    for (int i = 0; i < 40; ++i) {
        SceneObject& object = canvas.addChild("label");
        // Eight columns and five rows, centred: x runs from -770 to 770 and y from -360 to 360.
        object.add<Box>().position = {float(i % 8) * 220 - 770, float(i / 8) * 180 - 360};
        object.add<Label>().text = "Word " + std::to_string(i);
    }
}

void fillWithTurners() {
    for (int i = 0; i < 2000; ++i) {
        SceneObject& sprite = addSprite(i);
        sprite.transform.setLocalScale(Vec3(0.3f));
        sprite.add<Turner>();
    }
}

FrameTimes measureFilled(void (*fill)()) {
    // The world lasts as long as this Play, so each filling starts with an empty one.
    Play play({.width = 1920, .height = 1080});
    world().add("camera").add<Camera>().size = 5.4f;
    fill();
    return measureFrames(play);
}

/// In the middle of many tries, in milliseconds.
double usualTime(
    const std::function<void()>& work, const std::function<void()>& after = [] {}) {
    // An odd number, so that after sorting index 20 is the true middle. A few slow tries don't
    // shift it as they would an average.
    std::array<double, 41> times;
    for (double& time : times) {
        const double start = clockMilliseconds(CLOCK_MONOTONIC);
        work();
        time = clockMilliseconds(CLOCK_MONOTONIC) - start;
        // Not in the measured time: room for clearing up before the next try.
        after();
    }
    std::sort(times.begin(), times.end());
    return times[times.size() / 2];
}

void measureSaving() {
    using namespace Kelvaro;
    Play play;
    play.wait(1);
    UserManagerScript& user = *UserManagerScript::instance;
    for (int course = 0; course < 100; ++course)
        for (int level = 0; level < 30; ++level)
            user.pdata().SetJLevelProgress(fmt::format("Course{}", course), level, {1, 1, 0, 41.37f, 2, 1});
    auto save = [&] {
        user.SavePlayerProgress(false);
        // Waits for the tasks in the background, so that the writing is in the time too.
        tasks().finish();
    };
    const std::string file = user.CurrentLocalUserFilePath();
    // Only what the frame itself has to do: convert the data and hand it over. The waiting is done
    // by usualTime's second function, so no try meets the writing of the one before.
    auto handOver = [&] { saves().save(file, ConvertToOldPlayerData(user.udata(), user.pdata())); };
    // Reads what the tries before it have saved, so it must be measured after them.
    auto load = [&] { user.loadValuesForOldUser(saves().load<PlayerData>(file).value()); };
    print("100 courses of 30 results, saving: share of the frame",
          usualTime(handOver, [] { tasks().finish(); }), "ms", 0.5);
    print("100 courses of 30 results, saving: until the disk has it", usualTime(save), "ms", 15);
    print("100 courses of 30 results, loading", usualTime(load), "ms", 5);
}

double residentMegabytes() {
    std::ifstream status("/proc/self/statm");
    double total = 0, resident = 0;
    status >> total >> resident;
    // The second number in statm is the resident memory in pages: 25,600 pages of 4,096 bytes make
    // 104.9 MB.
    return resident * double(sysconf(_SC_PAGESIZE)) / 1e6;
}

struct Start {
    double firstPicture;  // seconds since the process began
    double memory;        // megabytes, on the start screen
};

/// In a process of its own, from its very beginning. Gives what that prints.
std::string run(const char* argument) {
    const char* const program = "/proc/self/exe";
    int ends[2];
    if (pipe(ends) != 0) throw std::runtime_error("no pipe");
    if (fork() == 0) {
        // From here on the child's standard output goes into the pipe, also after the program is
        // replaced.
        dup2(ends[1], 1);
        execl(program, program, argument, nullptr);
        // Reached only if the program couldn't be started. The pipe then closes empty, and the
        // callers find no numbers and throw.
        _exit(1);
    }
    // The parent must give up its own writing end, or the reading below would never see the end of
    // the output.
    close(ends[1]);
    char text[256] = {};
    // A pipe may hand over the text in pieces, so it reads until the end or until 255 characters
    // are there. The last byte stays zero and ends the string.
    for (std::size_t length = 0; length < sizeof text - 1;) {
        const ssize_t read = ::read(ends[0], text + length, sizeof text - 1 - length);
        if (read <= 0) break;
        length += std::size_t(read);
    }
    close(ends[0]);
    // Collects the child that has ended, so that it isn't left behind as a zombie.
    wait(nullptr);
    return text;
}

Start measureStart() {
    // The monotonic clock is the same for all processes, so the child's reading can be set against
    // this one: 5,000 here and 5,650 there make 0.65 s. Starting the process is included.
    const double start = clockMilliseconds(CLOCK_MONOTONIC);
    double firstPicture = 0, memory = 0;
    if (std::sscanf(run("--start").c_str(), "%lf %lf", &firstPicture, &memory) != 2)
        throw std::runtime_error("the app didn't start");
    return {(firstPicture - start) / 1000, memory};
}

/// The child's side: says when the first picture was there, then how much room the start screen takes.
void startApp() {
    Play play({.width = 1280, .height = 720});
    play.open("LoadingScene");
    // The picture must really be there before the clock is read.
    glFinish();
    std::cout << fmt::format("{} ", clockMilliseconds(CLOCK_MONOTONIC)) << std::flush;
    play.wait(8);
    std::cout << residentMegabytes() << std::endl;
}

/// Each level and each screen, then the start screen again.
void playForAnHour() {
    Tour tour(1920, 1080, [](Play& app, const std::string&) { app.engine().draw(); });
    const auto memoryAtStart = [&] {
        tour.open("LoadingScene");
        tour.wait(8);
        tour.engine().draw();
        return residentMegabytes();
    };
    // Written before the tour starts, so the parent gets the fresh value first and the one after
    // the tour second.
    std::cout << memoryAtStart() << std::flush;
    tour.seeAll();
    memoryAtStart();  // the tour goes from screen to screen without the rest that is usual between them
    std::cout << ' ' << memoryAtStart() << std::endl;
}

void measureMemory() {
    double fresh = 0, after = 0;
    if (std::sscanf(run("--hour").c_str(), "%lf %lf", &fresh, &after) != 2)
        throw std::runtime_error("the app didn't last an hour");
    print("memory on the start screen at 1920 x 1080", fresh, "MB", 250);
    print("the same after an hour of everything", after, "MB", 250);
}

void forgetFilesInMemory() {
    // The kernel drops only pages that are already written to disk, so the others are written
    // first.
    sync();
    std::ofstream("/proc/sys/vm/drop_caches") << 3;  // only root may
}

}  // namespace

int main(int count, char** arguments) {
    constexpr const char* help =
        "kelvaro_bench [--start | --hour | --memory | --piano | --composer | --listening-games | --groups | "
        "--server]\n";
    if (isAskedForHelp(count, arguments, help)) return 0;
    // This option and --hour are what the program calls itself with. Their output is parsed, so
    // nothing else may be printed before the two numbers.
    if (count > 1 && std::string(arguments[1]) == "--start") {
        startApp();
        return 0;
    }
    if (count > 1 && std::string(arguments[1]) == "--hour") {
        playForAnHour();
        return 0;
    }
    if (count > 1 && std::string(arguments[1]) == "--memory") {
        measureMemory();
        return 0;
    }
    if (count > 1 && std::string(arguments[1]) == "--piano") {
        measurePiano();
        measureKaraoke();
        return 0;
    }
    if (count > 1 && std::string(arguments[1]) == "--composer") {
        measureComposer();
        return 0;
    }
    if (count > 1 && std::string(arguments[1]) == "--listening-games") {
        measureListeningGames();
        return 0;
    }
    if (count > 1 && std::string(arguments[1]) == "--groups") {
        measureGroups();
        return 0;
    }
    if (count > 1 && std::string(arguments[1]) == "--server") {
        measureServing();
        return 0;
    }
    const FrameTimes usual = measureFilled(fillUsualScreen);
    print("usual screen, a frame without drawing", usual.processor, "ms", 0.5);
    print("usual screen at 1920 x 1080, the whole frame", usual.whole, "ms", 16);
    const FrameTimes turning = measureFilled(fillWithTurners);
    print("2,000 turning sprites, a frame without drawing", turning.processor, "ms", 2);
    print("2,000 turning sprites at 1920 x 1080, the whole frame", turning.whole, "ms", 25);
    measureScreens();
    measureBand();
    measureComposer();
    measureGroups();
    measureListeningGames();
    measureSaving();
    // Must stand right before the cold start; anything that read the app's files in between would
    // warm them up again.
    forgetFilesInMemory();
    print("from start to first picture, cold", measureStart().firstPicture, "s", 2);
    // The start before has just read the same files, so now they come from memory.
    const Start warm = measureStart();
    print("from start to first picture, warm", warm.firstPicture, "s", 0.7);
    print("memory on the start screen", warm.memory, "MB", 250);
    measureMemory();
    measureNotation();
    measurePiano();
    measureKaraoke();
    measureSynthesis();
    measureListening();
    measureServing();
    return 0;
}
