/*
 * Drives the detection of notes and claps, from made sounds in a simulated room to the calls that
 * a game receives. Listening builds a scene with a keyboard, a filter for testers and the
 * detector; hear lays a sound in the room, runs frames until it has passed and returns the notes
 * that ListeningGame wrote down. The later cases on MidiKeys, a button's tint and a transposed
 * recording don't take that path and set up what they need themselves.
 */
#include <doctest/doctest.h>

#include "engine/text/Label.h"
#include "engine/ui/Button.h"
#include "instruments/detection/SoundDetection.h"
#include "tests/Stage.h"
#include "tests/singing/Room.h"

using namespace engine;
using namespace Kelvaro;

namespace {

/// Notes down what its keyboard tells it.
class ListeningGame : public Component, public IPianoGame {
public:
    struct Press {
        int note;
        double made;  // on the sound's clock
    };

    bool claps = false, isTurn = true, takesAnyNote = false;
    std::vector<Press> presses;
    int held = 0;

    bool IsClapGame() const override { return claps; }
    bool IsKaraokeGame() const override { return false; }
    bool isPlayersTurn() const override { return isTurn; }
    Musician* mainCharacter() const override { return nullptr; }
    int getNextPianoNoteToPlay() override { return 60; }
    std::optional<NoteToPlay> FindNextPianoNoteAsNoteToPlay() override { return NoteToPlay{60}; }
    void acceptAnyNote() override { takesAnyNote = true; }
    // The press's age is taken off the present time, so that made tells when the sound began and
    // not which frame reported it. held grows here and shrinks in noteReleased, so 0 at the end
    // means that each press was let go.
    void notePlayed(int note, float) override {
        presses.push_back({note, audio().now() - world().find<PianoScript>()->press.age});
        ++held;
    }
    void noteReleased(int, float) override { --held; }

    FIELDS(claps)
};
REGISTER(ListeningGame);

struct Listening : Stage {
    // The room is built before the scene opens, so that the detector finds a microphone from its
    // first frame; nullopt leaves it without one. tester is the JSON of the SoundDetection
    // component and may refer to the toggle "on" and the slider "ten".
    explicit Listening(bool claps = false, std::optional<Room::Echo> echo = Room::Echo{},
                       const char* tester = "{}")
        : Stage("[]", 64, 64) {
        if (echo) room.emplace(*echo);
        open(fmt::format(R"([{{"name": "game", "ListeningGame": {{"claps": {}}}, "AudioSource": {{}}}},
            {{"name": "Canvas", "Canvas": {{}}, "children": [
              {{"template": "templates/band/Keyboard.json",
                "PianoScript": {{"pianoSkillGame": true, "skillGameManager": "game"}}}},
              {{"name": "on", "Box": {{}}, "Toggle": {{"isOn": true}}}},
              {{"name": "ten", "Box": {{}}, "Slider": {{"maxValue": 25, "value": 10.7}}}},
              {{"template": "templates/band/SoundDetection.json", "SoundDetection": {}}}]}}])",
                         claps, tester));
        pass(0.3);
    }

    // Runs whole frames, so more time than duration can pass: 0.3 s in frames of 0.2 s takes two
    // of them, 0.4 s. The 1e-9 keeps a remainder from rounding from adding another frame.
    void pass(double duration, double frame = 1 / 60.) {
        for (; duration > 1e-9; duration -= frame) engine.update(frame);
    }
    /// The notes that the game is told of while this is heard.
    std::vector<int> hear(const MadeSound& sound, double frame = 1 / 60.) {
        // Needs a room. The 0.2 s after the sound leave time for a press that is detected late and
        // for its release.
        game().presses.clear();
        room->make(sound);
        pass(sound.seconds() + 0.2, frame);
        std::vector<int> notes;
        for (const auto& press : game().presses) notes.push_back(press.note);
        return notes;
    }
    ListeningGame& game() { return the<ListeningGame>(); }

    // As a member it is destroyed before the Stage base, so the microphone is unplugged first.
    std::optional<Room> room;
};

}  // namespace

TEST_CASE("notes and claps are pressed once each, and dated by their sound at any frame rate") {
    for (const bool claps : {false, true}) {
        Listening stage(claps);
        CHECK(stage.game().takesAnyNote == claps);
        // The frame of 0.2 s is longer than a note of 0.16 s, so a note can begin and end within
        // one update.
        for (const double frame : {1 / 30., 1 / 60., 1 / 120., 0.2}) {
            CAPTURE(claps);
            CAPTURE(frame);
            // From one onset to the next: 0.16 s of note and 0.15 s of rest, or one clap.
            constexpr double apart = 0.31;
            MadeSound sound;
            for (const int note : {60, 64, 64, 69, 72})
                claps ? sound.clap(apart, -6)
                      : sound.play(MadeSound::Source::Piano, note, 0.16, -12).rest(0.15);
            const double start = audio().now();
            // A wrong number of presses has to end the case here, because the loop below reads
            // presses[0] to presses[4].
            REQUIRE(stage.hear(sound.rest(0.2), frame) ==
                    (claps ? std::vector{60, 60, 60, 60, 60} : std::vector{60, 64, 64, 69, 72}));
            CHECK(stage.game().held == 0);
            // The signed differences are averaged, so early and late presses cancel out. What must
            // stay below 15 ms is the lasting offset, not the jitter of a single press.
            double miss = 0;
            for (int i = 0; i < 5; ++i) miss += (stage.game().presses[i].made - start - i * apart) / 5;
            CAPTURE(miss);
            CHECK(std::abs(miss) < 0.015);
        }
    }
}

TEST_CASE("what is too short, too quiet for the tester's filter or out of turn presses nothing") {
    const auto note = [](double seconds, double peak) {
        return MadeSound().play(MadeSound::Source::Recorder, 72, seconds, peak);
    };
    Listening stage(false, Room::Echo{}, R"({"minVolumeToggle": "on", "minVolumeSlider": "ten"})");
    // This note is heard; each of the next three checks changes one thing about it: its length,
    // its peak or the turn.
    CHECK(stage.hear(note(0.3, -12)) == std::vector{72});
    CHECK(stage.hear(note(0.05, -12)).empty());
    CHECK(stage.hear(note(0.3, -20)).empty());
    stage.game().isTurn = false;
    CHECK(stage.hear(note(0.3, -12)).empty());
    // The turn is given back so that the last check depends on the silence alone. An empty sound
    // still lets 0.2 s of the room's noise pass.
    stage.game().isTurn = true;
    CHECK(stage.hear(MadeSound()).empty());
}

TEST_CASE(
    "an octave slip stays on the held key, unless a neighbour is held too, and a rise strikes it anew") {
    MidiKeys keys;
    const auto hit = [&](int note, float volume = -30) {
        keys.hit({.MidiNote = note, .EstimatedRawVolume = volume}, 0);
    };
    // 72 right after 60 counts as a slip by an octave, so one key stays pressed. A rise from -30
    // to -25 doesn't strike 60 anew, but the one to -19 does. Once 61 is held as well, 72 gets its
    // own key.
    hit(60);
    hit(72);
    CHECK(keys.GetPressedMidiKeys().size() == 1);
    hit(60, -25);
    CHECK_FALSE(keys.GetMidiKey(60)->forceStopAndPlay);
    hit(60, -19);
    CHECK(keys.GetMidiKey(60)->forceStopAndPlay);
    hit(61);
    hit(72);
    CHECK(keys.GetMidiKey(72)->isPressed);
}

TEST_CASE("a voice that sinks by half a semitone holds its note, and a semitone is another") {
    using Source = MadeSound::Source;
    Listening stage;
    const auto slide = [](double to) {
        MadeSound voice;
        // For 64.42 this plays 65, 64.9 and so on down to 64.5, each for 0.05 s, and then holds
        // the goal. That is 0.58 below the start and would round to 64, yet it must remain one
        // press of 65.
        for (double note = 65; note > to; note -= 0.1) voice.play(Source::Recorder, note, 0.05, -12);
        return voice.play(Source::Recorder, to, 0.3, -12);
    };
    CHECK(stage.hear(MadeSound().play(Source::Recorder, 65, 0.3, -12)) == std::vector{65});
    CHECK(stage.hear(slide(64.42)) == std::vector{65});
    CHECK(stage.hear(MadeSound().play(Source::Recorder, 65, 0.3, -12).play(Source::Recorder, 64, 0.3, -12)) ==
          std::vector{65, 64});
}

TEST_CASE("a soft child's claps count from the first on, and talk as loud doesn't") {
    for (int moment = 0; moment < 10; ++moment) {  // wherever it lies in the recorder's windows
        CAPTURE(moment);
        Listening stage(/*claps=*/true);
        // Shifts the clap by 0 to 45 ms in steps of 5 ms. The new stage for each shift makes it
        // the first clap that the detector gets.
        stage.pass(0.005 * moment, 0.005);
        CHECK(stage.hear(MadeSound().clap(0.4, -17).inLivingRoom()).size() == 1);
    }
    Listening stage(/*claps=*/true);
    MadeSound claps;
    for (int i = 0; i < 6; ++i) claps.clap(0.4, -17);
    CHECK(stage.hear(claps.inLivingRoom()).size() == 6);
    // The talk is given 1 dB more than the claps, and one false press in its ten seconds is
    // tolerated.
    CHECK(stage.hear(MadeSound(3).talk(10, -16).inLivingRoom()).size() <= 1);
}

TEST_CASE("a tap on the clapping hands and its knock at the microphone are one clap") {
    for (int moment = 0; moment < 10; ++moment) {
        CAPTURE(moment);
        Listening stage(/*claps=*/true);
        stage.game().isTurn = true;
        stage.pass(0.005 * moment, 0.005);
        MadeSound knocks;
        for (int i = 0; i < 4; ++i) knocks.clap(0.4, -8);
        // Laid in the room without hear, because the taps below must happen while the knocks
        // sound. Each round takes 0.1 + 0.3 s, the same 0.4 s as a clap, so tap and knock stay
        // together and 4 presses are expected, not 8.
        stage.room->make(knocks.inLivingRoom());
        for (int i = 0; i < 4; ++i) {
            stage.the<PianoScript>().hitRhythmInstrument();
            stage.pass(0.1);
            stage.the<PianoScript>().releaseRhythmInstrument();
            stage.pass(0.3);
        }
        CHECK(stage.game().presses.size() == 4);
    }
}

TEST_CASE("without a microphone the child is told, and one that is plugged in is taken") {
    bool claps = false, isMuted = false;
    SUBCASE("notes, until it is pulled out") {}
    SUBCASE("claps, until it is pulled out") { claps = true; }
    SUBCASE("notes, until it is muted") { isMuted = true; }
    Listening stage(claps, std::nullopt);
    const SceneObject& sign = *stage.the<SoundDetection::SoundDetection>().object().child(0);
    CHECK(sign.isActive());
    stage.room.emplace();
    stage.pass(2.5, 0.05);
    CHECK_FALSE(sign.isActive());
    // One piano note serves both modes: its stroke has to count as a single clap too.
    CHECK(stage.hear(MadeSound().rest(0.1).play(MadeSound::Source::Piano, 60, 0.3, -6)).size() == 1);

    // Lasts 1 s but is cut off after 0.3 s, so that a key can be down when the microphone fails.
    // The check on held then demands its release.
    stage.room->make(MadeSound().play(MadeSound::Source::Recorder, 72, 1, -20));
    stage.pass(0.3);
    if (isMuted)
        microphone().room = [](std::span<float> samples) { std::ranges::fill(samples, 0); };
    else
        stage.room.reset();
    // A pulled plug has to show within 0.3 s, while a microphone that delivers zeros is given 3.3
    // s.
    stage.pass(isMuted ? 3.3 : 0.3);
    CHECK(sign.isActive());
    CHECK(stage.game().held == 0);
}

TEST_CASE("a tester's button tints its text too") {
    Stage stage(R"([{"name": "Canvas", "Canvas": {}, "children": [
        {"name": "record", "Box": {}, "Image": {}, "ButtonColorText": {"colors": {"disabled": "#FF0000"}},
         "children": [{"name": "text", "Box": {}, "Label": {"text": "record"}}]}]}])",
                64, 64);
    stage.the<Button>().interactable = false;
    stage.seconds(0.3);
    CHECK(stage.the<Label>().tint == Color{1, 0, 0});
}

TEST_CASE("a recording is transposed and keeps its length, or is slower and keeps its pitch") {
    Stage stage(R"([{"name": "Tape", "AudioSource": {}}])", 64, 64);
    auto& tape = stage.the<AudioSource>();
    tape.clip = MadeSound().play(MadeSound::Source::SteadyVoice, 64, 0.8, -12).clip("E");
    tape.keepsPitch = true;
    // Speed and semitones must not affect each other. At 0.7 the tape stands at 0.35 s after half
    // a second and still sounds as 64; at 1.2 and -3 it stands at 0.6 s, within the clip's 0.8 s,
    // and sounds as 61.
    for (const auto& [semitone, speed] : {std::pair(-5, 1.f), {3, 1}, {12, 1}, {0, 0.7f}, {-3, 1.2f}}) {
        tape.semitone = semitone;
        tape.pitch = speed;
        tape.play();
        stage.seconds(0.5);
        CHECK(tape.time() == doctest::Approx(0.5 * speed).epsilon(0.03));
        std::vector<float> left;
        const AudioClip heard = audio().heard(0.2);
        // The samples of both channels alternate, and the tracker gets one channel, so every
        // second sample is taken.
        for (std::size_t i = 0; i < heard.samples().size(); i += 2) left.push_back(heard.samples()[i]);
        Pitch::PitchTracker tracker;
        tracker.SetSampleRate(Mixer::rate);
        tracker.ProcessBuffer(left);
        CHECK(std::abs(centsBetween(tracker.CurrentPitchRecord().Pitch, hertzOf(64 + semitone))) < 15);
    }
}
