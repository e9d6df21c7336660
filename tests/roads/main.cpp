#include <spawn.h>
#include <sys/wait.h>

#include <iostream>
#include <thread>

#include "engine/core/Log.h"
#include "engine/core/ReadFile.h"
#include "engine/files/Records.h"
#include "tests/roads/Explorer.h"

// Finds a road from the first start to every scene that ships, and one back. Prints them all.
//
// Each scene that is found gets an explorer of its own, in a process of its own, which looks for further
// ones. What it finds depends on nothing but its road, so every run is the same.
//   kelvaro_roads FILE [BUTTON …]   explores what lies behind these taps, and writes its report there

namespace {

using Road = Explorer::Road;

constexpr int mostTaps = 250;  // in each scene
// They have nothing behind them.
constexpr const char* firstScene = "Onboarding_Quorvan_Current";
constexpr const char* startScreen = "StartSelectionScreen_Current";

std::set<std::string> shippedScenes() {
    std::set<std::string> names;
    for (auto& file : std::filesystem::directory_iterator(std::filesystem::path(KELVARO_ASSETS) / "scenes"))
        names.insert(file.path().stem());
    return names;
}

/// A scene that is said to lie at the end of a road.
struct Hint {
    std::string scene;
    Road road;
};

int explore(const std::filesystem::path& file, int mostTaps, const Hint& hint) {
    engine::logToFile(file.string() + ".log");
    try {
        std::ofstream(file) << engine::toJson(Explorer(hint.road).explore(hint.scene, mostTaps));
    } catch (const Play::Refused& refused) {
        std::cerr << fmt::format("{}: {}\n", hint.scene, refused.what());
    }
    return 0;
}

pid_t start(const std::filesystem::path& file, int mostTaps, const Hint& hint) {
    std::vector<std::string> words{"kelvaro_roads", file, std::to_string(mostTaps), hint.scene};
    words.insert(words.end(), hint.road.begin(), hint.road.end());
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    pid_t process = 0;
    if (posix_spawn(&process, "/proc/self/exe", nullptr, nullptr, arguments.data(), environ) != 0)
        throw std::runtime_error("an explorer can't be started");
    return process;
}

/// Explores them all, as many at once as there are processors. Without a report: the hint was wrong.
std::vector<std::optional<Explorer::Report>> exploreAll(const std::vector<Hint>& hints, int mostTaps) {
    const TemporaryFolder folder;
    const auto fileOf = [&](std::size_t i) { return folder.path / std::to_string(i); };
    std::map<pid_t, std::string> running;  // and the scene
    const auto awaitOne = [&] {
        int status = 0;
        const std::string scene = running.extract(wait(&status)).mapped();
        if (status != 0) throw std::runtime_error("the app has crashed in " + scene);
    };
    for (std::size_t i = 0; i < hints.size(); ++i) {
        if (running.size() == std::thread::hardware_concurrency()) awaitOne();
        running[start(fileOf(i), mostTaps, hints[i])] = hints[i].scene;
    }
    while (!running.empty()) awaitOne();
    std::vector<std::optional<Explorer::Report>> reports(hints.size());
    for (std::size_t i = 0; i < hints.size(); ++i)
        if (const auto text = engine::readFile(fileOf(i)); text && !text->empty())
            engine::fromJson(*text, reports[i].emplace());
    return reports;
}

bool leadsHome(std::string scene, const std::map<std::string, std::string>& wayBack) {
    for (std::size_t steps = 0; steps < wayBack.size() && wayBack.contains(scene); ++steps) {
        if (scene == startScreen) return true;
        scene = wayBack.at(scene);
    }
    return false;
}

}  // namespace

int main(int count, char** arguments) {
    if (count > 3)
        return explore(arguments[1], std::stoi(arguments[2]),
                       {arguments[3], Road(arguments + 4, arguments + count)});
    std::set<std::string> missing = shippedScenes();
    missing.erase("LoadingScene");  // on every road
    bool isWell = true;
    const auto complain = [&](const std::string& what) { std::cout << what << '\n', isWell = false; };

    std::map<std::string, std::set<std::pair<std::size_t, Road>>> roads;  // to scenes, the shortest first
    roads[firstScene] = {{0, {}}};
    std::map<std::string, std::string> wayBack;
    while (true) {
        std::vector<Hint> hints;
        for (auto& [scene, known] : roads)
            if (missing.contains(scene) && !known.empty())
                hints.push_back({scene, known.extract(known.begin()).value().second});
        if (hints.empty()) break;
        const auto reports = exploreAll(hints, hints.size() == missing.size() ? 0 : mostTaps);
        for (std::size_t i = 0; i < hints.size(); ++i) {
            if (!reports[i]) continue;
            const auto& [scene, road] = hints[i];
            const auto& [escapeLeadsTo, buttonLeadsTo, found] = *reports[i];
            missing.erase(scene);
            std::cout << fmt::format("{}: {}\n", scene, fmt::join(road, ", "));
            if (escapeLeadsTo != buttonLeadsTo)
                complain(fmt::format("{}: the escape key leads to {}, but the button in the corner to {}",
                                     scene, escapeLeadsTo, buttonLeadsTo));
            wayBack[scene] = escapeLeadsTo;
            for (const auto& [next, taps] : found) {
                Road longer = road;
                longer.insert(longer.end(), taps.begin(), taps.end());
                roads[next].emplace(longer.size(), longer);
            }
        }
    }
    for (const std::string& scene : missing) complain(scene + ": no road was found");
    for (const auto& [scene, next] : wayBack)
        if (scene != firstScene && !leadsHome(scene, wayBack))
            complain(fmt::format("{}: the escape key leads to {}, and not home", scene, next));
    std::cout << fmt::format("{} scenes are reached and left again\n", wayBack.size());
    return isWell ? 0 : 1;
}
