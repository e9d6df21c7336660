#include "engine/input/TextInput.h"
#include "engine/ui/Button.h"
#include "engine/ui/Focus.h"
#include "tests/wordgames/GameTable.h"

using namespace engine;
using namespace Kelvaro;

TEST_CASE("a guess at the word puzzle is marked letter by letter") {
    struct Case {
        const char32_t *answer, *guess;
        const char* marks;  // -: absent, ?: elsewhere, !: in place
    };
    for (const Case& each : {Case{U"hello", U"lolly", "-?!!-"}, Case{U"apple", U"papal", R"(??!??)"},
                             Case{U"shell", U"sssss", "!----"}, Case{U"robot", U"robot", "!!!!!"}}) {
        std::string marks;
        for (const LetterMark mark : judgeGuess(each.guess, each.answer)) marks += " -?!"[int(mark)];
        CHECK(marks == each.marks);
    }
}

TEST_CASE("the word puzzle takes letters that are typed, tapped and dragged, and gives them back") {
    GameTable table;
    Play& play = table.play;
    table.sitAt(KelvaroReadingLevelType::Wordl);
    TextWish().set(true);  // as a field does that is left again
    play.press("s");
    play.type("x");
    play.press("backspace");
    play.press("left");
    play.type("1Lq");
    play.tap("guess_0_2");
    table.make({"key_h", "guess_0_4"});
    table.guess(U"as");
    table.skip(1);
    play.type("e");  // between two rows
    CHECK(table.puzzle().markOf('s') == LetterMark::InPlace);
    CHECK(table.puzzle().markOf('h') == LetterMark::Elsewhere);
    CHECK(table.puzzle().markOf('a') == LetterMark::Absent);
    CHECK(table.puzzle().markOf('q') == LetterMark::Unknown);

    table.skip(3);
    play.tap("guess_0_0");
    CHECK(table.item("guess_0_0").text() == "S");
    CHECK(table.item("guess_1_0").text() == "E");
    play.press("backspace");
    play.type("sheep");  // a slip, which is seen
    play.press("backspace");
    play.type("l");
    play.press("backspace");
    play.press("backspace");
    play.type("llll");  // a hand fell on it
    CHECK(table.isOpen());
    SUBCASE("return ends the row") { play.press("return"); }
    SUBCASE("it is judged by itself for who doesn't know that key") { table.skip(2.2); }
    CHECK(table.score().correctPercentage == 100);  // a guess on the way to the word is no fault
    CHECK(table.storedStars() == 3);
}

TEST_CASE(
    "who begins the next guess at once finds all of it in its row, however quick, and nothing of it further "
    "on") {
    for (const bool isTyped : {false, true})
        for (const double pace : {0.55, 0.42, 0.2}) {
            CAPTURE(isTyped);
            CAPTURE(pace);
            GameTable table;
            table.sitAt(KelvaroReadingLevelType::Wordl);
            const auto row = [&](int nr) {
                std::string word;
                for (int i = 0; i < 5; ++i) word += table.item(fmt::format("guess_{}_{}", nr, i)).text();
                return word;
            };
            const auto enter = [&](const std::string& letters) {
                for (const char letter : letters) {
                    const double next = Time::now + pace;
                    isTyped ? table.play.type({letter}) : table.play.tap(std::string("key_") + letter);
                    while (Time::now < next) table.play.engine().update(1 / 60.);
                }
            };
            enter("beach");
            if (isTyped) table.play.press("return");
            enter("sharkshark");  // and again, as if nobody had heard it
            table.skip(6);
            CHECK(row(0) == "BEACH");
            CHECK(row(1) == "SHARK");
            CHECK((row(2) == "" || row(2) == "SHARK"));
            CHECK(row(3) == "");
        }
}

TEST_CASE("a letter too many for a guess isn't the first one of the next") {
    GameTable table;
    table.sitAt(KelvaroReadingLevelType::Wordl);
    for (const char letter : std::string("shrell")) {
        table.play.tap(std::string("key_") + letter);
        table.skip(0.5);
    }
    CHECK(table.item("guess_1_0").text() == "L");
    table.skip(3);
    CHECK(table.item("guess_1_0").text().empty());
}

TEST_CASE("return ends a row at the word puzzle, or presses the button that the tab key has come to") {
    GameTable table;
    Play& play = table.play;
    table.sitAt(KelvaroReadingLevelType::Wordl);
    const Control* hint = world().findByName("hintButton")->get<Button>();
    const auto goToHint = [&] {
        for (int tabs = 0; focus().holder() != hint; ++tabs) {
            REQUIRE(tabs < 50);
            play.press("tab");
        }
    };
    play.type("shel");
    goToHint();
    play.type("f");
    play.press("return");
    CHECK_FALSE(table.isOpen());
    CHECK(table.status().hintsGiven == 0);
    table.skip(3);
    play.type("shell");
    goToHint();
    play.press("return");
    CHECK(table.isOpen());
    CHECK(table.status().hintsGiven == 1);
}

TEST_CASE("who double-clicks types one letter, and two that are alike come more slowly") {
    GameTable table;
    table.sitAt(KelvaroReadingLevelType::Wordl);
    for (const char* key : {"key_s", "key_h", "key_e", "key_l"}) {
        table.play.tap(key);
        table.play.wait(0.1);  // as slow hands do
        table.play.tap(key);
    }
    table.play.wait(0.3);
    CHECK(table.item("guess_0_4").letter == 0);
    table.play.tap("key_l");
    CHECK(table.score().correctPercentage == 100);
}

TEST_CASE("a double click types one letter on a slow computer, too") {
    GameTable table;
    table.sitAt(KelvaroReadingLevelType::Wordl);
    const Vec2 key = table.play.placeOf("key_l").center();
    // The second click comes before the first has its frame, or just after the one in which it has.
    for (const int framesBetween : {0, 2}) {
        for (int clicks = 0; clicks < 2; ++clicks) {
            input().feed(PointerPressed{0, key});
            input().feed(PointerReleased{0, key});
            for (int frames = 0; frames < framesBetween; ++frames) table.play.engine().update(0.2);
        }
        table.skip(2);
    }
    CHECK(table.item("guess_0_1").letter == 'l');
    CHECK(table.item("guess_0_2").letter == 0);
}

TEST_CASE("hints at the word puzzle grey four keys each, and none of the answer") {
    GameTable table;
    table.levelOf(KelvaroReadingLevelType::Wordl).icelandic = true;
    table.sitAt(KelvaroReadingLevelType::Wordl);
    table.play.see("key_þ");
    table.play.type("é");  // as dead keys give it
    CHECK(table.item("guess_0_0").letter == U'é');
    const auto greyed = [&] {
        return std::ranges::count_if(charactersOf(table.puzzle().keyLettersIsl), [&](char32_t letter) {
            return table.puzzle().markOf(letter) == LetterMark::Absent;
        });
    };
    table.play.tap("hintButton");
    CHECK(greyed() == 4);
    for (int i = 0; i < 8; ++i) table.play.tap("hintButton");
    CHECK(greyed() == 32 - 4);
}

TEST_CASE("an unsolved word puzzle counts the letters in place, earns no star for them, and tells its word") {
    GameTable table;
    table.sitAt(KelvaroReadingLevelType::Wordl);
    table.playLevel([&] { table.guess(U"shelf"); });
    CHECK(table.status().correct == 4);
    CHECK(table.status().faults == 6 + 1);
    CHECK(table.storedStars() == 2);
    CHECK(table.puzzle().displayImage->textChar->object().isActive());
}
