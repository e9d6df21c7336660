#pragma once

#include <iostream>
#include <string_view>

/// Whether a program that is started by hand is only asked how ("--help"); then that is told.
inline bool isAskedForHelp(int count, char** words, const char* use) {
    const bool isAsked = count > 1 && std::string_view(words[1]) == "--help";
    if (isAsked) std::cout << use;
    return isAsked;
}
