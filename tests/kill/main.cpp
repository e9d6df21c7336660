#include <fcntl.h>
#include <fmt/format.h>
#include <sys/wait.h>

#include <csignal>
#include <iostream>
#include <random>
#include <thread>

#include "courses/content/KelvaroStoreItemSO.h"
#include "tests/Help.h"
#include "tests/playerdata/Tablet.h"

// Starts the app again and again and kills it while it saves. Each start has to find the last state
// that was on the disk, or the one that was on its way there; whole, and without a damaged file.
// Half of the rounds are played without an account, half by two children of a family in turn.

using namespace Kelvaro;

namespace {

constexpr int resultsPerState = 300;

/// A state is a number that stands in every one of the player's results, and is the sum of the tokens
/// that they have and have spent.
void setState(PData& player, int state) {
    for (int i = 0; i < resultsPerState; ++i)
        player.jLevelProgresses["Zoo"][JLevelProgress::LevelKeyByNr(i)].faults = state;
    player.SetKelvaroTokens(state - player.kelvaroTokensSpent);
}

int wholeState(const PData& player) {
    if (player.kelvaroTokensSpent != std::ssize(player.boughtKelvaroStoreItems))
        throw std::runtime_error("an item and its payment came apart");
    const int state = player.kelvaroTokens + player.kelvaroTokensSpent;
    for (int i = 0; i < resultsPerState && state > 0; ++i)
        if (const auto* result = player.TryGetJLevelProgress("Zoo", i); !result || result->faults != state)
            throw std::runtime_error("a state is only half there");
    return state;
}

void buyForOneToken(const std::string& name) {
    auto& item = engine::assets().keep(name, std::make_unique<KelvaroStoreItemSO>());
    static_cast<KelvaroStoreItemSO&>(item).saveItemToUser(&userManager(), 1);
}

/// Tells the state that it finds, and then each one that has reached the disk, until it is killed.
[[noreturn]] void saveForEver(const std::filesystem::path& folder) {
    Tablet tablet(folder);
    auto turnOf = [&](int state) { tablet.user().SetCurrentPlayerId(state % 2 ? "ida" : "bo"); };
    auto stateOf = [&](int turn) { return turnOf(turn), wholeState(tablet.player()); };
    const int even = stateOf(0), odd = stateOf(1);
    if (std::abs(even - odd) > 1) throw std::runtime_error("one child has fallen behind");
    for (int state = std::max(even, odd);;) {
        std::cout << state << std::endl;
        turnOf(++state);
        tablet.user().SavePlayerProgress([&](PData& player) { setState(player, state); }, {}, false);
        buyForOneToken(fmt::format("hat{}", state));
        engine::tasks().finish();
    }
}

/// The states that the app told before it was killed.
std::vector<int> runAndKill(const std::filesystem::path& folder, std::chrono::microseconds life) {
    int ends[2];
    if (pipe(ends) != 0) throw std::runtime_error("no pipe");
    const pid_t app = fork();
    if (app == 0) {
        dup2(ends[1], STDOUT_FILENO);
        dup2(creat((folder / "log").c_str(), 0600), STDERR_FILENO);
        execl("/proc/self/exe", "kelvaro_kill", "--app", folder.c_str(), nullptr);
        _exit(1);
    }
    close(ends[1]);
    const std::unique_ptr<FILE, int (*)(FILE*)> told(fdopen(ends[0], "r"), fclose);
    std::vector<int> states;
    for (int state = 0; fscanf(told.get(), "%d", &state) == 1;) {
        states.push_back(state);
        if (states.size() > 1) continue;
        std::this_thread::sleep_for(life);
        kill(app, SIGKILL);
    }
    int status = 0;
    waitpid(app, &status, 0);
    if (states.empty() || !WIFSIGNALED(status) || WTERMSIG(status) != SIGKILL)
        throw std::runtime_error("the app ended by itself:\n" +
                                 engine::readFile(folder / "log").value_or(""));
    return states;
}

void killOften(int rounds, bool isFamily) {
    const TemporaryFolder folder;
    if (isFamily) Tablet(folder.path).enterFamily();
    std::mt19937 chance(std::random_device{}());
    int saved = 0, inTheMiddle = 0;
    for (int round = 0; round < rounds; ++round) {
        const auto states = runAndKill(folder.path, std::chrono::microseconds(chance() % 150'000));
        if (states.front() != saved && states.front() != saved + 1)
            throw std::runtime_error(fmt::format("state {} was saved, {} is found", saved, states.front()));
        saved = states.back();
        for (auto& entry : std::filesystem::directory_iterator(folder.path / "files")) {
            const std::string ending = entry.path().extension();
            if (ending.starts_with(".damaged")) throw std::runtime_error(entry.path().filename());
            inTheMiddle += ending == ".new";
        }
    }
    std::cout << fmt::format("{}: killed {} times in {} saves, {} files caught half written; nothing lost\n",
                             isFamily ? "a family" : "no account", rounds, saved, inTheMiddle);
}

}  // namespace

int main(int count, char** arguments) {
    if (isAskedForHelp(count, arguments, "kelvaro_kill [ROUNDS]\n")) return 0;
    try {
        if (count == 3 && std::string(arguments[1]) == "--app") saveForEver(arguments[2]);
        const int rounds = count == 2 ? std::stoi(arguments[1]) : 1000;
        for (const bool isFamily : {false, true}) killOften(rounds / 2, isFamily);
    } catch (const std::exception& error) {
        std::cerr << error.what() << std::endl;
        return 1;
    }
    return 0;
}
