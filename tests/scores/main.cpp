// Runs a folder of scores through reader, engraver and builder, and says what came of each.
// With a second folder it leaves there each page, and the app's pictures of it, to be laid side by side.

#include <fstream>
#include <iostream>

#include "engine/core/ReadFile.h"
#include "engine/ui/Box.h"
#include "notation/Measuring.h"
#include "notation/musicxml/MusicXmlParser.h"
#include "tests/Help.h"
#include "tests/notation/MusicStand.h"
#include "tests/play.h"

namespace fs = std::filesystem;

namespace {

namespace NotationHelper = Kelvaro::Notation::NotationHelper;

// The try covers the whole function. Only a NotationError counts as a refusal; anything else goes
// on to the caller and ends the run.
std::string readerOn(const fs::path& file) try {
    return fmt::format("{} parts", Kelvaro::MusicXml::MusicXmlParser::GetScore(file)->Parts.size());
} catch (const Kelvaro::Notation::NotationError& error) {
    return fmt::format("refused ({})", error.what());
}

void tryScore(Play& play, MusicStand& stand, const fs::path& file) {
    using Position = Kelvaro::Notation::NotationController::AdjustPosition;
    // The score is built once for each position. The line printed below tells of the last one, the
    // centred, while the log lines may come from both.
    for (const Position position : {Position::POSITION_LEFT_AND_SCROLL_FULL, Position::POSITION_CENTER}) {
        stand.notation.adjustPosition = position;
        stand.notation.setXmlFile(
            MusicStand::TextAsset::of(file.filename(), engine::readFile(file).value_or("")));
        while (stand.notation.isLoading()) play.wait(0.1);
    }
    // The reader runs once more by itself, so the line tells a score that can't be read from one
    // that is read but can't be shown.
    std::cout << fmt::format(
        "{}: reader: {}; {}\n", file.filename().string(), readerOn(file),
        stand.notation.loaded ? fmt::format("shown, {} notes", stand.notes().size()) : "refused");
    for (const engine::LogLine& line : engine::takeLogLines())
        if (line.level != engine::LogLevel::Info) std::cout << "    " << line.text << '\n';
}

/// As many as it takes for the notes to be large enough to judge.
void takePictures(Play& play, MusicStand& stand, const std::string& stem) {
    // Lengths are in world units, of which one is 100 units of the canvas.
    constexpr float enlargement = 1.5f, highest = 10.4f, widthOfPicture = 43.2f, unitsOfCanvas = 100;
    const engine::Vec2 music =
        2.f * engine::Vec2(NotationHelper::estimateGameObjectBoundsRecursive(*stand.notation.panel).extents);
    // Notes grow to a scale of 1.5 unless the music would then be higher than 10.4. At a scale of
    // 0.5 and a height of 4 the two factors are 3 and 2.6, so 2.6 is taken.
    const float enlarged =
        std::min(enlargement / stand.notation.panel->transform.scale().x, highest / music.y);
    auto& card = *stand.card.get<engine::Box>();
    const engine::Vec2 size = card.size;
    card.size = unitsOfCanvas * enlarged * music / engine::Vec2(0.95f, 1);
    const float width = card.size.x / unitsOfCanvas;
    // Music 40 wide, enlarged 2.6 times and divided by 0.95, needs a card about 109.5 wide. That
    // is 2.53 pictures of 43.2, so three are taken.
    const int parts = int(std::ceil(width / widthOfPicture));
    for (int part = 0; part < parts; ++part) {
        // Moves the card so that each part in turn fills the picture. With a width of 109.5 and
        // three parts, x is about 3315, -1005 and -5325: the first shows the card's left end, and
        // each next one lies 4320 further along.
        card.position.x =
            parts == 1 ? 0 : unitsOfCanvas * (width / 2 - widthOfPicture * (float(part) + 0.5f));
        // At ten frames a second this is one frame, in which the new size and position take effect
        // before the picture is taken.
        play.wait(0.1);
        play.shot(fmt::format("{}-{}.png", stem, part + 1));
    }
    // The stand is used for all scores, so the next one must find the card as it was.
    card.size = size;
    card.position.x = 0;
}

}  // namespace

int main(int count, char** arguments) {
    constexpr const char* help = "./test scores FOLDER [FOLDER FOR PICTURES]\n";
    if (isAskedForHelp(count, arguments, help)) return 0;
    if (count < 2) {
        std::cerr << help;
        return 2;
    }
    Play play({.width = 2400, .height = 600, .drawsEveryFrame = false, .framesPerSecond = 10});
    MusicStand stand("Notation");
    for (const char* filling : {"Canvas/Paper", "Canvas/Card"})
        stand.root.child(filling)->get<engine::Box>()->size = {4320, 1080};
    // A directory_iterator has no fixed order. The set sorts the files, so that two runs can be
    // compared line by line.
    const std::set<fs::path> files(fs::directory_iterator{arguments[1]}, {});
    for (const fs::path& file : files) {
        if (file.extension() == ".txt") continue;
        tryScore(play, stand, file);
        // A refused score has no pages to save, but it doesn't end the run or change the exit
        // code.
        if (count < 3 || !stand.notation.loaded) continue;
        const std::string stem = fs::path(arguments[2]) / file.stem();
        // The folder has to exist already, since an ofstream makes none.
        std::ofstream(stem + ".svg") << stand.notation.svgFile->text();
        takePictures(play, stand, stem);
    }
}
