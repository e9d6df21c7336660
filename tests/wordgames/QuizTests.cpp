/*
 * Plays quiz levels at a GameTable and checks which questions are asked, which taps count as
 * answers and what is spoken. Tests that need known questions call openNumberedQuiz, which
 * overwrites the level's data before the level is opened. Input arrives as named taps through
 * table.play, or as raw pointer events fed to input() where a test has to decide how many clicks
 * wait for one frame. Results are read from the status and from the quiz itself.
 */
#include "tests/wordgames/GameTable.h"

using namespace engine;
using namespace Kelvaro;

namespace {

/// Opens a quiz of so many questions, "q0", "q1" …, for a level of that number.
void openNumberedQuiz(GameTable& table, int questions, int levelNr, bool isHard = false) {
    KelvaroReadingLevel& level = table.levelOf(KelvaroReadingLevelType::Quiz);
    level.quizDataSoundsSO = nullptr;
    QuizDataSO& quiz = *level.quizDataSO;
    quiz.pictureMode = false;
    quiz.hardMode = isHard;
    quiz.questions.clear();
    for (int i = 0; i < questions; ++i) quiz.questions.push_back(fmt::format("q{}", i));
    // The answer lists run parallel to the questions, one entry for each index, so they take their
    // size from the list that the loop has filled.
    quiz.correctAnswer.assign(quiz.questions.size(), "right");
    // The wrong answers all read alike, so a test has to tell answers apart by isCorrectAnswer or
    // by their button, not by their text.
    quiz.wrongAnswer = quiz.wrongAnswer2 = quiz.wrongAnswer3 =
        std::vector<std::string>(quiz.questions.size(), "no");
    table.sitAt(KelvaroReadingLevelType::Quiz, levelNr);
}

}  // namespace

TEST_CASE("a quiz asks the questions of its level's number, and never more than there are") {
    struct Case {
        int questions, levelNr;
        const char* first;
        int rounds;
    };
    GameTable table;
    // A level starts at ten times its number, wrapped at the number of questions: 2 gives q20 of
    // 30, and 4 gives 40 - 30, so q10. With two questions number 5 starts at q0 again, and the
    // level has two rounds instead of ten.
    for (const Case& each : {Case{30, 2, "q20", 10}, Case{30, 4, "q10", 10}, Case{2, 5, "q0", 2}}) {
        openNumberedQuiz(table, each.questions, each.levelNr);
        table.play.see(each.first);
        table.playLevel();
        CHECK(table.status().totalChallenges == each.rounds);
    }
}

TEST_CASE("in a hard quiz a hint leaves two answers, and only the first tap counts") {
    GameTable table;
    openNumberedQuiz(table, 3, 0, /*isHard=*/true);
    const auto usable = [&] {
        return std::ranges::count_if(table.quiz().answerButtons,
                                     [](auto& answer) { return answer->button->canBeUsed(); });
    };
    table.play.tap("hintButton");
    CHECK(usable() == 2);
    // The wrong answer closes the round. The right one that follows at once must change nothing,
    // so the counts below show one fault, one challenge and a score of 0.
    table.playRound(false);
    table.playRound(true);
    table.skip(4);
    table.play.see("q1");
    // What the hint took away is back in the next round.
    CHECK(usable() == 4);
    CHECK(table.status().faults == 1);
    CHECK(table.status().totalChallenges == 1);
    CHECK(table.status().score->text == "0");
}

TEST_CASE("after a hint the hand points only at what can still be chosen") {
    GameTable table;
    table.sitAt(KelvaroReadingLevelType::Quiz);
    const GameHost& host = *table.quiz().host;
    while (!host.narrator->isSilent()) table.skip(0.25);
    // Without a hint the gesture has a second end too. After one it has only its start, on the
    // right answer.
    CHECK(host.nextGesture().to);
    table.play.tap("hintButton");
    const Gesture hand = host.nextGesture();
    REQUIRE(hand.from);
    // The gesture may start at a part of the button, so the answer is looked for upwards from
    // there.
    CHECK(hand.from->getAbove<QuizAnswerButton>()->isCorrectAnswer);
    CHECK_FALSE(hand.to);
}

TEST_CASE("clicks that were made before the quiz could be seen answer nothing") {
    GameTable table;
    openNumberedQuiz(table, 3, 0);
    // Taken while the quiz is open, because the clicks below go in as bare positions while the
    // scene is being loaded again.
    const Vec2 answer = table.play.placeOf(table.quiz().answerButtons[0]->object().name).center();
    const auto click = [&](int times) {
        for (int i = 0; i < times; ++i) {
            input().feed(PointerPressed{0, answer});
            input().feed(PointerReleased{0, answer});
        }
    };
    // While it is on its way, and while its first picture is drawn.
    const auto load = scenes().load(scenes().activeName());
    click(12);
    table.play.wait(0);
    REQUIRE(load->isDone);
    // By now the scene is loaded, so these two test another moment than the twelve that came
    // during loading.
    click(2);
    table.skip(4);
    CHECK_FALSE(table.quiz().questionAnswered);
    CHECK(table.quiz().currentRoundNr == 0);
    // One click at the same place does answer now, which shows that the earlier ones were aimed
    // well and were dropped for their time alone.
    click(1);
    table.skip(0.5);
    CHECK(table.quiz().questionAnswered);
}

TEST_CASE("a finger that rests on an answer doesn't answer the next question") {
    GameTable table;
    // Finger 2 stays down while playRound gives the answer, through the pause and half a second
    // into the next round. Only then is it lifted, and the total of 1 shows that lifting it
    // answered nothing.
    const auto restOn = [&](const std::string& answer) {
        table.play.hold(2, answer);
        table.playRound();
        while (table.isOpen()) table.skip(0.25);
        while (!table.isOpen()) table.skip(0.25);
        table.skip(0.5);
        table.play.release(2);
        table.skip(0.25);
        CHECK(table.isOpen());
        CHECK(table.status().totalChallenges == 1);
    };
    openNumberedQuiz(table, 3, 0);
    // The finger has to rest on a wrong answer, so that the right one stays free for playRound.
    restOn(table.quiz().answerButtons[0]->isCorrectAnswer ? "answer_1" : "answer_0");
    table.sitAt(KelvaroReadingLevelType::WordListen);
    restOn(table.moves(/*areRight=*/false).at(0).from);
}

TEST_CASE("who taps on until the next question comes doesn't answer it unseen") {
    GameTable table;
    const auto tapOnAt = [&](const std::string& answer, double pause) {
        CAPTURE(answer);
        CAPTURE(pause);
        // Names the point on the screen instead of the answer, so the taps keep hitting the same
        // spot whatever lies there in the next round.
        const std::string place = table.play.placeName(table.play.placeOf(answer).center());
        const auto tap = [&] {
            table.play.tap(place);
            table.play.wait(pause);
        };
        table.playRound();
        while (!table.isOpen()) tap();
        // One more tap after the next question has opened. It must not count either.
        tap();
        CHECK(table.isOpen());
        CHECK(table.status().totalChallenges == 1);
        // An answer that is meant does count afterwards, so the game hasn't simply stopped
        // listening.
        table.playRound();
        table.skip(4);
        CHECK(table.status().totalChallenges == 2);
    };
    for (const double pause : {0.2, 0.5, 0.8}) {
        openNumberedQuiz(table, 3, 0);
        tapOnAt("answer_0", pause);
        table.sitAt(KelvaroReadingLevelType::WordListen);
        tapOnAt(table.moves(/*areRight=*/false).at(0).from, pause);
    }
}

TEST_CASE("on a slow computer clicks that have waited don't answer the next question") {
    GameTable table;
    const auto thumpOn = [&](const std::string& answer) {
        CAPTURE(answer);
        const Vec2 place = table.play.placeOf(answer).center();
        table.playRound();
        while (!table.isOpen()) table.play.engine().update(0.2);
        // Three clicks wait for each frame: twelve clicks make four frames of 0.2, which is 0.8
        // seconds.
        for (int taps = 0; taps < 12; ++taps) {  // within a second
            input().feed(PointerPressed{0, place});
            input().feed(PointerReleased{0, place});
            if (taps % 3 == 2) table.play.engine().update(0.2);
        }
        // Another 40 * 0.2 = 8 seconds, in which a click that was kept back would show its effect.
        for (int frames = 0; frames < 40; ++frames) table.play.engine().update(0.2);
        CHECK(table.isOpen());
        CHECK(table.status().totalChallenges == 1);
    };
    openNumberedQuiz(table, 3, 0);
    thumpOn("answer_0");
    table.sitAt(KelvaroReadingLevelType::WordListen);
    thumpOn(table.moves(/*areRight=*/false).at(0).from);
}

TEST_CASE("a story is read before its question, and listening to an answer doesn't choose it") {
    GameTable table;
    table.sitAt(KelvaroReadingLevelType::QuizStory);
    QuizManager& quiz = table.quiz();
    std::vector<std::string> heard;
    for (const auto& voice = *quiz.host->narrator->get<AudioSource>(); !quiz.host->narrator->isSilent();
         table.skip(0.25))
        if (heard.empty() || heard.back() != voice.clip->name()) heard.push_back(voice.clip->name());
    // The instruction comes first, then the story, then the question. The loop samples four times
    // a second and notes a clip only when it differs from the last one.
    CHECK(heard == std::vector<std::string>{"quiz", "seaside-quiz-story_1", "seaside-quiz-story_1q"});

    const QuizAnswerButton& answer = *quiz.answerButtons[0];
    table.play.tap("answer_0/listen");
    table.play.wait(0.2);
    CHECK(quiz.host->narrator->isSaying(answer.listenButton->clip()));
    // The right answer's recording ends in "_1a". The test doesn't rely on which answer the first
    // button got, so it accepts either ending, according to isCorrectAnswer.
    CHECK(answer.listenButton->clip()->name().ends_with(answer.isCorrectAnswer ? "_1a" : "_1b"));
    CHECK(answer.listenButton->fillBackground->fillAmount > 0);
    CHECK_FALSE(quiz.questionAnswered);

    table.play.tap("mascot");
    while (!quiz.host->narrator->isSaying(quiz.listenToQuestion->clip())) {
        // Ends the test if the narrator falls silent before the question comes, where the loop
        // would otherwise go on for ever.
        REQUIRE_FALSE(quiz.host->narrator->isSilent());
        table.skip(0.25);
    }
}
