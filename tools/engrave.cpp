// kelvaro_engrave SCORE PAGE [SCORE PAGE …]: engraves each score as the app does. songs.py calls it.

#include <fstream>
#include <iostream>

#include "engine/core/ReadFile.h"
#include "notation/engraving/Engraving.h"

namespace {

/// The notes of a learning card stand close together, so that they come out large.
Kelvaro::Notation::Toolkit::Options optionsFor(std::string_view path) {
    auto options = Kelvaro::Notation::DefaultVerovioOptions();
    if (path.find("tunes/cards/") == path.npos) return options;
    options["spacingNonLinear"] = "0.5";
    options["spacingLinear"] = "0.28";
    return options;
}

}  // namespace

int main(int count, char** arguments) {
    for (int i = 1; i + 1 < count; i += 2) {
        try {
            const auto score = engine::readFile(arguments[i]);
            if (!score) throw std::runtime_error("it can't be read");
            const std::string svg = Kelvaro::Notation::engrave({*score, optionsFor(arguments[i])}).svg;
            if (!(std::ofstream(arguments[i + 1]) << svg << std::flush))
                throw std::runtime_error("its page can't be written");
        } catch (const std::exception& error) {
            std::cerr << arguments[i] << ": " << error.what() << '\n';
            return 1;
        }
    }
}
