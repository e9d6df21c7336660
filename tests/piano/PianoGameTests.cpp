/*
 * Plays whole levels of the piano game and checks stars, counts, lit keys and what the screen
 * shows. In most cases a Lesson opens a level, perhaps changed for the test, and its child reads
 * the page and plays with the habits set on it; in others the test strikes keys itself at chosen
 * moments. Habits must be set before the child reads its turn, as it plans its strokes then. The
 * loops that wait for a state are bounded, so a song that never gets there fails a check instead
 * of hanging the run.
 */
#include "shared/Narrator.h"
#include "skillgames/piano/PlayAlongRun.h"
#include "skillgames/round/SkillGameNotationHelper.h"
#include "tests/piano/Lesson.h"

using namespace Kelvaro;
using namespace Kelvaro::SkillGame;

namespace {

/// Four bars in one pass that doesn't wait, after two of the band.
void asShortSong(KelvaroLevelSO& level) {
    level.filePath = "hot-cross-buns";
    level.tempo = 88;
}

}  // namespace

TEST_CASE("a child that plays on time wins three stars in every level") {
    Lesson lesson("Piano/Piano1", {.framesPerSecond = 15});
    // The difficulty changes in threes and the kind of keys in twos, so six levels in a row cover
    // every pairing. Numbers 11 to 15 become Clap1 to Clap5.
    for (int nr = 1; nr <= 15; ++nr) {
        const std::string level =
            nr <= 10 ? fmt::format("Piano/Piano{}", nr) : fmt::format("Singing/Clap{}", nr - 10);
        CAPTURE(level);
        lesson.goOnTo(level, {.difficulty = nr % 3});
        lesson.child.keys = nr % 2 ? PianoChild::Keys::OnScreen : PianoChild::Keys::Midi;
        CHECK(lesson.playToTheEnd() == 3);
        CHECK(lesson.faults() == 0);
    }
}

TEST_CASE("a level without its page of notes is refused in place of an empty stage") {
    Lesson lesson("Piano/Piano1");
    SkillGameNotationHelper::showPage("tunes/none", *lesson.game().mainNotationController);
    lesson.wait(0.5);
    lesson.see("This level can't be played");
    lesson.see("tunes/none: there is no such page of notes");
    engine::takeLogLines();  // it is said there too
}

TEST_CASE("half a window early or late is right, at any frame rate, over a long frame and a lost focus") {
    using enum PianoChild::Keys;
    struct Case {
        std::string level;
        double lateness;
        int frames;
        PianoChild::Keys keys;
    };
    // Lateness is in beats: at 480 ticks a beat 0.375 is 180 ticks, and at the short song's tempo
    // of 88 about 0.26 seconds.
    const Case cases[]{{"Piano/Piano6", -0.375, 120, OnScreen},
                       {"Piano/Piano6", 0.375, 30, Midi},
                       {"Piano/Piano2", -0.375, 60, Midi},
                       {"Singing/Clap5", 0.375, 30, OnScreen},
                       {"Singing/Clap5", -0.375, 30, Midi}};
    for (const Case& each : cases) {
        CAPTURE(each.level);
        CAPTURE(each.lateness);
        Lesson lesson(each.level, {.framesPerSecond = each.frames,
                                   .change = each.level.ends_with('6') ? asShortSong : nullptr});
        lesson.child.lateness = each.lateness;
        lesson.child.keys = each.keys;
        lesson.playFor(10.6);
        // One long frame: the child has to look first and for the same 0.2 seconds, or strokes due
        // within the frame would come in too late.
        lesson.child.look(0.2);
        lesson.engine().update(0.2);
        lesson.playFor(1);
        lesson.engine().setFocus(false);
        // Frames without length pass while the focus is lost. The child doesn't look meanwhile, so
        // its planned times must still fit the song afterwards.
        for (int i = 0; i < 8; ++i) lesson.engine().update(0);
        lesson.engine().setFocus(true);
        CHECK(lesson.playToTheEnd() == 3);
        CHECK(lesson.faults() == 0);
    }
}

TEST_CASE("wrong notes and sitting still win nothing") {
    for (const bool sitsStill : {false, true}) {
        CAPTURE(sitsStill);
        for (const std::string level : {"Piano/Piano6", "Piano/Piano2", "Piano/Piano1"}) {
            CAPTURE(level);
            const bool goesOn = level.ends_with('6');
            Lesson lesson(level, {.framesPerSecond = 15, .change = goesOn ? asShortSong : nullptr});
            lesson.child.manner = sitsStill ? PianoChild::Manner::Still : PianoChild::Manner::Wrong;
            // The short song runs on to its end screen whatever is played. The other two levels
            // wait for right keys, so after 15 seconds they must not have ended.
            CHECK(lesson.playFor(goesOn ? 20 : 15) == goesOn);
            CHECK(lesson.savedStars() == 0);
            if (goesOn) CHECK(lesson.faults() > 14);  // in a quick run a wrong key may fit its neighbour
        }
    }
}

TEST_CASE("each clap too many takes a right one back, but two in one are one") {
    Lesson lesson("Singing/Clap5", {.framesPerSecond = 15});
    lesson.child.manner = PianoChild::Manner::Restless;
    CHECK(lesson.playToTheEnd() == 0);
    // Hits are counted even if a stray clap takes one back later, so this number alone doesn't
    // tell what was won. The notes on the page show that at most one stayed right.
    CHECK(lesson.game()._correctNoteCount == 20);
    const auto isRight = [](auto* note) {
        return note->hitStatus() == Notation::Note::NoteHitStatus::CORRECT;
    };
    CHECK(std::ranges::count_if(lesson.child.page().notationData().FindSortedNoteList(), isRight) <= 1);
    lesson.goOnTo("Singing/Clap4", {.framesPerSecond = 30});
    // The same child goes on, so its restless manner has to be taken back.
    lesson.child.manner = PianoChild::Manner::Right;
    lesson.child.hands = PianoChild::Hands::Bouncing;
    CHECK(lesson.playToTheEnd() == 3);
    // Each bounce is a second stroke 0.12 seconds after the first and must not count as stray.
    CHECK(lesson.game().strayStrokeCount == 0);
}

TEST_CASE("who claps along with the count-in, early or late, has every note") {
    // The claps shift with the lateness. At 0.28 the last one comes 0.72 beats, or about 346
    // ticks, before the first note, just inside the 359 ticks from which a note may be hit. It
    // must neither use that note up nor count as stray.
    for (const double lateness : {-0.375, 0., 0.28, 0.375}) {
        CAPTURE(lateness);
        Lesson lesson("Singing/Clap4", {.framesPerSecond = 30});
        lesson.child.countsAlong = true;
        lesson.child.lateness = lateness;
        CHECK(lesson.playToTheEnd() == 3);
        CHECK(lesson.game().strayStrokeCount == 0);
        CHECK(lesson.faults() == 0);
    }
}

TEST_CASE("one note that is left out spoils none of those after it") {
    Lesson lesson("Piano/Piano6", {.framesPerSecond = 15, .change = asShortSong});
    // Playing early makes it harder: with notes a beat apart, the stroke for the third comes 480 -
    // 180 = 300 ticks after the second, which is still open then and must not swallow it.
    lesson.child.lateness = -0.375;
    lesson.child.leavesOut = 1;
    CHECK(lesson.playToTheEnd() == 3);
    CHECK(lesson.faults() == 1);
}

TEST_CASE("a slip costs one note, whether it is put right or left, early or late") {
    using enum PianoChild::Slip;
    for (const auto slip : {KeyTwice, TwoKeys, PutRight, Left})
        for (const double lateness : {-0.3, 0.3}) {
            CAPTURE(int(slip));
            CAPTURE(lateness);
            Lesson lesson("Piano/Piano6", {.framesPerSecond = 15, .change = asShortSong});
            // Two keys at once need a second finger, which the child has only on the screen.
            lesson.child.keys = slip == TwoKeys ? PianoChild::Keys::OnScreen : PianoChild::Keys::Midi;
            lesson.child.slip = slip;
            lesson.child.lateness = lateness;
            CHECK(lesson.playToTheEnd() == 3);
            // The song has 17 notes and the child slips at the fifth. Whether that note is lost or
            // hit with a stray stroke beside it, 16 remain.
            CHECK(lesson.game()._correctNoteCount - lesson.game().strayStrokeCount == 16);
        }
}

TEST_CASE("who runs up and down the keys hits each note and wins nothing") {
    Lesson lesson("Piano/Piano6", {.framesPerSecond = 30, .change = asShortSong});
    lesson.child.keys = PianoChild::Keys::Midi;
    lesson.child.manner = PianoChild::Manner::Scale;
    CHECK(lesson.playToTheEnd() == 0);
    // Shows that the run does land on notes, so the missing stars are the price of the keys
    // between them.
    CHECK(lesson.game()._correctNoteCount > 6);
}

TEST_CASE("an instrument of one's own may sound an octave off") {
    Lesson lesson("Piano/Piano1", {.framesPerSecond = 15});
    // MIDI sends the shifted number as it is, with no need to find that key on the screen.
    lesson.child.keys = PianoChild::Keys::Midi;
    lesson.child.transposition = 12;
    CHECK(lesson.playToTheEnd() == 3);
    CHECK(lesson.faults() == 0);
}

TEST_CASE("a chord that holds a note in two octaves is played with both, in any order") {
    using enum Notation::Note::NoteHitStatus;
    // 43 and 67 are 24 semitones apart, so where any octave is accepted either G could pass for
    // the other. Both orders must still give each note its own key.
    constexpr int deepG = 43, g = 67, b = 71;
    for (const auto& keys : {std::array{g, deepG, b}, {b, deepG, g}}) {
        Lesson lesson("Piano/Piano6", {.change = [](KelvaroLevelSO& level) {
                          level.folderPath = "tunes";
                          level.filePath = "little-waltz";
                      }});
        const auto notes = PianoChild::page().notationData().FindSortedNoteList();
        // Waits up to 15 seconds for the chord, whose first note is the second of the page.
        for (int i = 0; i < 300 && notes.at(1)->hitStatus() != HITTABLE; ++i) lesson.wait(0.05);
        for (const int key : keys) {
            // No key is let go, so the three sound together as a chord does.
            PianoChild::piano().get<engine::MidiIn>()->receive(
                std::array<std::uint8_t, 3>{0x90, std::uint8_t(key), 90});
            lesson.wait(0.03);
        }
        CHECK(lesson.game()._correctNoteCount == 3);
        CHECK(lesson.game()._wrongNoteCount == 0);
    }
}

TEST_CASE("the middle of a window is where its note sounds, and where it is seen") {
    using enum Notation::Note::NoteHitStatus;
    // At 120 frames a second a change of status is seen within about 8 milliseconds, which the
    // tolerance of 15 below needs.
    Lesson lesson("Piano/Piano6", {.framesPerSecond = 120, .change = asShortSong});
    lesson.child.manner = PianoChild::Manner::Still;
    // Even a child that sits still reads the page, and that fills dueTimes. It must happen before
    // the first window opens, or the signal below would be connected too late.
    lesson.playFor(1);
    std::map<Notation::Note::NoteHitStatus, double> firstAt;
    // Keeps only the first time of each status: the first note's opening and its miss.
    PianoChild::page().OnNoteHitStatusChange.connect(
        lesson.child, [&](auto*, auto, auto status) { firstAt.try_emplace(status, engine::audio().now()); });
    const double due = lesson.child.dueTimes.at(0);
    lesson.playFor(due - engine::audio().now());
    const engine::Bounds head =
        PianoChild::page().notationData().FindSortedNoteList()[0]->FindNoteHeadBounds();
    CHECK(std::abs(head.min().x - PianoChild::page().notationHitWindow->transform().position().x) <
          head.extents.x / 2);
    // At 88 beats a minute the 360 ticks after a note last about 0.51 seconds, so one second is
    // enough to see it missed.
    lesson.playFor(1);
    CHECK(std::abs((firstAt.at(HITTABLE) + firstAt.at(MISSED)) / 2 - due) < 0.015);
}

TEST_CASE("for a beginner the song waits at a missed note, shows its key, and goes on with the right one") {
    std::string level;
    SUBCASE("whole") { level = "Piano/Piano6"; }
    SUBCASE("in sections") { level = "Piano/Piano2"; }
    Lesson lesson(level, {.difficulty = easyPlayer, .framesPerSecond = 20, .change = asShortSong});
    const MidiSeqKaraokeScript& song = *lesson.game().mainMidiSeqKaraokeScript;
    // These are the 17 notes of the song in order. At each the song must have stopped with that
    // key alone lit among those from 60 to 72.
    for (const int note : {64, 62, 60, 64, 62, 60, 60, 60, 60, 60, 62, 62, 62, 62, 64, 62, 60}) {
        for (int i = 0; i < 200 && song.state() != MidiSeqStates::Pausing; ++i) lesson.wait(0.1);
        REQUIRE(lesson.litKeys() == std::vector{note});
        lesson.strike(note + 1);
        REQUIRE(song.state() == MidiSeqStates::Pausing);
        // An octave higher still counts as the right key, while the semitone before it left the
        // song standing.
        lesson.strike(note + 12);
        REQUIRE(song.state() == MidiSeqStates::Playing);
    }
    // All notes are played, so the child only waits for the end screen. The 17 wrong strikes made
    // while the song stood cost no star.
    lesson.child.manner = PianoChild::Manner::Still;
    CHECK(lesson.playToTheEnd() == 3);
}

TEST_CASE(
    "a better player is shown fewer keys, and all the same the next one where the song has waited long") {
    for (const int player : {mediumPlayer, advancedPlayer}) {
        CAPTURE(player);
        Lesson lesson("Piano/Piano6",
                      {.difficulty = player, .framesPerSecond = 20, .change = [](KelvaroLevelSO& level) {
                           asShortSong(level);
                           level.difficulty = 200;
                       }});
        const MidiSeqKaraokeScript& song = *lesson.game().mainMidiSeqKaraokeScript;
        const auto waitForStop = [&] {
            for (int i = 0; i < 200 && song.state() != MidiSeqStates::Pausing; ++i) lesson.wait(0.1);
        };
        // At the first stop only the medium player sees the key; the advanced one has to tap the
        // teacher for it.
        waitForStop();
        CHECK(lesson.litKeys() == (player == mediumPlayer ? std::vector{64} : std::vector<int>()));
        lesson.tap("teacher");
        CHECK(lesson.litKeys() == std::vector{64});
        lesson.strike(64);
        waitForStop();
        CHECK(lesson.litKeys().empty());
        // At the second stop neither player sees a key at first. After eight seconds of waiting it
        // lights up, and the narrator speaks.
        lesson.wait(8);
        CHECK(lesson.litKeys() == std::vector{62});
        CHECK_FALSE(lesson.game().get<Narrator>()->isSilent());
    }
}

TEST_CASE("beyond taking turns no key lights up, even for a beginner who has long been waited for") {
    Lesson lesson("Piano/Piano6",
                  {.difficulty = easyPlayer, .framesPerSecond = 20, .change = [](KelvaroLevelSO& level) {
                       asShortSong(level);
                       level.difficulty = 202;
                   }});
    for (int seconds = 0; seconds < 20; ++seconds) {
        lesson.wait(1);
        CHECK(lesson.litKeys().empty());
    }
    // Proves that the song did stand waiting, so the dark keys don't merely come from a song that
    // ran on.
    CHECK(lesson.game().mainMidiSeqKaraokeScript->state() == MidiSeqStates::Pausing);
}

TEST_CASE("each piece in sections begins with the teacher's first section") {
    Lesson lesson("Singing/Clap3", {.framesPerSecond = 15,
                                    .change = [](KelvaroLevelSO& level) { level.filePath = "steady"; }});
    CHECK(lesson.playToTheEnd() == 3);
    CHECK(lesson.game()._correctNoteCount == 3 + 4 + 6);
}

TEST_CASE("I-play-you-play hears keys only in the child's turn, and one piece is worth its right keys") {
    for (const auto [wrongKeys, stars] : {std::pair(0, 3), {3, 1}}) {
        Lesson lesson("Piano/Piano1", {.framesPerSecond = 15, .change = [](KelvaroLevelSO& level) {
                                           level.filePath = "1 three-notes";
                                       }});
        lesson.wait(1);
        // Both strikes fall in the teacher's turn. Had the first been heard, 60 would no longer be
        // the key that is lit below.
        lesson.strike(60);
        lesson.strike(61);
        lesson.wait(6.7);
        CHECK(lesson.litKeys() == std::vector{60});
        lesson.strike(60);
        for (int i = 0; i < wrongKeys; ++i) lesson.strike(64);
        // The wrong keys must not move the piece on: it still waits for its second note.
        CHECK(lesson.litKeys() == std::vector{62});
        lesson.strike(62);
        lesson.strike(64);
        // Read after the first piece and before any end screen, so the stars must be saved as soon
        // as a piece is done.
        CHECK(lesson.savedStars() == stars);  // also of a child who goes home now
    }
}

TEST_CASE("who plays on as the end screen comes doesn't tick it off unseen") {
    Lesson lesson("Piano/Piano1", {.framesPerSecond = 15, .change = [](KelvaroLevelSO& level) {
                                       level.filePath = "1 three-notes";
                                   }});
    REQUIRE(lesson.playFor(60));
    const std::string place = lesson.placeName(lesson.placeOf("done").center());
    const std::string game = engine::scenes().activeName();
    // These strokes land where the button is, right after the end screen came. They must not leave
    // the scene, whereas a tap one second later does.
    for (int strokes = 0; strokes < 3; ++strokes) lesson.tap(place);
    lesson.wait(1);
    CHECK(engine::scenes().activeName() == game);
    lesson.tap("done");
    lesson.wait(2);
    CHECK(engine::scenes().activeName() != game);
}

TEST_CASE("who leaves out a note at their own pace and plays on has slipped once") {
    Lesson lesson("Piano/Piano1", {.framesPerSecond = 15, .change = [](KelvaroLevelSO& level) {
                                       level.filePath = "2 three-notes";
                                   }});
    lesson.wait(8);
    REQUIRE(lesson.litKeys() == std::vector{64});
    // The child leaves out 64 and plays on with 62 and 60, then plays all three. The first two
    // strokes don't fit the awaited note, yet together they cost one fault.
    for (const int key : {62, 60, 64, 62, 60}) lesson.strike(key);
    CHECK(lesson.game()._correctNoteCount == 3);
    CHECK(lesson.game()._wrongNoteCount == 1);
}

TEST_CASE("on a drum level any stroke in time plays the tune") {
    Lesson lesson("Piano/Piano6", {.framesPerSecond = 15, .change = [](KelvaroLevelSO& level) {
                                       asShortSong(level);
                                       level.difficulty = 302;
                                   }});
    // The child looks at the piano to choose its target, so with the drum shown it presses that
    // for every note, whatever the pitch.
    lesson.see("drum");
    CHECK(lesson.playToTheEnd() == 3);
}

TEST_CASE("sections may begin within a bar, and a backing song keeps step with them") {
    Lesson lesson("Piano/Piano2", {.framesPerSecond = 15, .change = [](KelvaroLevelSO& level) {
                                       level.firstBarNr = 1;
                                       // That is 1680 ticks: a bar of 1920 less an eighth note of
                                       // 240.
                                       level.ticksOffset = 4 * 480 - 240;
                                   }});
    auto& backing = lesson.game().object().addChild("backing").add<MidiSeqKaraokeScript>();
    lesson.game().backgroundMidiSeqKaraokeScript = &backing;
    // The backing song has to be in place before this call, which starts the section anew with
    // both songs.
    lesson.game().ReplaySection();
    lesson.wait(4);
    const MidiSeqKaraokeScript& song = *lesson.game().mainMidiSeqKaraokeScript;
    CHECK(std::abs(backing.ticks - song.ticks) < 60);
    lesson.wait(3);
    CHECK(song.state() == MidiSeqStates::PickUpBar);
    // One bar after the start of the section, 1680 + 1920 = 3600, so the next one begins within
    // its bar too. The backing song waits there as well.
    CHECK(song.ticks == 2 * 1920 - 240);
    CHECK(backing.state() == MidiSeqStates::Pausing);
}

TEST_CASE("the bars show how long a key is held and how far the piece is, and a wrong key may replay it") {
    Lesson lesson("Piano/Piano1");
    lesson.game().useReplay = true;
    const auto fill = [](const char* name) {
        for (const auto* image : engine::world().findAll<engine::Image>())
            if (image->object().name == name) return image->fillAmount;
        // A missing picture gives -1, which none of the checks below accepts, so it can't pass for
        // an empty bar.
        return -1.f;
    };
    // Lets the teacher's turn go by, as keys are heard only in the child's.
    lesson.wait(7.7);
    lesson.hold(1, "NoteC1");
    lesson.wait(0.25);
    CHECK(fill("wanted") == doctest::Approx(0.25));
    // Doctest's epsilon is relative with 1 added to the scale, so this allows about 0.034 either
    // way, enough for the length of a frame.
    CHECK(fill("soFar") == doctest::Approx(0.12).epsilon(0.03));
    CHECK(fill("gone") == doctest::Approx(0.25));
    lesson.release(1);
    CHECK(fill("soFar") + fill("wanted") == 0);
    // E is wrong here. With replay on, the teacher's turn must come again, and for the same piece:
    // the counter still shows the first of three.
    lesson.tap("NoteE1");
    lesson.see("listen");
    lesson.see("1/3");
}
