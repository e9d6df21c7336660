// kelvaro_engrave SCORE PAGE [SCORE PAGE …]: engraves each score as the app does. songs.py calls it.

#include <fstream>
#include <iostream>

#include "engine/core/ReadFile.h"
#include "notation/engraving/Engraving.h"

namespace {

/// What is shown whole has its notes close together, so that they come out large. On a card they stand as
/// close as they can; in a phrase to be played or told from others, a longer note still has more room.
Kelvaro::Notation::Toolkit::Options optionsFor(std::string_view page) {
    const auto isIn = [&](std::string_view folder) { return page.find(folder) != page.npos; };
    auto options = Kelvaro::Notation::DefaultVerovioOptions();
    if (isIn("tunes/cards/")) {
        options["spacingNonLinear"] = "0.5";
        options["spacingLinear"] = "0.28";
    } else if (isIn("/Exercises/") || isIn("tunes/piano/")) {
        options["spacingLinear"] = "0.035";
    }
    return options;
}

}  // namespace

int main(int count, char** arguments) {
    for (int i = 1; i + 1 < count; i += 2) {
        try {
            const auto score = engine::readFile(arguments[i]);
            if (!score) throw std::runtime_error("it can't be read");
            const std::string svg = Kelvaro::Notation::engrave({*score, optionsFor(arguments[i + 1])}).svg;
            if (!(std::ofstream(arguments[i + 1]) << svg << std::flush))
                throw std::runtime_error("its page can't be written");
        } catch (const std::exception& error) {
            std::cerr << arguments[i] << ": " << error.what() << '\n';
            return 1;
        }
    }
}
