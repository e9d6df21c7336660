#include "engine/input/TextInput.h"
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
    CHECK(table.puzzle().markOf('s') == LetterMark::InPlace);  // at once
    CHECK(table.puzzle().markOf('h') == LetterMark::Elsewhere);
    CHECK(table.puzzle().markOf('a') == LetterMark::Absent);
    CHECK(table.puzzle().markOf('q') == LetterMark::Unknown);

    play.type("e");  // between two rows
    play.press("backspace");
    play.tap("key_e");
    play.tap("guess_0_0");
    table.skip(3);
    CHECK(table.item("guess_0_0").text() == "S");
    CHECK(table.item("guess_1_0").text().empty());
    play.type("shellsh");
    CHECK(table.score().correctPercentage == 100);  // a guess on the way to the word is no fault
    CHECK(table.storedStars() == 3);
}

TEST_CASE("a button that was reached by keyboard isn't pressed by return after a word that was typed") {
    GameTable table;
    table.sitAt(KelvaroReadingLevelType::Wordl);
    table.play.press("tab");
    table.play.press("tab");
    table.play.type("shelf");
    table.play.press("return");
    table.skip(4);
    CHECK(GameTable::find<WordlMode>());
}

TEST_CASE("each tap at the word puzzle writes its letter, however quick and on a slow computer, too") {
    for (const double frame : {0.016, 0.4}) {
        CAPTURE(frame);
        GameTable table;
        table.sitAt(KelvaroReadingLevelType::Wordl);
        for (const char* key : {"key_s", "key_h", "key_e", "key_l", "key_l"}) {
            const Vec2 place = table.play.placeOf(key).center();
            input().feed(PointerPressed{0, place});
            input().feed(PointerReleased{0, place});
            if (frame < 0.1) table.play.wait(0.05);
        }
        for (int frames = 0; frames < 12; ++frames) table.play.engine().update(frame);
        CHECK(table.item("guess_0_4").text() == "L");
        CHECK(table.score().correctPercentage == 100);
    }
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

TEST_CASE("the score board says that the word was found, or leaves it out, whatever the tries") {
    for (const bool isFound : {true, false}) {
        GameTable table;
        table.sitAt(KelvaroReadingLevelType::Wordl);
        table.playLevel([&] { table.playRound(isFound && table.game().roundNumber == 1); });
        table.play.wait(6);
        table.play.see("Done without a hint");
        isFound ? table.play.see("Word found") : table.play.missing("Word found");
        table.play.missing("Right at the first try");
    }
}
