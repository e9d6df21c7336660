// The rules of each mode of the spelling game.

#include "engine/core/Random.h"
#include "engine/text/Characters.h"
#include "shared/Speech.h"
#include "tests/wordgames/SpellingTable.h"
#include "wordgames/spelling/modes/SpellingMode.h"

using namespace engine;
using namespace Kelvaro;
using enum KelvaroReadingLevelType;

namespace {

/// A level that a test writes itself.
struct OwnLevel : SpellingTable {
    // The level refers to `set` by its address, so a test can fill the set after this and before
    // it opens the level.
    explicit OwnLevel(KelvaroReadingLevelType type) {
        level.scene = "SpellingGame_Animals";
        level.kelvaroReadingLevelType = type;
        level.catagory = &set;
    }
    // Adds to the set and doesn't clear it. An empty list therefore opens the level with whatever
    // the test has put there itself.
    void spell(const std::vector<std::string>& words) {
        for (const std::string& word : words) set.objects.push_back({word});
        level.spellingObjects = &set;
        open(level, 0);
    }
    // Searches the world at each call, so the answer comes from the mode that is there now.
    std::string currentWord() { return world().find<SpellingMode>()->currentWord; }

    GameplayObjects set;
    KelvaroReadingLevel level;
};

// numbered("a", 3) gives a0, a1 and a2, so a name tells its place in the list.
GameplayObjects::Texts numbered(const std::string& stem, int count) {
    GameplayObjects::Texts texts;
    for (int i = 0; i < count; ++i) texts.push_back(stem + std::to_string(i));
    return texts;
}

}  // namespace

// Spelling

TEST_CASE(
    "words are spelled as they are written, blanks stay empty, and words that are too long are passed over") {
    OwnLevel table(SpellingGame);
    table.spell({"Ice cream", "strawberry", " ", "ÞÚ"});
    // "Ice cream" has nine characters, and its blank at place 3 gets no box. The numbers still
    // count it, so there is a box_8 but no box_3, and eight boxes are left.
    CHECK(table.game().boxesLeft == 8);
    table.play.see("letter_I");
    table.play.see("box_8");
    table.play.missing("box_3");
    while (table.game().isRoundOpen()) table.answer();
    table.skip(3.5);
    // The second round is already the fourth entry: "strawberry" is too long, and the blank has no
    // letters.
    CHECK(table.currentWord() == "ÞÚ");
    table.play.drag("letter_Þ", "box_0");
    table.playToTheEnd();
    CHECK(table.score().totalChallenges == 2);
}

TEST_CASE("a level without a word to play says so, pays nothing and opens nothing") {
    // Stays as it is for the first subcase; the others replace it.
    KelvaroReadingLevelType type = SpellingGame;
    SUBCASE("spelling") {}
    SUBCASE("sorting") { type = CatagoryGame; }
    SUBCASE("connecting") { type = Connect; }
    OwnLevel table(type);
    // Two entries a side are too few for sorting and connecting, and the word below is too long to
    // spell, so no mode can make a round.
    table.set.catagoryObjects = table.set.catagory2Objects = {"only", "two"};
    table.spell({"much too long"});
    table.skip(2);
    table.play.see("This level can't be played");
    // Exactly one error is logged, however long the message stays.
    CHECK(std::ranges::count(takeLogLines(), LogLevel::Error, &LogLine::level) == 1);
    table.play.tap("Back to the map");
    table.play.wait(3);
    table.play.see("level1");
    // Nothing at all was stored, and neither tokens nor the way to a further level were earned.
    CHECK(table.storedStars() == -1);
    CHECK(userManager().pdata().kelvaroTokens == 0);
    CHECK(userManager().pdata().GetTopLevelNr("Animals") == 0);
}

TEST_CASE("a level counts from its last letter on") {
    OwnLevel table(SpellingGame);
    table.spell({"ox"});
    while (table.game().isRoundOpen()) table.answer();
    table.play.missing("scoreBoard");
    // Restarts before the score board has come. The stars can be there afterwards only if they
    // were saved with the last letter.
    table.play.restart();
    table.play.wait(1);
    CHECK(userManager().pdata().GetTotalStars() == 3);
}

TEST_CASE("a level without words of its own takes the scene's sets, round and round") {
    OwnLevel table(Trivia);
    // The level's number picks one of four sets, whose file names count from 1: 1 gives 1 + 1 = 2,
    // 4 gives 4 % 4 + 1 = 1, and 11 gives 11 % 4 + 1 = 4.
    for (const auto& [levelNr, set] : {std::pair(1, "spell-2"), {4, "spell-1"}, {11, "spell-4"}}) {
        table.open(table.level, levelNr);
        const auto* words = assets().content<GameplayObjects>(fmt::format("words/Animals/{}.json", set));
        CHECK(table.currentWord() == words->objects.front().word);
    }
}

TEST_CASE("letters are shuffled into another order where there is one, and spell nothing rude") {
    // A fixed seed makes the shuffles the same in each run.
    Random::seed(3);
    for (int i = 0; i < 20; ++i) CHECK(SpellingMode::ShuffleLetters(U"ox", {}) == U"xo");
    // Equal letters have no other order, so the shuffle has to give up looking for one and return
    // the word.
    CHECK(SpellingMode::ShuffleLetters(U"aaa", {}) == U"aaa");

    OwnLevel table(SpellingGame);
    table.spell({"pear"});
    // The list of rude words hangs on the mode, so a spelling level has to be open to get at it.
    const auto& rude = world().find<SpellingMode>()->rudeWords->wordlist;
    std::set<std::u32string> orders;
    // 500 draws over two dozen orders make it as good as sure that each one allowed turns up, so
    // the count below shows which are kept out.
    for (int i = 0; i < 500; ++i) orders.insert(SpellingMode::ShuffleLetters(U"Pear", rude));
    // Four different letters have 4 * 3 * 2 = 24 orders.
    CHECK(orders.size() == 22);  // of 24, without the word itself and one other
}

TEST_CASE("a letter counts for the box that it is let go near, and else flies home") {
    OwnLevel table(SpellingGame);
    table.spell({"bee"});
    Play& play = table.play;
    // Measured before anything moves, because the letter's way home is judged against this place.
    const Rect home = play.placeOf("letter_b"), box = play.placeOf("box_0");
    auto letGoAt = [&](Vec2 point) {
        play.hold(1, "letter_b");
        play.move(1, point);
        play.release(1);
        // Gives the letter time to fly home before its place is checked.
        play.wait(0.6);
    };
    auto isHome = [&] { return glm::distance(play.placeOf("letter_b").center(), home.center()) < 1; };

    // Three box widths to the side is near no box: the letter goes home, and it is no fault.
    letGoAt(box.center() - Vec2(3 * box.size.x, 0));
    CHECK(isHome());
    CHECK(table.score().faults == 0);

    // "bee" wants an e in box_1, so here the b does count, as a fault.
    letGoAt(play.placeOf("box_1").center());
    CHECK(isHome());
    CHECK(table.score().faults == 1);

    // 0.7 of a width from the centre is 0.2 beyond the box's edge, and still near enough.
    letGoAt(box.center() - Vec2(0.7f * box.size.x, 0));
    play.missing("letter_b");
    CHECK(table.item("box_0").text() == "b");
}

TEST_CASE("a tap that slips towards a box is no answer") {
    OwnLevel table(SpellingGame);
    table.play.resize(1280, 720);  // there they lie close together
    table.spell({"ox"});
    for (const char* letter : {"letter_o/body/face", "letter_x/body/face"}) {
        const Rect tile = table.play.placeOf(letter);
        // Takes hold just inside the tile's upper edge, the side towards the boxes, so that a slip
        // of 28 upwards brings the finger as near to them as it can.
        const Vec2 edge(tile.center().x, tile.max().y - 5);
        table.play.hold(1, table.play.placeName(edge));
        table.play.move(1, edge + Vec2(0, 28));
        table.play.release(1);
    }
    CHECK(table.score().faults == 0);
    // Both boxes are still empty, so the slips counted neither as wrong nor as right.
    CHECK(table.game().boxesLeft == 2);
}

TEST_CASE("a filled box takes no second letter, and a hint shows the first empty one") {
    OwnLevel table(SpellingGame);
    table.spell({"eel"});
    table.play.drag("letter_e", "box_0");
    // The word's other e. It would be right in box_1, but on the filled box it is a fault and
    // leaves the count at two.
    table.play.drag("letter_e", "box_0");
    CHECK(table.score().faults == 1);
    CHECK(table.game().boxesLeft == 2);

    table.play.tap("hintButton");
    CHECK(table.item("box_1").text() == "e");
    CHECK(table.item("box_1").textChar->color == table.score().hintsColor);
    CHECK(table.item("box_2").text() == "");
    // The hint writes its letter in its own colour but doesn't fill the box; the child still has
    // to.
    CHECK(table.game().boxesLeft == 2);
}

TEST_CASE("a capital and its small letter may trade places, and each box shows its own") {
    OwnLevel table(SpellingGame);
    table.spell({"Anna"});
    // The small a goes where the capital belongs. The box shows "A", as the word is written.
    table.play.drag("letter_a", "box_0");
    CHECK(table.item("box_0").text() == "A");
    for (const char* box : {"box_1", "box_2"}) table.play.drag("letter_n", box);
    // With the small a used up, the hand has to offer the capital for the last box.
    CHECK(table.game().mode().nextGesture().from->name == "letter_A");
    table.play.drag("letter_A", "box_3");
    CHECK(table.item("box_3").text() == "a");
    CHECK(table.score().faults == 0);
}

TEST_CASE("the word follows the instruction, and what is touched speaks at once") {
    SpellingTable table;
    table.open(SpellingGame);
    CHECK(table.heard() == "spell");
    while (table.heard() == "spell") table.skip(0.25);
    // Leaves a short gap between the instruction and the word.
    table.skip(0.25);
    CHECK(table.heard() == "cat");
    table.play.tap("letter_t");
    CHECK(table.heard() == "t");
    table.play.tap("pictureCard");
    CHECK(table.heard() == "cat");
    table.play.tap("board/mascot");
    CHECK(table.heard() == "spell");
    while (table.game().isRoundOpen()) table.answer();
    CHECK(table.heard() == "");  // a chime rings
    table.skip(0.5);
    CHECK(table.heard() == "cat");
}

TEST_CASE("the last word is heard out before the score board comes") {
    OwnLevel table(SpellingGame);
    // The object brings its own recording, one long enough to be still running when the level is
    // over.
    table.set.objects = {{"ice cream", nullptr, spokenWord("ice cream")}};
    table.spell({});
    while (table.game().isRoundOpen()) table.answer();
    table.skip(0.5);
    CHECK(table.heard() == "ice-cream");
    while (!table.score().jScoreBoard->object().isActive()) table.play.wait(0);
    // The loop goes on frame by frame, so this is measured in the very frame in which the board
    // appears, when the word has just about ended.
    CHECK(table.game().host->narrator->secondsLeft() < 0.1);
}

// Sorting and connecting

TEST_CASE("levels that share a set to sort each take their own part of it") {
    OwnLevel table(CatagoryGame);
    table.set.catagoryObjects = numbered("a", 18), table.set.catagory2Objects = numbered("b", 18);
    table.set.catagoryNames = numbered("A", 6), table.set.catagory2Names = numbered("B", 6);
    // A round takes three words and one name from each side, so a level of three rounds uses nine
    // words and three names. Level 1 starts at b9 and B3, and its last round at b15 with B5. In
    // order, the level's number is ignored: b6 and B2. Level 3 would start at 27, which wraps to
    // 27 % 18 = 9, and its last name is 11 % 6 = 5.
    const struct {
        int levelNr;
        bool isInOrder;
        const char *word, *heading;
    } lastRounds[] = {{1, false, "word_b15", "B5"}, {1, true, "word_b6", "B2"}, {3, false, "word_b17", "B5"}};
    for (const auto& last : lastRounds) {
        table.level.useQuestionsInOrder = last.isInOrder;
        // Opens the same level again under another number, which starts it from its first round.
        table.open(table.level, last.levelNr);
        while (table.game().roundNumber < 2) table.game().isRoundOpen() ? table.answer() : table.skip(3.5);
        table.play.see(last.word);
        CHECK(table.item("heading_b").text() == last.heading);
    }
}

TEST_CASE("a sorted tile stays under its heading, and a hint names the heading of one that is left") {
    SpellingTable table;
    table.open(CatagoryGame);
    Play& play = table.play;
    play.drag("word_cow", "heading_a");
    play.wait(1);
    // The cow is already sorted rightly, so dragging it to the wrong heading must neither move it
    // nor count.
    play.drag("word_cow", "heading_b");
    play.wait(1);
    CHECK(play.placeOf("heading_a/body/face").contains(play.placeOf("word_cow").center()));
    CHECK(table.score().faults == 0);

    // Leaves only the crab, so the hint has no other tile to choose.
    for (const char* word : {"word_pig", "word_sheep"}) play.drag(word, "heading_a");
    for (const char* word : {"word_fish", "word_whale"}) play.drag(word, "heading_b");
    play.tap("hintButton");
    play.see("word_crab/body/hint");
    CHECK(table.item("word_crab").hintText->text == "sea");
    CHECK(table.heard() == "");  // a chime rings
    table.skip(0.5);
    CHECK(table.heard() == "animals_crab");
}

TEST_CASE("words are connected by two taps too, and another word on the same side is only a new choice") {
    OwnLevel table(Connect);
    table.set.catagoryObjects = numbered("l", 3), table.set.catagory2Objects = numbered("r", 3);
    table.open(table.level, 0);
    auto tap = [&](std::initializer_list<const char*> words) {
        for (const char* word : words) table.play.tap(word);
    };
    // Each tap on the right replaces the choice before it, and a second tap on r0 keeps it chosen.
    // So the tap on l0 makes the right pair.
    tap({"right_r1", "right_r2", "right_r0", "right_r0", "left_l0"});
    CHECK(table.score().correct == 1);
    table.play.see("lines/line");

    // l0 and r0 are joined and no longer react. Only l1 is chosen here, and it stays so.
    tap({"left_l0", "left_l1", "right_r0"});  // what is joined is out of the game
    CHECK(table.score().faults == 0);
    // Meets the l1 that is still chosen, and the two don't belong together.
    tap({"right_r2"});
    CHECK(table.score().faults == 1);

    table.play.drag("right_r1", "left_l1");
    for (const char* word : {"left_l2", "right_r2"}) {  // a hand that slips, but stays on the word
        table.play.hold(1, word);
        // The finger stays on the word, so this is a tap that chooses it and not a drag into
        // nowhere.
        table.play.move(1, table.play.placeOf(word).center() + Vec2(70, 10));
        table.play.release(1);
    }
    CHECK(table.game().gameFinished);
    // Three right pairs and one fault.
    CHECK(table.score().totalChallenges == 4);
}

TEST_CASE("of two that look alike, either is right") {
    const auto openIn = [](OwnLevel& table) {
        table.open(table.level, 0);
        // Words that look alike have the same name too. Adding each item's letter tells them
        // apart, and it has to happen after the level is open, when the items are there.
        for (auto* item : world().findAll<SpellingGameItem>())
            if (item->letter) item->object().name += toText(item->letter);
    };
    const auto play = [](OwnLevel& table, std::initializer_list<SpellingTable::Move> moves) {
        for (const auto& move : moves) table.make(move);
        CHECK(table.score().correct == int(moves.size()));
        CHECK(table.score().faults == 0);
    };
    SUBCASE("partners") {
        OwnLevel table(Connect);
        table.set.catagoryObjects = {"cat", "dog", "rose"};
        table.set.catagory2Objects = {"animal", "animal", "plant"};
        openIn(table);
        // The dog takes the first "animal" though its own is the second, and the cat must still
        // find a partner in the one that is left.
        play(table, {{"left_dogB", "right_animalA"}, {"left_catA", "right_animalB"}});
    }
    SUBCASE("words with partners of their own") {
        OwnLevel table(Connect);
        table.set.catagoryObjects = {"cat", "cat", "rose"};
        table.set.catagory2Objects = {"animal", "pet", "plant"};
        openIn(table);
        // Either cat may have either partner. After the first has taken the pet, the second must
        // be right with the animal.
        play(table, {{"left_catA", "right_petB"}, {"left_catB", "right_animalA"}});
    }
    SUBCASE("a word under two headings") {
        OwnLevel table(CatagoryGame);
        table.set.catagoryNames = {"red"}, table.set.catagory2Names = {"fruit"};
        table.set.catagoryObjects = {"apple", "fire", "heart"};
        table.set.catagory2Objects = {"apple", "pear", "plum"};
        openIn(table);
        // Each apple goes under the heading of the other list, which is right because both lists
        // have the word.
        play(table, {{"word_appleA", "heading_bB"}, {"word_appleB", "heading_aA"}});
    }
}

TEST_CASE("a hint to connect draws a pair's line and leaves the pair to be joined") {
    SpellingTable table;
    table.open(Connect);
    table.play.missing("lines/line");
    table.play.tap("hintButton");
    // Asked after the hint, and the pair is still among the moves to be made. The line must belong
    // to it.
    const auto move = table.moves(true).front();
    const Rect line = table.play.placeOf("lines/line");
    for (const std::string& word : {move.from, move.to}) {
        const Vec2 knob = table.play.placeOf(word + "/body/knob").center();
        // clamp gives the point of the line's rectangle that is nearest to the knob, so this is
        // the gap between the two, and 0 if the knob lies inside.
        CHECK(glm::distance(knob, glm::clamp(knob, line.min, line.max())) < 10);
    }
    CHECK(table.game().boxesLeft == 3);
}

// Listening

TEST_CASE("the characters speak in turn after the instruction, until there is an answer") {
    SpellingTable table;
    table.open(WordListen);
    auto listen = [&](int seconds) {
        // Notes four times a second what is heard and skips silence. Repeats in a row then become
        // one entry: cat, cat, pig gives cat, pig.
        std::vector<std::string> heard;
        for (int i = 0; i < seconds * 4; ++i, table.skip(0.25))
            if (!table.heard().empty()) heard.push_back(table.heard());
        heard.erase(std::unique(heard.begin(), heard.end()), heard.end());
        return heard;
    };
    CHECK(table.score().currentTime == 0);
    auto heard = listen(14);
    // Keeps only the first five; if fewer were heard, empty entries are added and the check fails.
    heard.resize(5);
    CHECK(heard == std::vector<std::string>{"listen", "cat", "pig", "cat", "pig"});

    const std::string word = table.item("pictureCard").text();
    table.make(table.moves(false).at(0));
    // After an answer, even a wrong one, the characters stop taking turns and only the round's
    // word is said.
    CHECK(listen(2) == std::vector{word});
    table.play.see("character_0/said");
    table.play.see("character_1/said");
}

TEST_CASE("in the listening game the hand points at who says the word, once both have said theirs twice") {
    SpellingTable table;
    table.open(WordListen);
    std::vector<std::string> heard;
    const auto gesture = [&] { return table.game().mode().nextGesture(); };
    // Waits at most 100 * 0.25 = 25 seconds. Silence is noted too, as an empty entry, so a word
    // that is said again after a pause counts anew.
    for (int i = 0; i < 100 && !gesture().from; ++i, table.skip(0.25))
        if (heard.empty() || heard.back() != table.heard()) heard.push_back(table.heard());
    // The pig speaks second, so its second time is the end of the second turn.
    CHECK(std::ranges::count(heard, "pig") == 2);
    REQUIRE(gesture().from);
    CHECK(gesture().from->name == table.moves(true).at(0).from);
    // A tap on the character is the whole answer, so the hand has nowhere to drag to.
    CHECK_FALSE(gesture().to);
}

TEST_CASE("a wrong answer in the listening game costs its own round, and not the next") {
    SpellingTable table;
    table.open(WordListen);
    table.play.tap("hintButton");
    table.play.see(table.moves(true).at(0).from + "/hintSpotlight");
    table.play.missing(table.moves(false).at(0).from + "/hintSpotlight");

    table.blunder();
    table.play.see("wrong");
    // One wrong answer ends the round: it counts as a challenge, but not as correct.
    CHECK(table.score().totalChallenges == 1);
    CHECK(table.score().correct == 0);
    table.skip(3);
    // The mark of the last round is gone before the next answer is given.
    table.play.missing("wrong");
    table.answer();
    table.play.see("correct");
    CHECK(table.score().correct == 1);
}
