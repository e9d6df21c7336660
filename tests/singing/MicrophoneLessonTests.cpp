/*
 * Plays piano and clap levels through a simulated microphone and compares stars and counts of
 * right, wrong and missed notes. atMicrophone describes a child with an instrument of its own,
 * each case changes its manner, timing or slips, and play runs the level. Two cases set up Play
 * and Room themselves, because they need a sound source of their own or a look at the microphone.
 * In those the input method is stored before the level opens.
 */
#include <doctest/doctest.h>

#include "engine/microphone/Microphone.h"
#include "skillgames/piano/UserTempo.h"
#include "tests/perform/Performance.h"

using Manner = PianoChild::Manner;

namespace {

Performance atMicrophone(const std::string& level, Room::Echo echo) {
    return {.level = level, .keys = PianoChild::Keys::OwnInstrument, .echo = echo};
}

}  // namespace

TEST_CASE("clapping and playing into the microphone win three stars") {
    for (const std::string level : {"Singing/Clap1", "Piano/Piano7"}) {
        CAPTURE(level);
        const Performance::Outcome outcome = atMicrophone(level, {0.08, 0.5f}).play();
        CHECK(outcome.stars == 3);
        CHECK(outcome.errors.empty());
    }
}

TEST_CASE("a child's own notes aren't taken for the echo of a band that plays the same ones") {
    Performance late = atMicrophone("Piano/Piano9", {0.15, 0.5f});
    late.framesPerSecond = 60;
    // The band's notes come back after 0.15 s, and the child plays the same ones later still.
    // Taking them for an echo would show as missed notes, of which one is allowed.
    late.lateness = 0.375;
    CHECK(late.play().missed <= 1);
}

TEST_CASE("the app's own claps and notes count for nothing") {
    for (const std::string level : {"Singing/Clap3", "Piano/Piano6"}) {
        CAPTURE(level);
        Performance silent = atMicrophone(level, {0.15, 0.5f});
        silent.manner = Manner::Still;
        const Performance::Outcome outcome = silent.play();
        CHECK(outcome.stars == 0);
        CHECK(outcome.right == 0);
        // Shows that the level did ask for notes, so that the zeros above aren't those of a level
        // that never ran.
        CHECK(outcome.missed > 10);
    }
}

TEST_CASE("what the microphone hears of the band is no slip of the child's") {
    using namespace Kelvaro;
    Play play({.width = 320, .height = 180, .drawsEveryFrame = false, .framesPerSecond = 30});
    // Has no echo, so the band reaches the microphone solely through the tones that are made
    // below.
    Room room;
    play.wait(0.5);
    Performance silent = atMicrophone("Piano/Piano6", {});
    silent.manner = Manner::Still;
    UserManagerScript::instance->pdata().inputMethod = SkillGame::noteRecognition;
    openPianoLevel(play, silent.level, SkillGame::mediumPlayer);
    // It comes from another loudspeaker, whose sound the app can't take out.
    engine::Object loudspeaker;
    // The loudspeaker plays one tone at a time: after one at 2.0 s, a note at 2.2 s is skipped and
    // one at 2.3 s is played.
    double silentFrom = 0;
    engine::midi().out.onOutput.connect(loudspeaker, [&](engine::ShortMessage message, double heardAt) {
        constexpr double length = 0.3;
        if (!message.isNoteOn() || message.channel == engine::percussionChannel || heardAt < silentFrom)
            return;
        silentFrom = heardAt + length;
        // heardAt is on the sound's clock, whereas make counts from the present frame, hence the
        // difference.
        room.make(MadeSound().play(MadeSound::Source::Recorder, message.data1, length, -12),
                  heardAt - engine::audio().now());
    });
    const Performance::Outcome outcome = silent.playOn(play, &room);
    CHECK(outcome.missed > 10);
    CHECK(outcome.wrong == 0);
}

TEST_CASE("before a microphone notes too many cost as much as claps do, and talk costs and wins nothing") {
    Performance one = atMicrophone("Piano/Piano6", {0.08, 0.5f});
    SUBCASE("up and down the scale") { one.manner = Manner::Scale; }
    SUBCASE("talk") { one.manner = Manner::Talk; }
    SUBCASE("talk while playing") { one.slip = PianoChild::Slip::Talk; }
    const Performance::Outcome outcome = one.play();
    // Talking while playing is a slip and leaves the manner at Right, so it keeps three stars; the
    // other two change the manner and win none.
    CHECK(outcome.stars == (one.manner == Manner::Right ? 3 : 0));
}

TEST_CASE("a piano level listens to those who have chosen an instrument of their own, a clap level to all") {
    using namespace Kelvaro;
    for (const int input : {SkillGame::screenKeyboard, SkillGame::noteRecognition, SkillGame::usbKeyboard})
        for (const std::string level : {"Piano/Piano6", "Singing/Clap3"}) {
            CAPTURE(input);
            CAPTURE(level);
            Play play({.width = 320, .height = 180, .drawsEveryFrame = false});
            Room room;
            play.wait(0.5);
            UserManagerScript::instance->pdata().inputMethod = input;
            openPianoLevel(play, level, SkillGame::mediumPlayer);
            play.wait(1);
            // Of the six pairs four record: the clap level with each input, and the piano level
            // with noteRecognition alone.
            CHECK(engine::microphone().isRecording() ==
                  (input == SkillGame::noteRecognition || level == "Singing/Clap3"));
        }
}
