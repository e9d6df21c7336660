#include "tests/piano/Lesson.h"
#include "tests/singing/Room.h"

namespace {

/// The piano child's twin at an instrument of its own, or clapping, beside the loudspeaker.
struct MicrophoneLesson : Lesson {
    Room room;
    bool isSilent = false;

    MicrophoneLesson(const std::string& level, Room::Echo echo, int framesPerSecond = 30)
        : Lesson(level, {.framesPerSecond = framesPerSecond}), room(echo) {
        child.sitsStill = true;
    }

    int playToTheEnd() {
        for (int frame = 0; frame < 90 * frames && !PianoChild::seesTheEnd(); ++frame) {
            child.look(1. / frames);
            for (; !isSilent && made_ < child.dueTimes.size(); ++made_)
                room.make(soundOf(child.readNotes[made_]), child.dueTimes[made_] - engine::audio().now());
            wait(0);
        }
        return savedStars();
    }

private:
    static MadeSound soundOf(int note) {
        return game().IsClapGame() ? MadeSound().clap(0.2, -4)
                                   : MadeSound().play(MadeSound::Source::Recorder, note, 0.3, -10);
    }

    std::size_t made_ = 0;
};

}  // namespace

TEST_CASE("clapping and playing into the microphone win three stars") {
    for (const std::string level : {"Singing/Clap1", "Piano/Piano7"}) {
        CAPTURE(level);
        CHECK(MicrophoneLesson(level, {0.08, 0.5f}).playToTheEnd() == 3);
    }
}

TEST_CASE("the app's own claps and notes count for nothing") {
    for (const std::string level : {"Singing/Clap3", "Piano/Piano6"}) {
        CAPTURE(level);
        MicrophoneLesson lesson(level, {0.15, 0.5f});
        lesson.isSilent = true;
        CHECK(lesson.playToTheEnd() == 0);
        CHECK(Lesson::game()._correctNoteCount == 0);
        CHECK(Lesson::game()._missedNoteCount > 10);
    }
}
