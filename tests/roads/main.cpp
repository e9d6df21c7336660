#include <spawn.h>
#include <sys/wait.h>

#include <ctime>
#include <iostream>

#include "engine/core/Log.h"
#include "engine/core/ReadFile.h"
#include "engine/files/Records.h"
#include "tests/roads/Explorer.h"

// Finds a road from the first start to every scene that ships, and one back. Prints them all.
//   kelvaro_roads [SECONDS [SCENES]]   so long at most, of the processor and for each explorer; or until
//                                      that many scenes were reached and left again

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
std::string faultOf(const Explorer::Report& report) {
    if (report.cameFrom.empty() || report.cameFrom.starts_with("Onboarding")) return {};
    if (report.escapeLeadsTo == "nowhere") return "the escape key doesn't lead out";
    if (report.wayBackLeadsTo.empty() || report.wayBackLeadsTo == report.escapeLeadsTo) return {};
    return fmt::format("the escape key leads to {}, but the button in the corner to {}", report.escapeLeadsTo,
                       report.wayBackLeadsTo);
}

std::string complaintAbout(const std::string& scene, const std::map<std::string, Explorer::Report>& reports) {
    if (scene == "LoadingScene") return {};
    const auto found = reports.find(scene);
    if (found == reports.end()) return "no road was found";
    const std::string fault = faultOf(found->second);
    const bool isSeen = found->second.cameFrom.empty() || !found->second.wayBackLeadsTo.empty() ||
                        found->second.cameFrom.starts_with("Onboarding");
    return fault.empty() && !isSeen ? "there was no time to leave it" : fault;
}

int countFine(const std::map<std::string, Explorer::Report>& reports) {
    return int(std::ranges::count_if(shippedScenes(),
                                     [&](auto& scene) { return complaintAbout(scene, reports).empty(); }));
}

void explore(const std::filesystem::path& notes, int number, int seconds, int wanted) {
    engine::logToFile(notes / fmt::format("{}.log", number));
    const auto secondsUsed = [] { return clock() / CLOCKS_PER_SEC; };  // of the processor
    int step = 0;
    Explorer(notes, /*isFirstStart=*/number == 0).explore([&] {
        return secondsUsed() > seconds || (++step % 8 == 0 && countFine(readReports(notes)) >= wanted);
    });
}

pid_t start(const std::filesystem::path& notes, int number, int seconds, int wanted) {
    std::vector<std::string> words{"kelvaro_roads", notes, std::to_string(number), std::to_string(seconds),
                                   std::to_string(wanted)};
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    pid_t process = 0;
    if (posix_spawn(&process, "/proc/self/exe", nullptr, nullptr, arguments.data(), environ) != 0)
        throw std::runtime_error("an explorer can't be started");
    return process;
}

}  // namespace

int main(int count, char** arguments) {
    if (count == 5)
        return explore(arguments[1], std::stoi(arguments[2]), std::stoi(arguments[3]),
                       std::stoi(arguments[4])),
               0;
    const int seconds = count > 1 ? std::stoi(arguments[1]) : 240;
    const int all = int(shippedScenes().size()), wanted = count > 2 ? std::stoi(arguments[2]) : all;
    const TemporaryFolder notes;
    std::vector<pid_t> running;
    for (int number = 0; number < explorers; ++number)
        running.push_back(start(notes.path, number, seconds, wanted));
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
        if (const std::string complaint = complaintAbout(scene, reports); !complaint.empty())
            std::cout << fmt::format("{}: {}\n", scene, complaint);
    const int fine = countFine(reports);
    std::cout << fmt::format("{} of {} scenes are reached and left again\n", fine, all);
    isWell &= fine >= wanted;
    for (const auto& [scene, report] : reports) isWell &= faultOf(report).empty();
    return isWell ? 0 : 1;
}
