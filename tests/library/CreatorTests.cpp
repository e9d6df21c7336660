/*
 * Tries out games that are made from typed text. The rules that tidy lines and turn them down are
 * checked on plain data, and the rest goes the whole way from the fields of a page to the running
 * game. For that the fixture opens the Creator scene, and a test fills a page, starts its game,
 * lets time pass and looks at what is shown, spoken or laid out. A game is loaded on top of the
 * creator and is closed before another page is filled.
 */
#include "shared/Speech.h"
#include "tests/app/Shell.h"
#include "wordgames/creator/CreatorManager.h"
#include "wordgames/quiz/QuizManager.h"
#include "wordgames/sentences/SentenceGameManager.h"
#include "wordgames/spelling/SpellingGameManager.h"

using namespace engine;
using namespace Kelvaro;

namespace {

class Creator : public Shell {
public:
    Creator() { play.open("Creator"); }

    // Looked up at each call, and only to be used while the scene is open; after leaving there is
    // nothing to refer to.
    CreatorManager& creator() { return *world().find<CreatorManager>(); }
    /// Field after field, on that page.
    void fill(const std::string& page, const std::vector<std::string>& texts) {
        object(page + "Tab").send("choose");
        seconds(0.05);
        // The texts run on from line to line: with three fields to a line, the fourth text begins
        // line two. If there are more texts than fields, at throws.
        const auto fields = object(page).getAll<InputField>();
        for (std::size_t i = 0; i < texts.size(); ++i) fields.at(i)->text = texts[i];
    }
};

}  // namespace

TEST_CASE("typed lines are tidied, and each that can't be used has its reason") {
    const LineRules words{.mostLines = 3, .mostLetters = 6, .mostWords = 1, .isSpelled = true};
    std::vector<TypedLine> forty;
    // These are aa to at and then ba to bt, forty different words, so that nothing but their
    // number is wrong.
    for (int i = 0; i < 40; ++i) forty.push_back({{char('a' + i / 20), char('a' + i % 20)}});
    // The accent of the first case has to be joined to its E before letters are counted, or ÉCLAIR
    // would have 7 and not fit into 6. The last case compares field 1 with 2 and 0 with 3,
    // whatever their capitals. So "cow" may stand in both 0 and 1 of its second line, which is the
    // one that is played.
    const struct {
        std::vector<TypedLine> typed;
        LineRules rules;
        std::vector<std::string> played;
        std::string told;
    } cases[]{
        {{{"  Cat "}, {""}, {" "}, {"E\u0301CLAIR"}}, words, {"Cat", "ÉCLAIR"}, ""},
        {{{"giraffes"}, {"r2d2"}, {"ox"}, {"OX"}, {"a b"}},
         words,
         {"ox"},
         "Line 1: Too long: at most 6 letters. Line 2: Use letters only. Line 4: It is there twice. Line 5: "
         "Use one word only."},
        {forty, words, {"aa", "ab", "ac"}, "Lines 4 to 40: The game takes 3 lines."},
        {{{"a", "b"}, {"c", "d"}},
         {.mostLines = 9, .mostLetters = 9, .linesPerRound = 3},
         {},
         "Lines 1 to 2: A round needs 3 lines."},
        {{{"a", "b"}, {"c", ""}, {"e", "f"}},
         {.mostLines = 9, .mostLetters = 9, .endsAtGap = true},
         {"a"},
         "Line 2: Fill in every box. Line 3: Finish line 2 first."},
        {{{"Who moos?", "cow", "Cow", "hen"}, {"cow", "cow", "cat", "hen"}, {"pig", "ox", "cat", "Pig"}},
         {.mostLines = 9, .mostLetters = 9, .distinctFields = {{1, 2}, {0, 3}}},
         {"cow"},
         "Line 1: Two boxes say the same. Line 3: Two boxes say the same."},
    };
    for (const auto& [typed, rules, played, told] : cases) {
        const UsableLines usable = usableLines(typed, rules);
        CHECK(usable.column(0) == played);
        // Lines are numbered from 1 as they were typed, and neighbours with the same reason are
        // told as one range.
        CHECK(describe(usable.leftOut) == told);
    }
}

TEST_CASE_FIXTURE(Creator, "what was typed stays until it is left on purpose") {
    fill("quiz", {"Who moos?", "cow", "cat", "Who barks?", "dog", "hen"});
    creator().createHardQuizSelected();
    creator().createEasyQuizSelected();
    CHECK(creator().quizPage->typed()[1] == TypedLine{"Who barks?", "dog", "hen"});
    while (creator().quizPage->addMoreLines()) continue;
    CHECK(creator().quizPage->typed().size() == CreatorPage::mostLines);

    creator().PlayQuiz();
    seconds(3);
    // The second tap may come when the game is closed already, and must not raise the question
    // about leaving.
    play.doubleTap("closeGame");
    seconds(1);
    CHECK_FALSE(shows("askLeave"));
    play.tap("home");
    // Escape takes the question back and stays, while the tap on Leave further down really leaves.
    play.press("escape");
    CHECK_FALSE(shows("askLeave"));
    play.tap("home");
    play.tap("Leave");
    seconds(2);
    CHECK_FALSE(world().find<CreatorManager>());
}

TEST_CASE_FIXTURE(Creator, "a typed quiz is played to its end and again, and no child gets its stars") {
    // A real level is chosen beforehand, so that there is a place where the stars could go by
    // mistake.
    game().visit(LevelVisit::onMapOf(course("Animals")).to(*course("Animals").levels.at(3), 3));
    fill("quiz", {"Who moos?", "cow", "cat"});
    creator().PlayQuiz();
    const auto win = [&] {
        seconds(2);
        play.see("Who moos?");
        CHECK(world().find<QuizManager>()->listenToQuestion->clip()->length() > 0.5);  // spoken
        play.tap("cow");
        seconds(12);
    };
    win();
    play.tap("card/again");
    win();
    play.tap("card/continue");
    seconds(0.1);
    play.see("quizTab");
    CHECK_FALSE(world().find<QuizManager>());
    CHECK_FALSE(player().TryGetJLevelProgress("Animals", 3));
    CHECK_FALSE(player().justFinishedASkillGame);
}

TEST_CASE_FIXTURE(Creator, "typed sentences are read, and so is each word of theirs") {
    game().selectLevel(4);  // was played before
    fill("sentences", {"Zeno naps", "Zeno wakes"});
    creator().PlayFablink();
    seconds(2);
    for (const char* word : {"Zeno", "naps", "wakes"}) CHECK(spokenWord(word)->length() > 0.2);
    CHECK(spokenWord("Purple") == recordingOf("words", "purple"));  // the pictures say it too
    const auto& bank = *world().find<SentenceGameManager>()->quizDataSoundsSO;
    CHECK(bank.findAudioClip("typed1")->length() > spokenWord("Zeno")->length());
    CHECK(bank.findAudioClip("typed2"));
    CHECK(world().find<GameHost>()->task.at(0) == bank.findAudioClip("typed1"));  // there is no picture of it
}

TEST_CASE_FIXTURE(Creator, "a Hebrew sentence and word are laid from right to left") {
    fill("sentences", {"הכלב ישן כאן"});
    creator().PlayFablink();
    seconds(3);
    const auto& slots = world().find<SentenceGameManager>()->slots;
    // Slot 0 holds the first word of the sentence, so it has to lie to the right of the third.
    CHECK(slots[0]->transform().position().x > slots[2]->transform().position().x);
    play.tap("closeGame");
    seconds(1);
    fill("spelling", {"שלום"});
    creator().PlayWordSpell();
    seconds(2);
    CHECK(play.placeOf("box_0").min.x > play.placeOf("box_3").min.x);
}

TEST_CASE_FIXTURE(Creator, "typed pairs and words to sort reach their games") {
    fill("pairs", {"cow", "moo", "Ida", "Bo", "up", "down"});
    creator().PlayConnect();
    seconds(1);
    play.see("left_Ida");
    play.see("right_down");
    creator().unloadAdditiveScene();
    seconds(0.1);

    fill("sort", {"hot", "sun", "tea", "fire", "cold", "ice", "snow", "hail"});
    creator().PlaySort();
    seconds(1);
    play.see("word_hail");
    // Four fields make a line, the category and then its words, and the category itself is not
    // among the objects to sort.
    CHECK(world().find<SpellingGameManager>()->wordItemsCatagory->catagoryObjects ==
          TypedLine{"sun", "tea", "fire"});
}
