#include <spawn.h>
#include <sys/wait.h>

#include <iostream>
#include <thread>

#include "engine/core/Log.h"
#include "engine/core/ReadFile.h"
#include "engine/files/Records.h"
#include "tests/Help.h"
#include "tests/roads/Explorer.h"

// Finds a road from the first start to every scene that ships, and one back. Prints them all.
//
// Each scene that is found gets an explorer of its own, in a process of its own, which looks for further
// ones. What it finds depends on nothing but its road, so every run is the same.

namespace {

using Road = Explorer::Road;

constexpr int mostTaps = 250;  // in each scene
// They have nothing behind them.
constexpr const char* firstScene = "Onboarding_Quorvan_Current";
constexpr const char* startScreen = "StartSelectionScreen_Current";

/// Those that are to be found.
std::set<std::string> shippedScenes() {
    std::set<std::string> names;
    for (auto& file : std::filesystem::directory_iterator(std::filesystem::path(KELVARO_ASSETS) / "scenes"))
        names.insert(file.path().stem());
    names.erase("LoadingScene");  // it is on every road
    return names;
}

/// A scene that is said to lie at the end of a road.
struct Hint {
    std::string scene;
    Road road;
};

void explore(const std::filesystem::path& file, int mostTaps, const Hint& hint) {
    engine::logToFile(file.string() + ".log");
    Explorer::Report report;
    try {
        report = Explorer(hint.road).explore(hint.scene, mostTaps);
    } catch (const Play::Refused& refused) {
        report.trouble = refused.what();
    }
    std::ofstream(file) << engine::toJson(report);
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

/// Explores them all, as many at once as there are processors.
std::vector<Explorer::Report> exploreAll(const std::vector<Hint>& hints, int mostTaps) {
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
    std::vector<Explorer::Report> reports(hints.size());
    for (std::size_t i = 0; i < hints.size(); ++i)
        engine::fromJson(engine::readFile(fileOf(i)).value_or(""), reports[i]);
    return reports;
}

/// What all explorers have found out together.
class Atlas {
public:
    /// The shortest road that hasn't been tried, to each scene where nobody has been.
    std::vector<Hint> hints() {
        std::vector<Hint> all;
        for (auto& [scene, roads] : roads_)
            if (missing_.contains(scene) && !roads.empty())
                all.push_back({scene, roads.extract(roads.begin()).value().second});
        return all;
    }

    void add(const Hint& hint, const Explorer::Report& report) {
        const auto& [scene, road] = hint;
        if (!report.trouble.empty()) {
            troubles_[scene] = report.trouble;
            return;
        }
        missing_.erase(scene);
        std::cout << fmt::format("{}: {}\n", scene, fmt::join(road, ", "));
        wayBack_[scene] = report.escapeLeadsTo;
        if (report.escapeLeadsTo != report.buttonLeadsTo)
            complaints_.push_back(fmt::format("{}: escape leads to {}, but the button in the corner to {}",
                                              scene, report.escapeLeadsTo, report.buttonLeadsTo));
        for (const auto& [next, taps] : report.found) {
            Road longer = road;
            longer.insert(longer.end(), taps.begin(), taps.end());
            roads_[next].emplace(longer.size(), longer);
        }
    }

    std::size_t missing() const { return missing_.size(); }

    /// Once all has been explored.
    std::vector<std::string> complaints() const {
        auto all = complaints_;
        for (const std::string& scene : missing_) {
            const auto trouble = troubles_.find(scene);
            all.push_back(fmt::format("{}: no road was found{}", scene,
                                      trouble == troubles_.end() ? "" : "; " + trouble->second));
        }
        for (const auto& [scene, next] : wayBack_)
            if (scene != firstScene && !leadsHome(scene))
                all.push_back(fmt::format("{}: escape leads to {}, and not home", scene, next));
        return all;
    }

private:
    bool leadsHome(std::string scene) const {
        for (std::size_t steps = 0; steps < wayBack_.size() && wayBack_.contains(scene); ++steps) {
            if (scene == startScreen) return true;
            scene = wayBack_.at(scene);
        }
        return false;
    }

    std::set<std::string> missing_ = shippedScenes();
    std::map<std::string, std::set<std::pair<std::size_t, Road>>> roads_{{firstScene, {{0, {}}}}};
    std::map<std::string, std::string> wayBack_, troubles_;  // by scene
    std::vector<std::string> complaints_;
};

}  // namespace

int main(int count, char** arguments) {
    constexpr const char* help =
        "kelvaro_roads                            does it all\n"
        "kelvaro_roads FILE TAPS SCENE BUTTON …   is one explorer, sent to that scene by these buttons, for\n"
        "                                         so many taps there; its report goes to the file\n";
    if (isAskedForHelp(count, arguments, help)) return 0;
    if (count > 3) {
        explore(arguments[1], std::stoi(arguments[2]),
                {arguments[3], Road(arguments + 4, arguments + count)});
        return 0;
    }
    Atlas atlas;
    for (auto hints = atlas.hints(); !hints.empty(); hints = atlas.hints()) {
        const bool areLast = hints.size() == atlas.missing();
        const auto reports = exploreAll(hints, areLast ? 0 : mostTaps);
        for (std::size_t i = 0; i < hints.size(); ++i) atlas.add(hints[i], reports[i]);
    }
    const auto complaints = atlas.complaints();
    for (const std::string& complaint : complaints) std::cout << complaint << '\n';
    if (complaints.empty()) std::cout << "every scene is reached and left again\n";
    return complaints.empty() ? 0 : 1;
}
