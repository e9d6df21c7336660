#include <filesystem>
#include <iostream>

#include "tests/Help.h"
#include "tests/pictures/Tour.h"

// Takes a picture of each screen and of each level, to be looked at side by side.

int main(int count, char** arguments) {
    constexpr const char* help =
        "Takes a picture of each screen and each level, or of those with WORD in their name.\n\n"
        "  pictures FOLDER [WIDTHxHEIGHT] [WORD]\n";
    if (isAskedForHelp(count, arguments, help)) return 0;
    int width = 1280, height = 720;
    if (count < 2 || (count > 2 && std::sscanf(arguments[2], "%dx%d", &width, &height) != 2)) {
        std::cerr << help;
        return 2;
    }
    const std::filesystem::path folder = arguments[1];
    std::filesystem::create_directories(folder);
    Tour(
        width, height, [&](Play& app, const std::string& name) { app.shot(folder / (name + ".png")); },
        count > 3 ? arguments[3] : "")
        .seeAll();
}
