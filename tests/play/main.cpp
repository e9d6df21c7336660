/*
 * Runs a written journey through the app from the command line, and tells by its exit status
 * whether all steps could be done. The arguments become a Journey, from which play() builds one
 * Play; that object gets the lines one by one, so each step finds the app as the step before left
 * it. What goes wrong on the way is thrown, and main turns it into a message and the status 1.
 */
#include <fstream>
#include <iostream>

#include "tests/play.h"

namespace {

constexpr const char* help =
    R"(Plays a journey through the app, out of sight: one step a line, from FILE or "-".

  play [--data DIR] [--size WIDTHxHEIGHT] [--seed N] [--quick] [--touch] [--microphone SOUND] FILE

  open SCENE      opens a scene by name; LoadingScene starts the app
  wait SECONDS    of game time
  tap THING       by the name of its object, the end of its path, or the text on it; "@320,100" is
                  that place in pixels from the upper left corner
  double-tap THING
  drag THING TO
  use mouse       or touch, from now on; at first it is the mouse, unless --touch
  hold N THING    move N TO    release N    finger 1, 2 …, for several things at once
  tap-everything [SPARED …]    all that answers to a touch, as fast as can be
  type TEXT       press KEY (return, tab, escape …)
  pass-gate       answers the parental gate
  earn-all        the player in use has all stars and keys, and 500 tokens more
  record FOLDER   every frame as a picture, until record ""
  see THING       missing THING
  tree            what is on the screen: place, path, text
  shot FILE.png
  resize WIDTH HEIGHT          of the window
  focus away      or back: another window has the keyboard, and this one rests
  link ADDRESS    opens the app by a link to it: kelvaro://open?OpenScreen=SignUpScreen
  restart         closes the app and starts it again; then open a scene
  cloud HOW       fine, slow, away, failing or never (ready), from now on
  die             ends at once, as when the battery runs out

--frames N a second, in place of 60. With --quick only the frames of shots are drawn.
The device has seen the first-run screens, unless --first-start.
Names and texts with blanks stand in double quotes; "#" begins a comment. The status is 1 when a
step can't be done; that step is named.
)";

// The hand stands apart from the options because the Play is told of it after it is built, with
// use().
struct Journey {
    Play::Options options;
    Play::Hand hand = Play::Hand::Mouse;
    std::string file;
};

// Goes through the words once, so an option given twice keeps its last value, while a second file
// is refused. std::stoi and std::stoull throw on a word that doesn't begin with a number, which
// reaches main like the errors thrown here.
Journey readArguments(int count, char** arguments) {
    Journey journey;
    for (int i = 1; i < count; ++i) {
        const std::string word = arguments[i];
        // An option with a value has to stand in this list as well as in the chain below;
        // otherwise its value would be empty and the next word would be taken for the file.
        const bool hasValue = word == "--data" || word == "--size" || word == "--seed" ||
                              word == "--frames" || word == "--microphone";
        if (hasValue && i + 1 == count) throw std::invalid_argument(word + " wants a value");
        // Steps past the value: with --seed 7 a.txt, i goes from 1 to 2 here, and the loop goes on
        // with a.txt at 3.
        const std::string value = hasValue ? arguments[++i] : "";
        if (word == "--data")
            journey.options.data = std::filesystem::absolute(value);
        else if (word == "--touch")
            journey.hand = Play::Hand::Touch;
        else if (word == "--first-start")
            journey.options.isFirstStart = true;
        else if (word == "--quick")
            journey.options.drawsEveryFrame = false;
        else if (word == "--microphone")
            journey.options.microphone = value;
        else if (word == "--frames")
            journey.options.framesPerSecond = std::max(std::stoi(value), 1);
        else if (word == "--seed")
            journey.options.seed = std::stoull(value);
        else if (word == "--size") {
            // Both numbers have to be read: 1280 alone gives 1 and is refused, and so is 1280x0.
            if (std::sscanf(value.c_str(), "%dx%d", &journey.options.width, &journey.options.height) != 2 ||
                journey.options.width <= 0 || journey.options.height <= 0)
                throw std::invalid_argument("a size is written 1280x720");
        } else if (word.starts_with("--") || !journey.file.empty())
            throw std::invalid_argument("\"" + word + "\" is not known; see --help");
        else
            journey.file = word;
    }
    if (journey.file.empty()) throw std::invalid_argument("which journey? See --help");
    return journey;
}

void play(const Journey& journey) {
    std::ifstream file;
    if (journey.file != "-") {
        file.open(journey.file);
        if (!file) throw std::invalid_argument("there is no file " + journey.file);
    }
    std::istream& steps = journey.file == "-" ? std::cin : file;
    Play play(journey.options);
    play.use(journey.hand);
    std::string line;
    // Blank lines count too, so the number in a message is that of the line in the text.
    for (int number = 1; std::getline(steps, line); ++number) {
        try {
            play.step(line);
        } catch (const std::exception& error) {
            throw std::runtime_error("line " + std::to_string(number) + ": " + line + "\n  " + error.what());
        }
    }
}

}  // namespace

int main(int count, char** arguments) {
    // The count is looked at first, since arguments[1] is null when no word is given.
    if (count > 1 && std::string(arguments[1]) == "--help") {
        std::cout << help;
        return 0;
    }
    try {
        play(readArguments(count, arguments));
    } catch (const std::exception& error) {
        std::cerr << error.what() << std::endl;
        return 1;
    }
    return 0;
}
