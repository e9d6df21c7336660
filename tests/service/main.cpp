#include <chrono>
#include <iostream>
#include <random>

#include "tests/Help.h"
#include "tests/service/Pester.h"
#include "tests/service/Strangers.h"
#include "tests/sharing/PesterStage.h"

int main(int count, char** arguments) {
    constexpr const char* help =
        "What ./test fuzz does beside the fuzzer: kelvaro_pester server|stage SECONDS [SEED]\n"
        "and kelvaro_pester strangers SECONDS [ATTACK]\n";
    if (isAskedForHelp(count, arguments, help)) return 0;
    const std::string victim = count > 1 ? arguments[1] : "server";
    if (victim == "strangers")
        return bearsStrangers(count > 2 ? std::stod(arguments[2]) : 600, count > 3 ? arguments[3] : "") ? 0
                                                                                                        : 1;
    const auto end =
        std::chrono::steady_clock::now() + std::chrono::seconds(count > 2 ? std::stoi(arguments[2]) : 600);
    const std::uint64_t seed = count > 3 ? std::stoull(arguments[3]) : std::random_device()();
    try {
        const auto pester = victim == "stage" ? pesterStage : pesterServer;
        const long sent = pester(seed, [&](long) { return std::chrono::steady_clock::now() < end; });
        std::cout << "The " << victim << " has borne " << sent << " messages of the seed " << seed << ".\n";
    } catch (const std::exception& error) {
        std::cerr << "The " << victim << " with the seed " << seed << ": " << error.what() << '\n';
        return 1;
    }
    return 0;
}
