// The server's share of ./test fuzz: kelvaro_pester SECONDS [SEED]

#include <chrono>
#include <iostream>
#include <random>

#include "tests/server/Pester.h"

int main(int count, char** arguments) {
    const auto end =
        std::chrono::steady_clock::now() + std::chrono::seconds(count > 1 ? std::stoi(arguments[1]) : 600);
    // Without a seed one is drawn, and it is printed however the run ends, so that its requests
    // can be sent again.
    const std::uint64_t seed = count > 2 ? std::stoull(arguments[2]) : std::random_device()();
    try {
        // Only the clock ends the run, so one seed may send more requests on a faster machine.
        const long sent = pesterServer(seed, [&](long) { return std::chrono::steady_clock::now() < end; });
        std::cout << "The server has borne " << sent << " requests of the seed " << seed << ".\n";
    } catch (const std::exception& error) {
        std::cerr << "With the seed " << seed << ": " << error.what() << '\n';
        return 1;
    }
    return 0;
}
