/*
 * Plays the card games through a CardChild and reads the score, the stars, the opened levels, the
 * sound and the reports from the running game. Where one child visits several levels, its player's
 * state carries over from visit to visit, so a test sets back what it is about to check. Taps that
 * come too early, too often or after the answer are made on purpose, since the games have to
 * ignore them. Waits matter as much as taps, because the music is the clock of a game.
 */
#include <random>

#include "app/localization/LocalizationManager.h"
#include "engine/analytics/Analytics.h"
#include "engine/ui/forms/ScrollView.h"
#include "instruments/keyboard/PianoKeyScript.h"
#include "tests/cards/CardChild.h"

using namespace engine;
using namespace Kelvaro;

TEST_CASE("a board grows with level and player, but the fast game with its level alone") {
    struct Case {
        const char* level;
        int playersDifficulty, cards;
    };
    CardChild child;
    // FastFind lays 6 cards even for a player at difficulty 2, where the pairs games listed at 2
    // lay 10 and 12.
    for (const auto [level, difficulty, count] :
         {Case{"Listening/InstrumentPairs", 0, 6}, Case{"Listening/MelodyPairs", 1, 8},
          Case{"Listening/SoundPairs", 2, 10}, Case{"Notes/RhythmPairs", 2, 12},
          Case{"Listening/FastFind", 2, 6}, Case{"Listening/Keys1", 1, 3}, Case{"Listening/Keys3", 2, 5}}) {
        CAPTURE(level);
        child.sitDown(level, difficulty);
        // The guessing game keeps its cards in learningCards, the others have them as Card
        // components. Counted before the first turn, so it is the first board that is measured.
        CHECK(int(child.guessing() ? child.guessing()->learningCards.size() : child.cards().size()) == count);
        child.playCards(/*isRight=*/true);
        CHECK(child.table().scoreScript->starCount == 3);
    }
}

TEST_CASE("beside a key that is asked for lies no chord that holds it") {
    CardChild child;
    // Four whole games, so that the rule is tried on many deals.
    for (int visit = 0; visit < 4; ++visit)
        for (child.sitDown("Listening/Keys3", 2); child.awaitTurn(); child.playTurn(/*isRight=*/true)) {
            const std::string asked = child.guessing()->questionText->text;
            // The Chord card is made of C, E and G, so beside one of these three questions it
            // would be a second right answer. Beside "Find D!" it may lie.
            const bool isInChord = std::ranges::count(std::array{"Find C!", "Find E!", "Find G!"}, asked) > 0;
            for (const auto& card : child.guessing()->learningCards)
                CHECK_FALSE((isInChord && card->learningCard->name() == "Chord"));
        }
}

TEST_CASE("who taps on until the next cards are dealt doesn't choose one unseen") {
    CardChild child;
    child.sitDown("Notes/Names1");
    // A place and not a card is tapped from here on, so that the finger stays where it is while
    // the cards below it are exchanged.
    const std::string place = child.placeName(child.placeOf("card1").center());
    const auto tap = [&] {
        child.tap(place);
        child.wait(0.4);
    };
    // The reference turns null when its card is destroyed, which ends the loop of taps below.
    const Ref dealt = child.guessing()->learningCards[0];
    child.playTurn(/*isRight=*/true);
    while (dealt) tap();
    // One tap more, which falls on the new card in the same place while it can't be chosen yet.
    tap();
    CHECK(child.guessing()->learningCards[0]->hideCardTitle);  // they are named with the answer
    child.playCards(/*isRight=*/true);
    CHECK(child.savedStars() == 3);
}

TEST_CASE("the cards stay below their question when the window gets another shape") {
    CardChild child;
    // From 4:3 to 16:9 while the cards lie on the table, so they must be laid out again and not
    // only when they are dealt.
    child.resize(240, 180);
    child.sitDown("Notes/Names1");
    child.resize(320, 180);
    child.wait(0.5);
    // The y axis points up, so the upper edge of the card has to be less than the lower edge of
    // the question.
    CHECK(child.placeOf("card1").max().y < child.placeOf("asking").min.y);
}

TEST_CASE("wrong cards win no star and end with the music, and still the next level opens") {
    CardChild child;
    for (const char* level : {"Listening/InstrumentPairs", "Listening/SoundPairs", "Listening/FastFind",
                              "Listening/Keys1", "Listening/RhythmPairs", "Listening/MelodyPairs"}) {
        CAPTURE(level);
        // Each round of the loop opens level 1, so it is closed again here; otherwise the last
        // check would hold from the second round on without any doing of the game.
        child.player().SetTopLevelNr(child.map, 0);
        child.sitDown(level);
        child.playCards(/*isRight=*/false);
        CHECK(child.table().scoreScript->score == 0);
        CHECK(child.savedStars() == 0);
        CHECK(child.player().GetTopLevelNr(child.map) == 1);
    }
}

TEST_CASE("the last wrong guess opens the next level, however the game is left then") {
    CardChild child;
    child.player().SetTopLevelNr(child.map, 0);
    child.sitDown("Listening/Keys1");
    // Asks the score and not skillGameEnded, as the level has to be open from the last guess on
    // and not first when the game has closed. Before each guess it must still be shut.
    while (!child.table().scoreScript->isGameOver()) {
        CHECK(child.player().GetTopLevelNr(child.map) == 0);
        child.awaitTurn();
        child.playTurn(/*isRight=*/false);
    }
    CHECK(child.player().GetTopLevelNr(child.map) == 1);
}

TEST_CASE("whoever remembers with care has the time for three stars") {
    // A turn takes two thoughts and the pause after it, 2 * 4.5 + 1.4 = 10.4 seconds at the least.
    constexpr double thought = 4.5;  // seconds before each card
    constexpr std::size_t memory = 4;
    // A fixed seed, so that the child's own choices are the same in each run.
    std::minstd_rand chance(1);
    CardChild child;
    for (const char* level : {"Notes/RhythmPairs", "Listening/SoundPairs"}) {
        CAPTURE(level);
        child.sitDown(level, 2);
        std::vector<Ref<Card>> seen;
        // Takes a card seen before out of its old place and puts it last, so the front is what was
        // seen longest ago and is forgotten first. From A B C D, turning A gives B C D A, and
        // turning E then gives C D A E.
        const auto turn = [&](Card& card) {
            child.wait(thought);
            child.tapCard(card);
            std::erase(seen, &card);
            seen.emplace_back(&card);
            if (seen.size() > memory) seen.erase(seen.begin());
        };
        while (child.awaitTurn()) {
            // Cards of an earlier board have become null and found pairs are used; neither can be
            // turned again, and twinOf reads through the references.
            std::erase_if(seen, [](auto& card) { return !card || card->cardUsed; });
            // Leaves out the card itself, which would otherwise be its own twin.
            const auto twinOf = [&](const Card& card) {
                const auto found = std::ranges::find_if(seen, [&](auto& other) {
                    return other.get() != &card && other->sVGAsset == card.sVGAsset &&
                           other->soundAudioClip == card.soundAudioClip;
                });
                return found == seen.end() ? nullptr : found->get();
            };
            // The remainder needs a list that isn't empty. It is asked for only when no twin is
            // remembered, so the twin of a remembered card is still among the others.
            const auto unseen = [&] {
                auto others = child.cards();
                std::erase_if(
                    others, [&](Card* card) { return card->cardUsed || std::ranges::count(seen, card) > 0; });
                return others.at(chance() % others.size());
            };
            const auto known =
                std::ranges::find_if(seen, [&](auto& card) { return twinOf(*card) != nullptr; });
            // Refers to the card and not to its element in seen, which turn moves about.
            Card& first = known == seen.end() ? *unseen() : **known;
            turn(first);
            // Looked up after the first card is turned, since that one may show the twin of a
            // remembered card. If the memory was full and the twin was its oldest card, it has
            // just been forgotten, and the second card is a guess.
            Card* twin = twinOf(first);
            turn(twin ? *twin : *unseen());
            child.wait(1.4);
        }
        CHECK(child.savedStars() == 3);
    }
}

TEST_CASE("a short tune is the clock twice over, and the stars won by then are kept") {
    CardChild child;
    child.level("Listening/InstrumentPairs").fileAsset.reset();  // so that the course's is played
    child.sitDown("Listening/InstrumentPairs");
    // Three pairs lie on this level's first board at difficulty 0, so the fourth is found on the
    // next one.
    for (int pair = 0; pair < 4; ++pair) {
        child.awaitTurn();
        child.playTurn(/*isRight=*/true);
    }
    const CardGameMusic& music = *child.table().music;
    REQUIRE(music.musicAudioSource->length() < 60);
    // Waits for the rest of the first playing only, after which the timer stands at half, as the
    // tune is played twice.
    child.wait(music.musicAudioSource->length() - music.musicAudioSource->time());
    CHECK(music.musicImageTimer->value == doctest::Approx(0.5).epsilon(0.02));
    CHECK_FALSE(child.table().skillGameEnded);
    child.wait(music.musicAudioSource->length());
    CHECK(child.table().skillGameEnded);
    CHECK(child.savedStars() == 2);
    // The end that the music brings is reported once.
    CHECK(std::ranges::count(analytics().entries(), "Finished Skill Level", &Reports::Entry::name) == 1);
}

TEST_CASE("a card that is tapped again and again counts once") {
    CardChild child;
    child.sitDown("Listening/InstrumentPairs");
    // A second tap on a card must not make a pair of it with itself.
    for (int i = 0; i < 5; ++i) child.tap("card1");
    CHECK(child.table().scoreScript->score == 0);

    child.sitDown("Listening/FastFind");
    child.playTurn(/*isRight=*/true);
    // Held in a variable, as an iterator into the temporary that cards() returns would dangle.
    const auto board = child.cards();
    const Ref<Card> right =
        *std::ranges::find_if(board, [](Card* card) { return card->correctFrame->isActive(); });
    while (right) child.tapCard(*right);
    CHECK(child.table().scoreScript->score == 1);

    child.sitDown("Listening/Keys1");
    // Both answers go to the same question, without awaitTurn between them: the wrong one counts
    // as a try, the right one after it no longer as a point.
    child.playTurn(/*isRight=*/false);
    child.playTurn(/*isRight=*/true);
    CHECK(child.table().scoreScript->score == 0);
    CHECK(child.table().scoreScript->tries == 1);
}

TEST_CASE("after taps on everything a card game can be left, and nothing sounds on") {
    CardChild child;
    for (const char* level :
         {"Listening/FastFind", "Listening/SoundPairs", "Listening/RhythmPairs", "Listening/InstrumentGuess",
          "Listening/InstrumentPairs", "Listening/MelodyPairs"}) {
        CAPTURE(level);
        child.sitDown(level);
        child.tapEverything({"home"});
        child.wait(1.5);
        child.press("escape");
        child.waitForScene("MusicMap_Listening");
        child.wait(0.5);
        // First that no note is still held, then that no new one is struck within a second.
        CHECK(child.heard->held.empty());
        CHECK(child.soundingPrograms().empty());
        CHECK(child.savedStars() == 0);
    }
}

TEST_CASE("the theory games offer what is shown once, and ask anew after one answer to what was seen") {
    CardChild child;
    const auto isShown = [](const std::string& path) {
        return world().findByName("board")->child(path)->isActive();
    };
    // C is what remains when none of the other six notes is shown; its own picture isn't looked
    // at.
    const auto noteShown = [&] {
        for (const char letter : std::string("DEFGAB"))
            if (isShown(std::string("staff/note") + letter)) return std::string(1, letter);
        return std::string("C");
    };
    // Counts in quarters: a half on the left and a whole on the right make 2 + 4 = 6.
    const auto sumShown = [&] {
        int sum = 0;
        for (const std::string place : {"sum/leftMost", "sum/left", "sum/right", "sum/rightMost"})
            sum += isShown(place + "/quarter") + 2 * isShown(place + "/half") + 4 * isShown(place + "/whole");
        return std::to_string(sum);
    };
    for (const std::string game : {"noteNames", "noteSums"}) {
        child.open("StartSelectionScreen_Current");
        child.wait(0.5);
        child.tap("theoryButton");
        child.wait(1);
        world().findByName("theory")->get<ScrollView>()->setHorizontalPosition(1);
        child.wait(0.2);
        child.tap(game);
        child.waitForScene(game == "noteNames" ? "NoteNames" : "NoteSums");
        std::string before;
        std::set<std::string> wrongOnes;
        for (int round = 0; round < 20; ++round) {
            child.wait(round == 0 ? 0.2 : 2.2);
            const std::string right = game == "noteNames" ? noteShown() : sumShown();
            // Compares with the round before and stores the new answer in one step. In the first
            // round before is empty, so the check holds.
            CHECK(right != std::exchange(before, right));
            std::set<std::string> offered;
            for (auto* button : world().findAllByTag("PlayerOptionButton"))
                offered.insert(button->getBelow<Label>()->text);
            // A set keeps equal labels once, so two buttons alike would leave fewer than four.
            CHECK(offered.size() == 4);
            for (const std::string& name : offered)
                if (name != right) wrongOnes.insert(name);
            // The first name in order, or the last where the first is the right one; with two
            // names or more it is wrong.
            const std::string wrong = *offered.begin() == right ? *offered.rbegin() : *offered.begin();
            child.tap(wrong);  // by who taps on before the question is seen
            child.wait(1.2);
            child.tap(right);
            // The early wrong tap hasn't used up the round, so the right one still counts, and the
            // wrong tap after it has no effect.
            CHECK(world().findByName("rightSound")->get<AudioSource>()->isPlaying());
            child.tap(wrong);
            CHECK_FALSE(world().findByName("wrongSound")->get<AudioSource>()->isPlaying());
        }
        // In 20 rounds each of the seven notes has been offered as a wrong answer too.
        if (game == "noteNames") CHECK(wrongOnes.size() == 7);
    }
}

TEST_CASE("keys, cards and tasks call the notes alike, whatever language the device speaks") {
    CardChild child;
    LocalizationManager::instance->LoadLocalizedText("French", ".json", false);
    for (const bool areSung : {false, true}) {
        userManager().udata().SetUseDoReMi(areSung);
        const std::set<std::string> names =
            areSung ? std::set<std::string>{"Do", "Re", "Mi", "Fa", "So", "La", "Ti"}
                    : std::set<std::string>{"C", "D", "E", "F", "G", "A", "B"};
        child.sitDown("Notes/Names1");
        const std::string asked = child.guessing()->questionText->text;  // "Find C!"
        // Cuts off "Find " and the exclamation mark: of the 7 characters in "Find C!" 1 is left,
        // of the 8 in "Find Do!" 2 are.
        CHECK(names.contains(asked.substr(5, asked.size() - 6)));
        child.wait(1);
        for (const auto& card : child.guessing()->learningCards)
            CHECK(names.contains(card->noteNameText->text));

        child.open("KelvaroPerform");
        child.wait(1);
        child.tap("pianoButton");
        std::set<std::string> onKeys;
        // Only the white keys bear the plain names; the set folds the octaves into seven.
        for (const PianoKeyScript* key : world().findAll<PianoKeyScript>())
            if (key->noteColor == PianoKeyScript::NoteColor::white) onKeys.insert(key->m_text->text);
        CHECK(onKeys == names);
    }
}

TEST_CASE("a game can deal more cards from board to board, up to what fits") {
    CardChild child;
    child.sitDown("Listening/InstrumentPairs", 0);
    // The first board has 6 cards, then 10 and 14, where it stays.
    for (const int count : {10, 14, 14}) {
        child.table().increaseDifficulty();
        CHECK(child.table().cardsCount == count);
    }
}
