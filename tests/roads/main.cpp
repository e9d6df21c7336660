#include <spawn.h>
#include <sys/wait.h>

#include <ctime>
#include <iostream>

#include "engine/core/Log.h"
#include "engine/core/ReadFile.h"
#include "engine/files/Records.h"
#include "tests/roads/Explorer.h"

// Finds a road from the first start to every scene that ships, and one back. Prints them all.
//   kelvaro_roads [SECONDS]    as many of the processor for each explorer, at most

namespace {

constexpr int explorers = 4;

std::vector<std::string> shippedScenes() {
    std::vector<std::string> names;
    for (auto& file : std::filesystem::directory_iterator(std::filesystem::path(KELVARO_ASSETS) / "scenes"))
        names.push_back(file.path().stem());
    std::ranges::sort(names);
    return names;
}

std::map<std::string, Explorer::Report> readReports(const std::filesystem::path& notes) {
    std::map<std::string, Explorer::Report> reports;
    for (const std::string& scene : shippedScenes())
        if (const auto text = engine::readFile(notes / (scene + ".json")); text && !text->empty())
            engine::fromJson(*text, reports[scene]);
    return reports;
}

/// Empty: all is well. The first scenes of all have nothing behind them.
std::string complaintAbout(const std::string& scene, const std::map<std::string, Explorer::Report>& reports) {
    if (scene == "LoadingScene") return {};
    const auto found = reports.find(scene);
    if (found == reports.end()) return "no road leads there";
    const Explorer::Report& report = found->second;
    if (report.cameFrom.empty() || report.cameFrom.starts_with("Onboarding")) return {};
    if (report.escapeLeadsTo.empty()) return "nobody has tried to leave it";
    if (report.escapeLeadsTo == "nowhere") return "the escape key doesn't lead out";
    if (report.wayBackLeadsTo != report.escapeLeadsTo)
        return fmt::format("the escape key leads to {}, but {} to {}", report.escapeLeadsTo, report.wayBack,
                           report.wayBackLeadsTo);
    return {};
}

int countComplaints(const std::filesystem::path& notes) {
    const auto reports = readReports(notes);
    return int(std::ranges::count_if(shippedScenes(),
                                     [&](auto& scene) { return !complaintAbout(scene, reports).empty(); }));
}

void explore(const std::filesystem::path& notes, int number, int seconds) {
    engine::logToFile(notes / fmt::format("{}.log", number));
    const auto secondsUsed = [] { return clock() / CLOCKS_PER_SEC; };  // of the processor
    int step = 0;
    Explorer(notes, /*isFirstStart=*/number == 0).explore([&] {
        return secondsUsed() > seconds || (++step % 8 == 0 && countComplaints(notes) == 0);
    });
}

pid_t start(const std::filesystem::path& notes, int number, int seconds) {
    const std::string words[]{"kelvaro_roads", notes, std::to_string(number), std::to_string(seconds)};
    char* arguments[]{const_cast<char*>(words[0].c_str()), const_cast<char*>(words[1].c_str()),
                      const_cast<char*>(words[2].c_str()), const_cast<char*>(words[3].c_str()), nullptr};
    pid_t process = 0;
    if (posix_spawn(&process, "/proc/self/exe", nullptr, nullptr, arguments, environ) != 0)
        throw std::runtime_error("an explorer can't be started");
    return process;
}

}  // namespace

int main(int count, char** arguments) {
    if (count == 4) return explore(arguments[1], std::stoi(arguments[2]), std::stoi(arguments[3])), 0;
    const int seconds = count > 1 ? std::stoi(arguments[1]) : 240;
    const TemporaryFolder notes;
    std::vector<pid_t> running;
    for (int number = 0; number < explorers; ++number) running.push_back(start(notes.path, number, seconds));
    bool isWell = true;
    for (const pid_t process : running) {
        int status = 0;
        waitpid(process, &status, 0);
        isWell &= status == 0;
    }
    const auto reports = readReports(notes.path);
    for (const auto& [scene, report] : reports)
        std::cout << fmt::format("{}: from {} by {}\n", scene, report.cameFrom, fmt::join(report.taps, ", "));
    for (const std::string& scene : shippedScenes())
        if (const std::string complaint = complaintAbout(scene, reports); !complaint.empty()) {
            std::cout << fmt::format("FAULT {}: {}\n", scene, complaint);
            isWell = false;
        }
    return isWell ? 0 : 1;
}
