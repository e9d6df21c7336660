/*
 * Plays whole listening games the way a child would, and checks rounds, scores, stars and sound.
 * Listener starts a level, waits for rounds, taps answers and keeps a record of the notes heard,
 * while the tests read the running game, its board and the player's saved progress. A round has to
 * be awaited before it is answered. Taking the record empties it, so a test does that just before
 * the stretch of time it wants to judge. Many tests start several levels with the same Listener,
 * one after the other.
 */
#include <doctest/doctest.h>

#include "courses/musicians/SkillGameHelper.h"
#include "skillgames/listening/OptionPreviews.h"
#include "skillgames/listening/SkillGameManagerInstrumentFind.h"
#include "skillgames/listening/StageProps.h"
#include "skillgames/round/SkillGameNotationHelper.h"
#include "tests/Sound.h"
#include "tests/listening/Listener.h"

using namespace engine;
using namespace Kelvaro;

namespace {

// Answers every round correctly and checks what is kept: three stars, the next level opened and 40
// more tokens. The tokens are read after the level has begun, so only what the game itself adds is
// counted. The scene must then close soon after "done" is tapped.
void winThreeStars(const std::string& level, int rounds = 5) {
    Listener child;
    child.begin(level);
    const int tokens = child.player().kelvaroTokens;
    CHECK(child.playToTheEnd(/*isRight=*/true) == rounds);
    CHECK(child.player().GetLevelGroupSavedStars(child.map, 0) == 3);
    CHECK(child.player().GetTopLevelNr(child.map) == 1);
    CHECK(child.player().starGainedForSkillGame == 3);
    CHECK(child.player().kelvaroTokens == tokens + 40);
    child.wait(1.5);  // it came up under the finger
    child.see("done");
    child.missing("task");
    child.tap("done");
    child.waitUntil([] { return !Listener::Game::instance; }, "the scene to go", 2);
}

}  // namespace

TEST_CASE("the instruments that are heard win the quiz") { winThreeStars("Listening/Instruments5"); }
TEST_CASE("the drums that are heard win the quiz") { winThreeStars("Listening/Instruments4"); }
TEST_CASE("the instruments that are heard win the quick game") { winThreeStars("Listening/Instruments3"); }
TEST_CASE("the sound of the instrument in sight wins the find game") {
    winThreeStars("Listening/Instruments2");
}
TEST_CASE("the page of what is heard wins the melody quiz") { winThreeStars("Listening/Melodies3"); }
TEST_CASE("the sound of the page in sight wins the rhythm find game") { winThreeStars("Listening/Rhythms3"); }
// This game takes six rounds even when all of them go well, unlike the five of the others.
TEST_CASE("the rhythm tap game plays all its tries") { winThreeStars("Listening/Rhythms2", 6); }

TEST_CASE("the stars stay when the child leaves right after the last answer") {
    Listener child;
    child.begin("Listening/Instruments1");
    // Four points are added directly, so the one real answer below is the fifth and decides the
    // game.
    for (int i = 0; i < 4; ++i) child.game().skillGameManager->addScore();
    child.awaitRound();
    child.answerRight();
    child.tap("home");
    child.waitUntil([] { return !Listener::Game::instance; }, "the scene to go");
    // Home was tapped without waiting for the end screen, so the stars must already be saved by
    // the time the scene goes.
    CHECK(child.player().GetLevelGroupSavedStars(child.map, 0) == 3);
}

TEST_CASE("a game without a star is lost, and saves nothing") {
    Listener child;
    child.begin("Listening/Instruments3");
    // The quick game ends after five right answers, but with wrong ones it runs on to a sixth
    // round.
    CHECK(child.playToTheEnd(/*isRight=*/false) == 6);
    CHECK(child.player().GetTopLevelNr(child.map) == 0);
    CHECK_FALSE(child.player().justFinishedASkillGame);
    // Drops what sounded up to the end, so the next three seconds show whether the music really
    // stopped.
    child.heard->take();
    child.wait(3);
    child.see("done");
    CHECK(child.heard->notes.empty());
}

TEST_CASE("the difficulty says how many answers and musicians there are") {
    // Difficulty doesn't simply add answers or musicians: Instruments5 has four answers and three
    // musicians at 5, but two answers and one musician at 8.
    const struct {
        const char* level;
        int difficulty, answers, musicians;
    } cases[]{
        {"Instruments5", 2, 4, 1}, {"Instruments5", 5, 4, 3}, {"Instruments5", 8, 2, 1},
        {"Instruments4", 2, 3, 2}, {"Instruments2", 4, 3, 1}, {"Instruments3", 4, 4, 1},
        {"Rhythms1", 100, 1, 1},   {"Melodies2", 3, 3, 1},
    };
    Listener child;
    for (const auto& [level, difficulty, answers, musicians] : cases) {
        INFO(std::string(level), " at ", difficulty);
        child.begin(std::string("Listening/") + level, difficulty);
        child.awaitRound();
        CHECK(std::ssize(child.answers()) == answers);
        CHECK(std::ssize(child.rightAnswers()) == musicians);
        // Only a round with several musicians shows a counter, such as "0/3", and speaks the task
        // in the plural.
        if (musicians == 1) continue;
        child.see(fmt::format("0/{}", musicians));
        CHECK(world().find<SpokenTask>()->get<AudioSource>()->clip->name() == "instruments");
    }
}

TEST_CASE("answers count from the first note on that is heard") {
    Listener child;
    for (const std::string level : {"Instruments1", "Instruments2", "Instruments3", "Instruments4",
                                    "Melodies1", "Melodies3", "Rhythms1", "Rhythms3"}) {
        CAPTURE(level);
        child.begin("Listening/" + level);
        while (!child.game().firstPassDone) child.wait(0);
        REQUIRE_FALSE(child.heard->notes.empty());
        // Measures on the audio clock how long after the first note the game began to accept
        // answers. The loop above waits in the smallest steps, so the 0.2 s are left to the game.
        // The record is emptied afterwards, or the next level would find this one's first note at
        // the front.
        const double sinceFirst = audio().now() - child.heard->notes.front().at;
        CHECK((sinceFirst >= 0 && sinceFirst < 0.2));
        child.heard->take();
    }
}

TEST_CASE("a rhythm to drum is played whole, and one that is ticked off early doesn't reach into the next") {
    Listener child;
    child.begin("Listening/Rhythms2");
    REQUIRE(child.awaitRound());
    // The reference is kept through the rounds that follow, to watch the same player.
    const MidiSeqKaraokeScript& player = *child.game().characterScripts().players().at(0);
    const auto plays = [&] { return player.state() == MidiSeqStates::Playing; };
    child.waitUntil(plays, "the rhythm");
    double farthest = 0;
    while (plays()) {
        farthest = player.ticks;
        child.wait(0.1);
    }
    CHECK(player.barCount() > 1);
    // The position is read every 0.1 s while the piece plays. If the last reading lies beyond the
    // start of the last bar, the piece wasn't cut off before it.
    CHECK(farthest > player.bars().back().ticks);
    // Ticks off two rounds early, each time giving a delayed start from the round before 4 s to
    // show itself.
    for (int round = 0; round < 2; ++round) {
        child.tapAnswer(0);
        REQUIRE(child.awaitRound());
        child.wait(4);
    }
    // Watches for another 3.5 s, since a single look could fall between two notes or miss a late
    // start.
    for (int tenth = 0; tenth < 35; ++tenth) {
        CHECK(player.state() == MidiSeqStates::None);
        child.wait(0.1);
    }
}

TEST_CASE("taps while an answer is shown aren't judged, and can't stop the replay") {
    Listener child;
    for (const char* level : {"Listening/Rhythms1", "Listening/Melodies2", "Listening/Instruments1"}) {
        INFO(std::string(level));
        child.begin(level);
        child.awaitRound();
        child.answerWrong();
        for (int i = 0; i < 2; ++i) {
            // Calls the check directly as well as by touch, so it has to turn answers down by
            // itself and can't rely on blocked taps. Home is spared because it would leave the
            // game.
            for (auto* answer : child.answers()) answer->onClickScript->checkAnswer();
            child.tapEverything({"home"});
            child.wait(1.2);
        }
        REQUIRE(child.awaitRound());
        // One try means that none of the extra taps was judged, even those on the right answer.
        CHECK(child.board().tries == 1);
        CHECK(child.board().score == 0);
    }
}

TEST_CASE("a finger that rests on an answer doesn't answer the next round") {
    Listener child;
    for (const char* level : {"Listening/Rhythms1", "Listening/Melodies2", "Listening/Instruments1"}) {
        INFO(std::string(level));
        child.begin(level);
        child.awaitRound();
        const int right = child.rightAnswers().at(0);
        // Answers are numbered from 0, but their objects are named from 1. If the right one is 0,
        // the second finger rests on answer2, otherwise on answer1, so it is always on a wrong
        // card.
        child.hold(2, fmt::format("answer{}/card", right == 0 ? 2 : 1));
        child.tapAnswer(right);
        REQUIRE(child.awaitRound());
        child.wait(0.5);
        child.release(2);
        child.wait(0.2);
        // The round must already accept answers here. Otherwise the count of one try would hold
        // merely because it was too early, not because the release was ignored.
        CHECK(child.game().firstPassDone);
        CHECK(child.board().tries == 1);
    }
}

TEST_CASE("a musician who is found falls silent, and the other plays on") {
    Listener child;
    child.begin("Listening/Instruments5");
    child.awaitRound();
    const auto both = child.rightAnswers();
    const auto isPlaying = [&] {
        return child.game().characterScripts().players().at(0)->state() == MidiSeqStates::Playing;
    };
    // doctest runs the whole case once for each branch. The first taps straight away, the second
    // only once the piece has fallen silent before its repeat.
    SUBCASE("at once") {}
    SUBCASE("in the pause before the piece repeats") {
        child.waitUntil([&] { return !isPlaying(); }, "the pause");
    }
    child.tapAnswer(both.at(0));
    // Waits for the piece to sound, since after a tap in the pause nothing could be heard yet. The
    // record is then emptied, so notes from before the tap aren't in it.
    child.waitUntil(isPlaying, "the piece");
    CHECK(dynamic_cast<SkillGame::OptionButton&>(*child.answers().at(both[0])).RightAnswered());
    child.see("1/2");
    child.heard->take();
    CHECK(child.rightAnswers() == std::vector{both.at(1)});
}

TEST_CASE("the quick game's piece comes round again on the instrument of the moment") {
    Listener child;
    child.begin("Listening/Instruments3");
    child.awaitRound();
    const auto right = child.rightAnswers();
    // Gives the piece time to come round again. The right answer must be the same with the old
    // notes gone from the record.
    child.wait(15);
    child.heard->take();
    CHECK(child.rightAnswers() == right);

    CharacterScripts& musicians = child.game().characterScripts();
    // Pauses the players one by one but continues them through their owner. The record is emptied
    // after the pause, so the two silent seconds are judged alone.
    for (auto* player : musicians.players()) player->Pause();
    child.heard->take();
    child.wait(2);
    CHECK(child.heard->take().empty());
    musicians.ContinueAllCharactersMidi();
    child.wait(2);
    CHECK_FALSE(child.heard->take().empty());
}

TEST_CASE("a quiz in order begins anew at the end of its pool") {
    Listener child;
    child.begin("Listening/Melodies1", 3);
    CHECK(child.game().randomlyChosenOptions == std::vector{0, 1, 2});
    // Moves the quiz ahead without playing the rounds between. The routines of the running round
    // are stopped before the next is asked for, so that two don't run side by side. The answer
    // below shows that a round started this way is still judged.
    child.board().tries = 4;
    child.game().stopRoutines();
    child.game().nextRound();
    CHECK(child.game().randomlyChosenOptions == std::vector{0, 1, 2});
    child.awaitRound();
    child.answerRight();
    CHECK(child.board().score == 1);
}

TEST_CASE("a pool knows its songs' numbers, and finds their scores beside them") {
    using Base = SkillGame::SkillGameManagerBase;
    Listener child;
    child.begin("Notes/Melody1");
    CHECK(Base::GetSongAndRealPartNr(9) == "3.10");
    // Numbers that the pool doesn't hold don't throw: the song number becomes "-1.-1" and the path
    // is empty, so callers have to check for these.
    CHECK(Base::GetSongAndRealPartNr(12) == "-1.-1");
    CHECK(Base::GetMidiResourePath(50).empty());
    CHECK(SkillGameNotationHelper::FindSvgExerciseAssetFromFile(Base::GetMidiResourePath(0)));
    CHECK_FALSE(SkillGameNotationHelper::FindMeiExerciseAssetFromFile(Base::GetMidiResourePath(0)));
    // Replaces the pool, which is shared through static functions, so the checks on the level's
    // own songs have to come first.
    Base::loadAllMidisAndImagesWithPath("tunes", "scale");
    CHECK(Base::GetMidiResourePath(0) == "tunes/scale.mid");
    CHECK(SkillGameHelper::InstrumentListNrToName({7, 3}, *child.game().instrumentSlider()) ==
          std::vector<std::string>{"Violin", "Marimba"});
}

TEST_CASE("a play button plays its answer alone, or stops it") {
    Listener child;
    child.begin("Listening/Melodies2");
    child.awaitRound();
    child.wait(0.5);
    // The tune is already sounding, so this button stops it, and nothing may start again in the
    // next 3 s.
    child.tap("answer1/card/play");
    child.heard->take();
    child.wait(3);
    CHECK(child.heard->notes.empty());
    child.tap("answer2/card/play");
    // The second tune must be heard within 4.5 s and then stay silent, as a tune played by its
    // button doesn't repeat. Neither tap counts as a try, although the buttons lie on the answer
    // cards.
    child.wait(4.5);
    CHECK_FALSE(child.heard->take().empty());
    child.wait(3);
    CHECK(child.heard->notes.empty());
    CHECK(child.board().tries == 0);
}

TEST_CASE("nothing sounds on or stays loaded after a game is left in the middle") {
    Listener child;
    for (const char* level : {"Listening/Instruments2", "Listening/Rhythms1"}) {
        child.begin(level);
        child.awaitRound();
        // Leaves while a note is held, the moment at which a missing note-off would let it sound
        // on.
        child.waitUntil([&] { return !child.heard->held.empty(); }, "a note");
        CHECK_FALSE(AssetCatalogue::s_catalogueTextAssets.empty());
        child.press("escape");
        child.waitUntil([] { return !Listener::Game::instance; }, "the scene to go");
        CHECK(child.heard->held.empty());
        CHECK(AssetCatalogue::s_catalogueTextAssets.empty());
        CHECK(child.player().GetTopLevelNr(child.map) == 0);
    }
}

TEST_CASE("answers of the find game can stand for several instruments at once") {
    using Find = SkillGame::SkillGameManagerInstrumentFind;
    Listener child;
    child.begin("Listening/Instruments2");
    REQUIRE(child.awaitRound());
    auto& game = dynamic_cast<Find&>(*child.game().skillGameManager);
    const Find::InstrumentGroup right{2, 5};
    const auto groups = Find::GenerateRandomInstrumentGroup({1, 2, 3, 4, 5}, right);
    CHECK(groups.size() == child.answers().size());
    // The right group has to be among the answers, or the round couldn't be won. Members are in
    // strictly rising order, which rules out duplicates and lets two groups be compared directly.
    CHECK(std::ranges::count(groups, right) >= 1);
    for (const auto& group : groups) {
        CHECK(group.size() == 2);
        CHECK(group[0] < group[1]);
    }

    // Gives the first answer an instrument of the current round and the second -1, which matches
    // none, so only the first frame may take the sounding colour.
    game.SetMidiFilesFromGroupList({{child.game().randomlyChosenOptions[1]}, {-1}});
    SkillGame::OptionPreviews::playAlone(0);
    SkillGame::OptionPreviews::showCurrentlyPlayingMidi();
    const auto answers = Find::FindOptionButtons<SkillGame::MusicOptionButton>();
    CHECK(answers[0]->borderImage->color == AnswerColor::sounding);
    CHECK(answers[1]->borderImage->color == AnswerColor::neutral);
}

TEST_CASE("a tune is about as loud as the sentence that tells of it, whether one plays or three") {
    Listener child;
    child.begin("Listening/Melodies1");
    child.wait(1.5);
    // Measured while the task is being spoken, and kept as the yardstick for both levels.
    const double speech = Sound(1).decibels();
    child.awaitRound();
    child.wait(3);
    CHECK(std::abs(Sound(2).decibels() - speech) < 5);
    // Difficulty 5 brings three musicians. Together they may differ from the speech by up to 6 dB,
    // one alone by up to 5.
    child.begin("Listening/Instruments5", 5);
    child.awaitRound();
    child.wait(4);
    CHECK(std::abs(Sound(2).decibels() - speech) < 6);
}

TEST_CASE("the music makes room for the task, and comes back") {
    Listener child;
    child.begin("Listening/Instruments3");
    const auto volume = [] { return engine::audio().volume(engine::AudioGroup::Music); };
    child.wait(1);
    CHECK(volume() < 0.5f);
    child.wait(2.5);
    CHECK(volume() == 1);
    child.tap("task");
    child.wait(0.5);
    CHECK(volume() < 0.5f);
    // Leaves while the task is being spoken again. The volume belongs to the shared audio, not to
    // the scene, so it must be restored even though the sentence never ends.
    child.press("escape");
    child.waitUntil([] { return !Listener::Game::instance; }, "the scene to go");
    CHECK(volume() == 1);
}

TEST_CASE("a developer may win a game at once") {
    Listener child;
    child.begin("Listening/Rhythms1");
    // The second call meets a game that is already won, and must still leave a score of 6 and
    // three stars.
    for (int i = 0; i < 2; ++i) child.game().EndGameWithFullStars();
    CHECK(child.board().score == 6);
    child.see("done");
    CHECK(child.player().GetLevelGroupSavedStars(child.map, 0) == 3);
}
