/*
 * Reads the command line into engine::Surroundings and runs the app in a window with them. Only
 * one copy may use a data folder: a later one hands its link to the first and ends well, or fails
 * if that call does. Exceptions from the arguments, the folder or the engine end in one place,
 * which reports them on the terminal or else on the screen and returns 1.
 */
#include <unistd.h>

#include <cstdio>
#include <iostream>
#include <random>
#include <string>

#include "app/startup/Start.h"
#include "engine/Engine.h"
#include "engine/core/Log.h"
#include "engine/device/WindowLoop.h"
#include "engine/files/OnlyCopy.h"
#include "program/FindAssets.h"

namespace {

constexpr const char* help =
    R"(Starts Kelvaro. A link (kelvaro://…), such as one that signs in, opens it as that says.

  --data DIR       keeps what the app saves in DIR
  --cloud FILE     keeps the accounts' service in FILE, which several copies of the app may share
  --cloud https://HOST:PORT
                   uses the service of that server, a kelvaro_server
  --microphone FILE
                   hears a sound file in place of the microphone, whenever the app begins to listen
  --size 1280x720  of the window
  --fullscreen
  --help

F11 switches full screen on and off; Ctrl+Q ends the app.
)";

engine::Surroundings readArguments(int count, char** arguments) {
    // Missing assets throw here, before any argument is looked at. Width and height stay 0 unless
    // --size gives them.
    engine::Surroundings surroundings{.title = "Kelvaro",
                                      .version = KELVARO_VERSION,
                                      .assetsFolder = findAssets(),
                                      .width = 0,
                                      .height = 0,
                                      .seed = std::random_device{}()};
    for (int i = 1; i < count; ++i) {
        const std::string word = arguments[i];
        const char* value = i + 1 < count ? arguments[i + 1] : nullptr;
        if (word.starts_with("kelvaro:")) {
            surroundings.link = word;
        } else if (word == "--fullscreen") {
            surroundings.isFullscreen = true;
        } else if (word == "--data" && value) {
            // Made absolute at once, so that a later change of the working folder can't move it.
            surroundings.dataFolder = std::filesystem::absolute(value);
            ++i;
        } else if (word == "--cloud" && value) {
            if (std::string_view(value).find("://") != std::string_view::npos)
                surroundings.cloudAddress = value;
            else
                surroundings.cloudFile = std::filesystem::absolute(value);
            ++i;
        } else if (word == "--microphone" && value) {
            surroundings.microphoneFile = value;
            ++i;
        } else if (word == "--size" && value &&
                   std::sscanf(value, "%dx%d", &surroundings.width, &surroundings.height) == 2 &&
                   surroundings.width > 0 && surroundings.height > 0) {
            // Reached only for two positive numbers: "1280x720" fills both, while "1280" matches
            // one and "0x720" has no width, so both are refused below.
            ++i;
        } else {
            // An option that lacks its value lands here too, since `value` is null behind the last
            // word.
            throw std::invalid_argument("\"" + word + "\" is not understood; see --help");
        }
    }
    return surroundings;
}

int play(const engine::Surroundings& surroundings) {
    const auto folder = engine::Files::appFolder(surroundings.dataFolder, surroundings.bundleId);
    // Declared ahead of the engine, so it is destroyed after it.
    engine::OnlyCopy onlyCopy(folder);
    if (onlyCopy.isSecond()) {
        if (onlyCopy.callFirst(surroundings.link)) {
            std::cerr << "Kelvaro is running already, and comes to the front." << std::endl;
            return 0;
        }
        throw std::runtime_error("it is running already with the data in " + folder.string() +
                                 ". A second copy needs a folder of its own (--data).");
    }
    // Not before the check above, so a second copy leaves the first one's log alone.
    engine::logToFile(folder / "kelvaro.log");
    engine::introduceToDesktop(surroundings.title);
    engine::logInfo("chance begins at {}", surroundings.seed);
    engine::Engine engine(surroundings);
    Kelvaro::start();
    engine::runInWindow(engine, onlyCopy, "pictures/ui/app-icon.svg");
    return 0;
}

}  // namespace

int main(int count, char** arguments) {
    if (count == 2 && std::string(arguments[1]) == "--help") {
        std::cout << help;
        return 0;
    }
    try {
        // Arguments are read inside the try as well, so a misspelt one is reported like any other
        // failed start.
        return play(readArguments(count, arguments));
    } catch (const std::exception& error) {
        std::cerr << "Kelvaro can't start: " << error.what() << std::endl;
        // Whoever opened it from the menu sees no terminal.
        if (!isatty(STDERR_FILENO)) engine::showOnScreen("Kelvaro can't start", error.what());
        return 1;
    }
}
