/*
 * Reads a chosen clock in milliseconds, and prints a value in an aligned row beside its aim, which
 * is shown but not compared.
 */
#pragma once

#include <fmt/format.h>

#include <ctime>
#include <iostream>
#include <string>

inline double clockMilliseconds(clockid_t clock) {
    timespec now{};
    clock_gettime(clock, &now);
    return double(now.tv_sec) * 1000 + double(now.tv_nsec) / 1e6;
}

inline void print(const std::string& what, double value, const std::string& unit, double aim) {
    std::cout << fmt::format("{:<58}{:>9.2f} {:<4} (aim: {:g})\n", what, value, unit, aim) << std::flush;
}
