/*
 * Runs the monkey for some minutes or a number of turns, from a seed that is given or drawn.
 * Exceptions, a sanitizer's abort and a step that hangs each end in tellHow(), which prints the
 * last steps and how to repeat them.
 */
#include <sanitizer/common_interface_defs.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <iostream>

#include "engine/core/Log.h"
#include "tests/Help.h"
#include "tests/monkey/Monkey.h"

extern "C" const char* __ubsan_default_options() { return "print_stacktrace=1"; }

namespace {

// Global, because the death callback and the signal handler take no arguments of their own. Both
// are filled before those are set.
std::string diary, advice;

/// Also when the program falls over.
void tellHow() {
    std::cerr << "\nThe last steps:\n" << std::flush;
    if (std::system(("tail -n 30 " + diary).c_str()) != 0) std::cerr << "there are none\n";
    std::cerr << advice << std::endl;
}

void giveUp(int) {
    std::cerr << "\nA step takes more than two minutes.\n";
    __sanitizer_print_stack_trace();
    tellHow();
    _exit(1);
}

}  // namespace

int main(int count, char** arguments) {
    constexpr const char* help =
        "kelvaro_monkey MINUTES [SEED]      or with a number of steps: kelvaro_monkey 500steps SEED\n";
    if (isAskedForHelp(count, arguments, help)) return 0;
    const std::string length = count > 1 ? arguments[1] : "10";
    const std::uint64_t seed = count > 2 ? std::stoull(arguments[2]) : std::random_device()();
    const bool isInSteps = length.ends_with("steps");
    // stod stops at the first letter, so 500steps gives 500.
    const double wanted = std::stod(length);
    diary = std::filesystem::temp_directory_path() / fmt::format("kelvaro-monkey-{}.txt", seed);
    advice = fmt::format("Seed {}. Again: ./test play {} {}", seed, Monkey::optionsInWords(seed), diary);
    std::cout << advice << std::endl;
    engine::logToFile(diary + ".log");
    __sanitizer_set_death_callback(tellHow);
    std::signal(SIGALRM, giveUp);

    Monkey monkey(seed, diary);
    int steps = 0;
    const auto start = std::chrono::steady_clock::now();
    const auto hasEnough = [&] {
        // Replaces the alarm that is running, so the two minutes begin anew with each turn.
        alarm(120);
        const std::chrono::duration<double, std::ratio<60>> minutes =
            std::chrono::steady_clock::now() - start;
        // Counts turns, each of which may write several steps to the diary. With 500 the values 0
        // to 499 go on, which makes 500 turns.
        return (isInSteps ? steps++ : minutes.count()) >= wanted;
    };
    bool isWell = true;
    try {
        monkey.play(hasEnough);
    } catch (const std::exception& error) {
        std::cerr << "\n" << error.what() << std::endl;
        tellHow();
        isWell = false;
    }
    // Printed after a failure, too.
    std::cout << monkey.report();
    return isWell ? 0 : 1;
}
