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
// Each scene that is found gets an explorer of its own, in a process of its own, which looks for further ones.
// What it finds depends on nothing but its road, so every run is the same.
//   kelvaro_roads FILE [BUTTON …]   explores what lies behind these taps, and writes its report there

namespace {

using Road = Explorer::Road;

constexpr int mostTaps = 250;  // in each scene

std::set<std::string> shippedScenes() {
    std::set<std::string> names;
    for (auto& file : std::filesystem::directory_iterator(std::filesystem::path(KELVARO_ASSETS) / "scenes"))
        names.insert(file.path().stem());
    return names;
}

int explore(const std::filesystem::path& file, const Road& road) {
    engine::logToFile(file.string() + ".log");
    const auto report = Explorer(road).explore(mostTaps);
    std::ofstream(file) << engine::toJson(report);
    return 0;
}

pid_t start(const std::filesystem::path& file, const Road& road) {
    std::vector<std::string> words{"kelvaro_roads", file};
    words.insert(words.end(), road.begin(), road.end());
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    pid_t process = 0;
    if (posix_spawn(&process, "/proc/self/exe", nullptr, nullptr, arguments.data(), environ) != 0)
        throw std::runtime_error("an explorer can't be started");
    return process;
}

/// Explores them all, as many at once as there are processors.
std::vector<Explorer::Report> exploreAll(const std::vector<Road>& roads) {
    const TemporaryFolder folder;
    const auto fileOf = [&](std::size_t i) { return folder.path / std::to_string(i); };
    std::size_t running = 0;
    for (std::size_t i = 0; i < roads.size(); ++i) {
        if (running == std::thread::hardware_concurrency()) wait(nullptr), --running;
        start(fileOf(i), roads[i]), ++running;
    }
    while (wait(nullptr) > 0) continue;
    std::vector<Explorer::Report> reports(roads.size());
    for (std::size_t i = 0; i < roads.size(); ++i)
        if (const auto text = engine::readFile(fileOf(i))) engine::fromJson(*text, reports[i]);
    return reports;
}

}  // namespace

int main(int count, char** arguments) {
    if (count > 1) return explore(arguments[1], Road(arguments + 2, arguments + count));
    std::set<std::string> missing = shippedScenes();
    missing.erase("LoadingScene");
    bool isWell = true;
    const auto complain = [&](const std::string& what) { std::cout << what << '\n', isWell = false; };

    std::map<std::string, std::string> wayBack;
    for (std::vector<Road> roads{{}}; !roads.empty();) {
        std::map<std::string, Road> next;
        const auto reports = exploreAll(roads);
        std::cerr << "generation " << roads.size() << ' ' << clock() << ' ' << time(nullptr) << std::endl;
        for (std::size_t i = 0; i < roads.size(); ++i) {
            const Explorer::Report& report = reports[i];
            for (const std::string& scene : report.scenes) {
                if (missing.erase(scene)) std::cout << fmt::format("{}: {}\n", scene, fmt::join(roads[i], ", "));
                wayBack[scene] = report.escapeLeadsTo;
            }
            if (report.scenes.empty()) std::cout << "blocked: " << fmt::format("{}\n", fmt::join(roads[i], ", "));
            if (report.escapeLeadsTo != report.buttonLeadsTo)
                complain(fmt::format("{}: the escape key leads to {}, but the button in the corner to {}",
                                     report.scenes[0], report.escapeLeadsTo, report.buttonLeadsTo));
            for (const auto& [scene, road] : report.found)
                if (Road& known = next[scene]; known.empty() || road.size() < known.size()) known = road;
        }
        roads.clear();
        for (const auto& [scene, road] : next)
            if (missing.contains(scene)) roads.push_back(road);
    }
    for (const std::string& scene : missing) complain(scene + ": no road was found");
    return isWell ? 0 : 1;
}
