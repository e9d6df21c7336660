/*
 * Tests the letter grid in two ways: on a bare LetterGrid, seeded anew in each round so that a
 * failing grid can be had again, and through a GameTable, where simulated fingers draw lines over
 * a running word soup. The grid tests reset the grid, place words, fill the rest where filler
 * matters, and read the cells back. The table tests turn the cells in placedWordSoupWords into
 * finger movements, then check the found words and the faults.
 */
#include "engine/core/Random.h"
#include "shared/Speech.h"
#include "tests/wordgames/GameTable.h"

using namespace engine;
using namespace Kelvaro;

namespace {

/// Every row, column and diagonal, forwards and backwards.
std::vector<std::string> readingsOf(const LetterGrid& grid, int size) {
    std::vector<std::string> readings;
    const auto isInside = [&](int x, int y) { return x >= 0 && y >= 0 && x < size && y < size; };
    for (const auto [dx, dy] : LetterGrid::Cells{{1, 0}, {0, 1}, {1, 1}, {1, -1}})
        for (auto [x, y] : grid.allCells()) {
            // A line starts only where the cell before it lies outside, so each is read once and
            // whole. For the step {1, -1} and size 5 these are the cells with x = 0 or y = 4,
            // which makes nine diagonals.
            if (isInside(x - dx, y - dy)) continue;
            std::string text;
            for (; isInside(x, y); x += dx, y += dy) text += char(grid.at({x, y}));
            readings.push_back(text);
            readings.emplace_back(text.rbegin(), text.rend());
        }
    return readings;
}

}  // namespace

TEST_CASE("hidden words can be read off the grid, and no two in a row go the same way") {
    LetterGrid grid;
    // Kept across the seeds, so the first word of a grid is compared with the last one placed in
    // the grid before.
    LetterGrid::Cell before;
    for (std::uint64_t seed = 0; seed < 100; ++seed) {
        Random::seed(seed);
        grid.reset(7, 7);
        // Nine letters can't fit in lines of seven, and an empty answer is how placeWord tells
        // that.
        CHECK(grid.placeWord(U"eightfold", {}).empty());
        std::map<std::u32string, LetterGrid::Cells> placed;
        for (const std::u32string word : {U"shell", U"seal", U"squid", U"coral", U"ship", U"boat", U"flag"}) {
            const auto cells = grid.placeWord(word, {});
            if (cells.empty()) continue;
            const LetterGrid::Cell step{cells[1].x - cells[0].x, cells[1].y - cells[0].y};
            // std::exchange stores the new step and gives back the former one, so one expression
            // compares and remembers. Words that found no room were skipped above and don't count
            // as the one before.
            REQUIRE((step.x >= 0 && step.y >= 0 && step != std::exchange(before, step)));
            placed[word] = cells;
        }
        grid.fillEmptyLetters({});
        REQUIRE(placed.size() >= 5);
        // Compared only after the filling, so that a letter overwritten by a later word or by
        // filler would show.
        for (const auto& [word, cells] : placed)
            REQUIRE(std::ranges::equal(cells, word, {}, [&](auto cell) { return grid.at(cell); }));
    }
}

TEST_CASE("Hebrew is hidden as it is read, from right to left, among letters of its own") {
    LetterGrid grid;
    for (std::uint64_t seed = 0; seed < 20; ++seed) {
        Random::seed(seed);
        grid.reset(6, 6);
        const auto cells = grid.placeWord(U"שלום", {});
        // Equal columns are allowed, because the word may also run straight down.
        REQUIRE(cells[1].x <= cells[0].x);
        grid.fillEmptyLetters({});
        // Hebrew letters start at 1488 and 'z' is 122, so a single Latin filler letter would fail
        // here.
        for (const LetterGrid::Cell cell : grid.allCells()) REQUIRE(grid.at(cell) > U'z');
    }
}

TEST_CASE("hidden words spell nothing rude side by side, but for what one of them holds itself") {
    // "hell" is part of "shell", which must be hidden all the same. The others are in none of the
    // four words in either direction, and could only arise where two words touch, as "sc" from
    // shell and coral.
    const std::vector<std::string> rude{"hell", "sc", "ho", "pa", "lb", "ib", "rs", "ts"};
    LetterGrid grid;
    for (std::uint64_t seed = 0; seed < 40; ++seed) {
        Random::seed(seed);
        grid.reset(5, 5);
        REQUIRE_FALSE(grid.placeWord(U"shell", rude).empty());
        for (const std::u32string word : {U"coral", U"boat", U"ship"}) grid.placeWord(word, rude);
        // The grid is left unfilled, so that what is found comes from the words and not from
        // filler.
        for (const std::string& reading : readingsOf(grid, 5))
            for (const std::string& word : rude)
                REQUIRE_MESSAGE((word == "hell" || reading.find(word) == reading.npos), reading);
    }
}

TEST_CASE("filler letters spell no rude word in any direction") {
    // Short ones, of which chance would bring several in each grid.
    const std::vector<std::string> rude{"ab", "cd", "ee", "fg", "hi", "jk", "lm", "no", "pq", "rst"};
    LetterGrid grid;
    for (std::uint64_t seed = 0; seed < 40; ++seed) {
        Random::seed(seed);
        grid.reset(8, 8);
        // "cars" holds no rude word itself, but its "rs" needs only a "t" behind it to become
        // "rst".
        grid.placeWord(U"cars", rude);
        grid.fillEmptyLetters(rude);
        for (const std::string& reading : readingsOf(grid, 8))
            for (const std::string& word : rude) REQUIRE_MESSAGE(reading.find(word) == reading.npos, reading);
    }
}

TEST_CASE("a line over the soup finds a word backwards too, and only once, and any other is a fault") {
    GameTable table;
    table.sitAt(KelvaroReadingLevelType::WordSoup);
    // A copy, since a found word leaves the list of those still hidden.
    const auto [word, cells] = table.soup().placedWordSoupWords.front();
    table.drawLine(cells.back(), cells.front());
    table.play.wait(1);
    CHECK(table.soup().host->narrator->get<AudioSource>()->clip == spokenWord(word));
    // The same cells from the other end: neither a second find nor a fault.
    table.drawLine(cells.front(), cells.back());
    CHECK(table.soup().foundWords == std::vector{word});
    CHECK(table.status().totalChallenges == 1);
    CHECK(table.status().faults == 0);

    table.play.tap(table.soup().cellAt(cells.front()).object().name);  // as a thumb does that rests there
    const Rect cell = table.play.placeOf(table.soup().cellAt({0, 0}).object().name);
    // Three units inside the right edge. With a cell 50 wide the slip of 0.4 cells is 20, so the
    // finger ends 17 past the edge and still must not count as a line.
    const Vec2 edge(cell.max().x - 3, cell.center().y);
    table.play.hold(1, table.play.placeName(edge));
    table.play.move(1, edge + Vec2(cell.size.x * 0.4f, 0));  // a tap that slips
    table.play.release(1);
    CHECK(table.status().faults == 0);
    // From centre to centre of two neighbours this is a real line, and as it matches no hidden
    // word it costs a fault.
    table.drawLine({0, 0}, {1, 0});
    CHECK(table.status().faults == 1);
}

TEST_CASE("a word and its mirror image are told apart by their places, drawn from either end") {
    GameTable table;
    table.sitAt(KelvaroReadingLevelType::WordSoup);
    table.soup().words = {"pan", "nap"};
    table.soup().resetGame(false);
    table.skip(1);
    const auto hidden = table.soup().placedWordSoupWords;
    REQUIRE(hidden.size() == 2);
    for (int tries = 0; tries < 2; ++tries) {  // the second one changes nothing
        // Drawn from its end, "pan" reads "nap". It must still count as the word that was hidden
        // in these cells, and leave the other one to be found.
        table.drawLine(hidden[0].cells.back(), hidden[0].cells.front());
        CHECK(table.soup().foundWords == std::vector{hidden[0].word});
    }
    table.drawLine(hidden[1].cells.back(), hidden[1].cells.front());
    CHECK(table.soup().isWon());
    CHECK(table.status().faults == 0);
}

TEST_CASE("a word that is lit counts, though the finger went on beyond the grid") {
    GameTable table;
    table.sitAt(KelvaroReadingLevelType::WordSoup);
    const auto nameOf = [&](LetterGrid::Cell cell) { return table.soup().cellAt(cell).object().name; };
    // Ends because each found word leaves the list, which brings the next one to the front.
    while (!table.soup().isWon()) {
        const auto cells = table.soup().placedWordSoupWords.front().cells;
        const Vec2 from = table.play.placeOf(nameOf(cells.front())).center();
        const Vec2 to = table.play.placeOf(nameOf(cells.back())).center();
        // One cell's step past the last letter: four letters from x = 100 to 250 give a step of
        // 50, hence 300. A word of one letter would divide by zero.
        const Vec2 beyond = to + (to - from) / float(cells.size() - 1);
        table.play.hold(1, nameOf(cells.front()));
        // Where there is another letter in the way the finger stops in time.
        const auto isOnGrid = [&](const auto& cell) {
            return table.play.placeOf(cell->object().name).contains(beyond);
        };
        table.play.move(1, std::ranges::any_of(table.soup().cells, isOnGrid) ? to : beyond);
        table.play.release(1);
    }
    CHECK(table.status().faults == 0);
}

TEST_CASE("a second finger doesn't disturb the line over the soup, and a new grid ends it") {
    GameTable table;
    Play& play = table.play;
    table.sitAt(KelvaroReadingLevelType::WordSoup);
    const auto nameOf = [&](LetterGrid::Cell cell) { return table.soup().cellAt(cell).object().name; };
    const auto cells = table.soup().placedWordSoupWords.front().cells;
    play.hold(1, nameOf(cells.front()));
    play.tap(nameOf(cells[1]));
    play.move(1, nameOf(cells.back()));
    play.release(1);
    CHECK(table.soup().foundWords.size() == 1);

    // Two children at once, and a thumb that holds the tablet.
    play.hold(3, nameOf({6, 6}));
    // The names are gathered before any finger moves, since a find would shift the places in the
    // list.
    std::vector<std::pair<std::string, std::string>> lines;
    for (const auto& word : {table.soup().placedWordSoupWords[0], table.soup().placedWordSoupWords[1]})
        lines.emplace_back(nameOf(word.cells.front()), nameOf(word.cells.back()));
    // All fingers are down before one moves, and up only after both have moved, so the two lines
    // overlap in time. Finger 3 rests throughout and must cost no fault.
    for (int finger : {1, 2}) play.hold(finger, lines[finger - 1].first);
    for (int finger : {1, 2}) play.move(finger, lines[finger - 1].second);
    for (int finger : {1, 2, 3}) play.release(finger);
    CHECK(table.soup().foundWords.size() == 3);
    CHECK(table.status().faults == 0);

    play.hold(1, nameOf({0, 0}));
    // The restart comes while finger 1 still holds its line, so its release meets a new grid and
    // must find nothing there.
    play.tap("restart");
    play.release(1);
    CHECK(table.soup().foundWords.empty());
    table.skip(1);
    table.playLevel();
    CHECK(table.status().faults == 0);
}

TEST_CASE("a soup of typed words can be won") {
    GameTable table;
    table.sitAt(KelvaroReadingLevelType::WordSoup);
    table.soup().words = {"Cat", "", " cat ", "ÉTÉ", "my dog", "hippopotamus", "a"};
    table.soup().resetGame(false);
    table.skip(1);
    auto placed = table.soup().placedWords;
    std::ranges::sort(placed);
    // "Cat" and " cat " become one word, the empty one is dropped, "my dog" loses its space, and
    // the twelve letters of "hippopotamus" are left out. "été" sorts last because its first byte
    // in UTF-8 is above 'z'.
    CHECK(placed == std::vector<std::string>{"a", "cat", "mydog", "été"});
    table.playLevel();
    CHECK(table.storedStars() == 3);
}

TEST_CASE("words that have room are hidden, and listed in the same capital letters") {
    GameTable table;
    table.sitAt(KelvaroReadingLevelType::WordSoup);
    table.soup().words = {"Monday", "window", "spring", "little", "yellow", "summer", "winter", "animal"};
    // Eight words of six letters take 48 of the 64 cells if none cross, so a poor choice of places
    // could leave one out. Hence the ten grids.
    table.soup().gridRows = table.soup().gridCols = 8;
    for (int grids = 0; grids < 10; ++grids) {
        table.soup().resetGame(false);
        CHECK(table.soup().placedWords.size() == table.soup().words.size());
    }
    table.skip(0.1);
    table.play.see("MONDAY");
}
