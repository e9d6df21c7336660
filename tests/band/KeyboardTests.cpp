/*
 * Checks the on-screen keyboard and what surrounds it: its range and layout, its answer to MIDI
 * input, the light and colour of its keys, and its part in games and composing. Most tests build a
 * Lesson, a scene whose keyboard reports to a Teacher; they press keys by index or feed in MIDI
 * bytes, let time pass in steps of 0.05 s, and compare what Heard caught with what the Teacher was
 * told. Some changes show only after a frame, so the order of calls and passes matters. The last
 * two tests need no piano and use a plain Stage.
 */
#include "courses/musicians/CharacterScript.h"
#include "engine/midi/MidiIn.h"
#include "engine/ui/Box.h"
#include "instruments/keyboard/PianoScript.h"
#include "instruments/monitors/KelvaroMidiMonitor.h"
#include "tests/Stage.h"
#include "tests/band/Heard.h"
#include "tests/instruments/Bandstand.h"

using namespace engine;
using namespace Kelvaro;

namespace {

/// Stands for a game that wants a G, and for the composer.
struct Teacher : Component, IPianoGame, IPerformPlayer {
    // Read afresh by the getters below, so a test can switch the kind of game between two strokes.
    bool claps = false, isAnyOctave = false;
    // Counts note-ons and note-offs together, so one full stroke adds two.
    int recorded = 0;
    Notes told;  // releases below 0

    bool IsClapGame() const override { return claps; }
    bool IsKaraokeGame() const override { return false; }
    bool isPlayersTurn() const override { return true; }
    bool takesAnyOctave() const override { return isAnyOctave; }
    CharacterScript* mainCharacter() const override { return world().find<CharacterScript>(); }
    int getNextPianoNoteToPlay() override { return 67; }
    std::optional<NoteToPlay> FindNextPianoNoteAsNoteToPlay() override { return NoteToPlay{67}; }
    void notePlayed(int note, float) override { told.push_back(note); }
    void noteReleased(int note, float) override { told.push_back(-note); }

    CharacterScript* selectedCharacter() const override { return mainCharacter(); }
    bool isRecording() const override { return true; }
    void recordNoteOn(int, int) override { ++recorded; }
    void recordNoteOff(int) override { ++recorded; }
};
REGISTER(Teacher);

struct Lesson : Stage {
    // The extra objects are spliced into the scene's JSON array, so a non-empty string has to
    // begin with a comma.
    explicit Lesson(const std::string& more = "")
        : Stage(R"([{"name": "Camera", "Camera": {}}, {"name": "teacher", "Teacher": {}},
                    {"template": "templates/musicians/gondu.json"},
                    {"name": "Canvas", "Canvas": {}, "children": [
                        {"template": "templates/band/Keyboard.json", "PianoScript": {"skillGameManager": "teacher"}}]})" +
                    more + "]",
                64, 36) {
        pass(0.3);
    }

    void pass(double duration) {
        // Taking off 0.05 again and again leaves a rounding error; the small bound keeps that rest
        // from costing an extra frame.
        for (; duration > 1e-9; duration -= 0.05) engine.update(0.05);
    }
    // The index counts semitones from the offset: with the offset at 60, index 7 is note 67. Press
    // and release get a frame each, so a stroke takes 0.1 s.
    void strike(int index) {
        piano.playPianoNote(index);
        pass(0.05);
        piano.stopPianoNote(index);
        pass(0.05);
    }
    // Dereferences the result unchecked, so the note must have a key at the present offset.
    PianoKeyScript& key(int note) { return *piano.GetPianoKeyScriptByPitch(note); }

    PianoScript& piano = the<PianoScript>();
    Teacher& teacher = the<Teacher>();
    Heard heard;
};

SharedUtil::RangeInt rangeOf(int lowest, int highest) { return {false, lowest, highest}; }

}  // namespace

TEST_CASE("the keyboard has 31 keys, shifts by octaves, and can become a small one") {
    Lesson lesson;
    PianoScript& piano = lesson.piano;
    // With the offset at 60 the keys reach from 7 semitones below it to 23 above, 31 in all.
    for (int note = 50; note < 90; ++note) CHECK(piano.isPianoNoteValid(note) == (note >= 53 && note <= 83));
    CHECK(lesson.key(60).object().name == "NoteC1");
    // Both loops take more steps than there is room for: two octaves up from 60 end at 84, and
    // four down from there at 36. The surplus steps must change nothing.
    for (int step = 0; step < 4; ++step) piano.offSetUp();
    CHECK(piano.pianoOffset == 84);
    for (int step = 0; step < 6; ++step) piano.offSetDown();
    CHECK(piano.pianoOffset == 36);
    piano.resetOffset();

    const auto widthOfC = [&] { return lesson.key(60).get<Box>()->area().size.x; };
    const float usualWidth = widthOfC();
    // Done twice, so that anything left over from the first change would spoil the second. The
    // range 60 to 72 fits the small keyboard; 59 lies just below it and brings the usual width
    // back.
    for (int piece = 0; piece < 2; ++piece) {
        piano.adjustOffsetToRange(rangeOf(60, 72));
        lesson.pass(0.05);
        CHECK(widthOfC() > 1.5f * usualWidth);
        piano.adjustOffsetToRange(rangeOf(59, 72));
        lesson.pass(0.05);
        CHECK(widthOfC() == doctest::Approx(usualWidth));
        CHECK(lesson.key(74).object().isActive());
    }
    piano.adjustOffsetToRange(rangeOf(60, 72));
    // The second number decides: 60 with 2 takes hits, 62 with 0 does not.
    piano.enabledUsedNotes({{60, 2}, {62, 0}});
    lesson.pass(0.05);
    CHECK_FALSE(lesson.key(74).object().isActive());
    // From 60 to 72 there are eight white keys. Sharing 1920 they get 240 each, above the 213 or
    // so that nine would get.
    CHECK(lesson.key(60).get<Box>()->area().size.x > 1920 / 9.f);
    CHECK((lesson.key(60).get<Image>()->takesHits && !lesson.key(62).get<Image>()->takesHits));
    piano.setPianoState(PianoScript::PianoState::Disabled);
    CHECK_FALSE(lesson.key(60).get<Image>()->takesHits);

    piano.enablePianoNote(62);
    // Here the numbers work the other way: 60 with 1 is disabled, while 62 with 0 keeps the state
    // it was just given.
    piano.disableUsedNotes({{60, 1}, {62, 0}});
    CHECK(lesson.key(60).GetKeyState() == PianoKeyScript::KeyState::Disabled);
    CHECK(lesson.key(62).GetKeyState() == PianoKeyScript::KeyState::Enabled);
    piano.adjustOffsetToRangeNew(rangeOf(40, 50));
    CHECK(piano.pianoOffset == 60);
    // A single step, not an octave: the lowest note was 53, and now 52 is valid too.
    piano.moveOffset(-1);
    CHECK(piano.isPianoNoteValid(52));
}

TEST_CASE("a MIDI keyboard plays, and no note is left hanging") {
    Lesson lesson;
    lesson.piano.offSetDown();
    // Status 0x93 is a note-on for the fourth channel. With velocity 0 a note-on means note-off in
    // MIDI, which is how keyUp releases.
    const std::uint8_t keyDown[]{0x93, 64, 20}, keyUp[]{0x93, 64, 0};
    lesson.the<MidiIn>().receive(keyDown);
    lesson.pass(0.05);
    CHECK(lesson.heard.held == std::set{std::pair{0, 64}});
    // The keys now count from 48, so note 64 is key 16. The pitch that sounds isn't shifted by the
    // offset.
    CHECK(lesson.piano.getPianoKeyByNoteNr(16)->isPressed());
    // Each subcase runs the test anew with the note held. Here 64 belongs to another key by the
    // time its release comes, and the release must still end it.
    SUBCASE("the octave changes meanwhile") {
        lesson.piano.offSetUp();
        lesson.the<MidiIn>().receive(keyUp);
    }
    SUBCASE("the cable is pulled") { lesson.the<MidiIn>().releaseKeys(); }
    SUBCASE("the focus is lost") { lesson.engine.setFocus(false); }
    SUBCASE("the scene changes") { lesson.open("[]"); }
    lesson.pass(0.05);
    CHECK(lesson.heard.held.empty());
}

TEST_CASE("a key is lit by ids, comes up by itself, and tells by its colour how long it was held") {
    Lesson lesson;
    PianoKeyScript& key = lesson.key(60);
    key.SetHighlight(true, 1);
    key.SetHighlight(true, 2);
    CHECK_FALSE(key.highlighted());
    // The light comes with a later frame, but goes out within the call, even while id 2 is still
    // registered.
    lesson.frames(2);
    CHECK(key.highlighted());
    key.SetHighlight(false, 1);
    CHECK((!key.highlighted() && key.HasHighlightID(2)));

    key.setPressed(true);
    lesson.pass(1.5);
    // Pressing a held key again doesn't restart its clock, so it reads 1500 ms. The key then comes
    // up before 2.1 s have passed, with no release.
    key.setPressed(true);
    CHECK(key.pressDurationMs() == doctest::Approx(1500));
    lesson.pass(0.6);
    CHECK_FALSE(key.isPressed());

    // At 95 of 100 a wrong note is red and a correct one green. Half way the green is only about
    // 0.78.
    CHECK(key.ColorByPressDuration(95, 100) == Color{1, 0, 0, 1});
    key.isCorrectNote = true;
    CHECK(key.ColorByPressDuration(95, 100) == Color{0, 1, 0, 1});
    CHECK(key.ColorByPressDuration(50, 100).g == doctest::Approx(0.78).epsilon(0.01));
    CHECK(key.ColorByPressDuration(120, 100).r == doctest::Approx(0.1));

    key.setCorrectNoteDuration(400);
    key.setPressed(true);
    lesson.pass(0.1);
    key.UpdatePianoSkillGame();
    // Held for 100 ms of 400, so a quarter is filled.
    CHECK(key.get<Image>()->fillAmount == doctest::Approx(0.25));
}

TEST_CASE("the keyboard serves a game or the composer") {
    Lesson lesson;
    PianoScript& piano = lesson.piano;
    piano.pianoSkillGame = true;
    SUBCASE("a second key sounds, but doesn't count") {
        piano.playPianoNote(7);
        // The first key is still down, so 60 sounds without being reported or shown as pressed.
        piano.playPianoNote(0);
        CHECK(lesson.heard.take() == Notes{67, 60});
        CHECK(lesson.teacher.told == Notes{67});
        CHECK((lesson.key(67).isCorrectNote && !lesson.key(60).isPressed()));
    }
    SUBCASE("a drum or a clap stands for the note that is wanted") {
        piano.showRhythmInstrument();
        // Index 0 would be 60, but the drum sounds the wanted 67. The clap sounds 39, and the game
        // is told 67 for both.
        lesson.strike(0);
        lesson.pass(0.1);
        lesson.teacher.claps = true;
        lesson.strike(0);
        CHECK(lesson.heard.take() == Notes{67, 39});
        CHECK(lesson.teacher.told == Notes{67, -67, 67, -67});
        CHECK(lesson.object("drum").isActive());
    }
    SUBCASE("a bounce and the other hand's octave sound, and are one stroke with it") {
        lesson.teacher.isAnyOctave = true;
        piano.allowPianoGameMultiplePresses = true;
        lesson.strike(7);
        // The first stroke began 0.1 s ago, so this one sounds but isn't told, and neither is 55,
        // an octave lower. The microphone's press makes no sound, and its age puts it on the first
        // stroke.
        piano.playPianoNote(7);
        CHECK(lesson.key(67).isCorrectNote);
        piano.playPianoNote(-5);
        piano.playPianoNote(7, /*midiOut=*/false, {KeyPress::By::Microphone, /*age=*/0.1});
        CHECK(lesson.heard.take() == Notes{67, 67, 55});
        CHECK(lesson.teacher.told == Notes{67, -67});
        lesson.pass(0.1);
        piano.playPianoNote(7);
        CHECK(lesson.teacher.told.back() == 67);
        // An age of 0.2 s reaches back to the very first stroke, so the Teacher's list stays at
        // three: 67, -67, 67.
        piano.playPianoNote(7, /*midiOut=*/false, {KeyPress::By::Microphone, /*age=*/0.2});
        CHECK(lesson.teacher.told.size() == 3);
    }
    SUBCASE("the composer's musician plays on its channel, and is told how long") {
        piano.kelvaroPerform = true;
        piano.kelvaroPerformPlayer = &lesson.teacher;
        lesson.strike(0);
        lesson.the<CharacterScript>().changeToInstrument(KelvaroCharacterInstruments::Drums, false);
        lesson.strike(0);
        CHECK(
            (lesson.heard.notes.at(0).channel == 3 && lesson.heard.notes.at(1).channel == percussionChannel));
        CHECK(lesson.teacher.recorded == 4);
        CHECK(lesson.heard.held.empty());
    }
}

TEST_CASE("a tune lights its keys as it is heard, and the child plays it again") {
    Lesson lesson(
        R"(, {"name": "wrong", "active": false}, {"name": "praise", "active": false}, {"name": "arrow", "active": false},
        {"name": "game", "PianoGameData": {}, "KelvaroMidiMonitor": {"onboardingQuorvanManager": "teacher", "pianoScript": "keyboard",
         "midiSeqKaraokeScript": "gondu/song", "notesPlayedList": [60, 62], "wrongSound": "wrong", "correctSound": "praise",
         "helperArrowPiano": "arrow", "rawMessage": false, "command": false, "channel": false}})");
    auto& player = lesson.the<MidiSeqKaraokeScript>();
    // At 480 ticks to the quarter and MIDI's default tempo, 60 lasts half a second and 62 about
    // 0.02 s.
    player.Initialize(MidiFile{480,
                               {{MidiEvent::noteOn(0, 1, 60, 90), MidiEvent::noteOff(480, 1, 60),
                                 MidiEvent::noteOn(480, 1, 62, 90), MidiEvent::noteOff(500, 1, 62)}}}
                          .write());
    lesson.pass(0.3);
    player.Play();
    lesson.pass(0.05);
    // The note has been played but is not heard yet, so its key is still dark.
    CHECK_FALSE(lesson.key(60).highlighted());
    lesson.pass(0.05);
    CHECK(lesson.key(60).highlighted());
    lesson.pass(1);
    CHECK_FALSE(lesson.object("wrong").isActive());

    lesson.strike(2);
    CHECK((lesson.object("wrong").isActive() && lesson.object("arrow").isActive() &&
           lesson.key(60).highlighted()));
    lesson.strike(0);
    CHECK_FALSE(lesson.object("praise").isActive());
    // Hidden by hand, so that it would show again if the repeated 60 were judged against the 62
    // now due.
    lesson.object("wrong").hide();
    lesson.strike(0);  // it bounces
    CHECK_FALSE(lesson.object("wrong").isActive());
    lesson.strike(2);
    CHECK(lesson.object("praise").isActive());
    CHECK(lesson.piano.pianoState() == PianoScript::PianoState::Disabled);
}

TEST_CASE("the fingerboard has a place for each note of its chords, and a list without keyboards says so") {
    Stage stage(R"([{"template": "templates/band/Fingerboard.json"}, {"name": "none"}, {"name": "list"},
        {"name": "view", "KeyboardSelectionView": {"screenNoneFound": "none", "screenSelect": "list", "inputParent": "list"}}])",
                64, 64);
    using enum GuitarChord::chordName;
    // A place is lit when its colour isn't fully transparent, so the places are cleared before
    // each chord, or the counts would add up.
    const auto isLit = [](const GuitarNote* place) { return place->get<Drawable>()->color.a > 0; };
    for (const auto chord : {E, F, FS, G, GS}) {
        stage.the<GuitarNoteHighlighter>().clearNotes();
        stage.the<GuitarNoteHighlighter>().ShowChord(chord);
        CHECK(std::ranges::count_if(world().findAll<GuitarNote>(), isLit) == 6);
    }
    stage.the<GuitarNoteHighlighter>().clearNotes();
    stage.the<GuitarNoteHighlighter>().ShowNote(GuitarNote::notes::E);
    // Heights count semitones from an E, so multiples of 12 are the E's of every octave.
    for (const GuitarNote* place : world().findAll<GuitarNote>())
        CHECK(isLit(place) == (int(place->height) % 12 == 0));
    stage.object("view").send("RefreshInputs");
    CHECK((stage.object("none").isActive() && !stage.object("list").isActive()));
}

TEST_CASE("the output is tried with a note that rings on") {
    Stage stage(R"([{"name": "try", "MidiOutTest": {}}])", 64, 64);
    Heard heard;
    stage.object("try").send("PlayNote");
    stage.object("try").send("PlayNote");
    CHECK(heard.take() == Notes{60, 60});
    // Both taps give the same channel and note, which make one entry, and nothing releases it.
    CHECK(heard.held.size() == 1);
}
