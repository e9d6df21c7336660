/*
 * Checks the musicians: what they hold, which track of a song they let through, how their hands
 * move with it, and how costumes, the map band and the MIDI devices behave. Most tests stage a
 * Rehearsal with two musicians and a list of items. A song goes to the player and an instrument to
 * a musician, then time runs in steps of 0.01 s. Results are read from the notes in Heard, from
 * the animation that plays in the rig, or from the sound itself.
 */
#include <fmt/format.h>

#include "courses/musicians/CharacterScript.h"
#include "courses/musicians/GameHelper.h"
#include "courses/musicians/ItemScript.h"
#include "courses/musicians/MapBand.h"
#include "engine/core/Log.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/midi/MidiOutDevices.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "tests/Sound.h"
#include "tests/Stage.h"
#include "tests/band/Heard.h"
#include "tests/instruments/Bandstand.h"

using namespace engine;
using namespace Kelvaro;
using Instrument = KelvaroCharacterInstruments;

namespace {

/// Wobbin and Pirla, and a list of items; nothing is drawn.
struct Rehearsal : Stage {
    // The order of the items matters, since tests name them by index: 0 is the trumpet, 1 the kit,
    // 2 the snare. A non-empty addition begins with a comma, as it continues the array.
    explicit Rehearsal(const std::string& more = "")
        : Stage(
              R"([{"template": "templates/musicians/wobbin.json"}, {"template": "templates/musicians/pirla.json"},
                    {"name": "items", "children": [{"template": "templates/musicians/items/Trumpet.json"},
                                                   {"template": "templates/musicians/items/Standard.json"},
                                                   {"template": "templates/musicians/items/snare.json"}]})" +
                  more + "]",
              64, 64) {
        pass(0.05);
    }

    void pass(double duration) {
        for (; duration > 1e-9; duration -= 0.01) engine.update(0.01);
    }
    // Names the animation that plays in a layer: the bare instrument while the hands rest, such as
    // Violin, and Violin-1 while they strum.
    std::string hands(int layer = 0) {
        return wobbin.childRigController->IKAnimator->get<Animator>()->current(layer);
    }

    // Both musicians have this component; wobbin stands first in the scene.
    CharacterScript& wobbin = the<CharacterScript>();
    MidiSeqKaraokeScript& player = *wobbin.midiSeqKaraokeScript();
    const std::shared_ptr<MidiSong> song = MidiSong::load("songs/jam/sunny-side.mid.bytes");
    Heard heard;
};

struct OneMark : Component, INotePauses {
    int marked = 5;  // the second note on of the scale
    bool takePauseBefore(int trackNr, int eventNr) override {
        // The exchange runs only when track and event match, and replaces the mark by -1. When the
        // song continues, the same event therefore passes instead of pausing it again.
        return trackNr == 1 && eventNr == marked && std::exchange(marked, -1);
    }
    bool takePauseAfter(int, int) override { return false; }
};
REGISTER(OneMark);

}  // namespace

TEST_CASE("every mascot holds, plays and keeps hold of every instrument, in the world and on a canvas") {
    for (const std::string folder : {"", "canvas/"})
        for (const char* mascot : {"wobbin", "zorbek", "pirla", "gondu"}) {
            // Doubled braces are how fmt writes a single one; the plain pairs take folder and
            // mascot.
            Stage stage(fmt::format(R"([{{"template": "templates/musicians/{}{}.json"}}])", folder, mascot),
                        64, 64);
            auto& musician = stage.the<CharacterScript>();
            // Empties the log, so that the check at the end sees the lines of the playing and not
            // those of the loading.
            takeLogLines();
            for (int number = 1; number <= int(Instrument::Standard); ++number) {
                if (Instrument(number) == Instrument::percussion) continue;
                musician.changeToInstrument(Instrument(number), false);
                musician.strumInstrument(42);
                stage.engine.update(0.05);
                musician.childRigController->PlayVictory();
                stage.engine.update(0.05);
                // Joins the names of everything shown in the hands, so an item left visible fails
                // the check just as a missing one does. Number 23 shows the item of number 20.
                std::string shown;
                for (const auto& held : stage.object("held").children())
                    shown += held->isActive() ? held->name : "";
                CHECK(shown == EnumNames<Instrument>::of(Instrument(number == 23 ? 20 : number)));
            }
            auto& rig = *musician.childRigController;
            rig.PlayLose(), rig.RightAnswer(), rig.WrongAnswer();
            rig.playExtraAnimationJump(), rig.playExtraAnimationCelebration();
            stage.engine.update(0.05);
            for (const LogLine& line : takeLogLines()) CHECK_MESSAGE(line.level == LogLevel::Info, line.text);
        }
}

TEST_CASE("a musician plays its instrument's track alone, and lets go of the one before") {
    Rehearsal band;
    band.player.Initialize(band.song);
    band.player.Play();
    band.wobbin.changeToInstrument(Instrument::Flute, false);
    band.pass(1);
    // Program 73, counted from 0, is the flute of General MIDI. That it stands alone shows that no
    // other track was let through.
    CHECK(band.heard.programs() == std::set{73});
    CHECK(band.wobbin.currentActiveInstrument == 5);
    band.wobbin.changeToInstrument(Instrument::Tuba, false);  // which the song lacks
    // Gives the flute's last notes time to die away, since the next check measures the sound and
    // not the notes.
    band.pass(1.2);
    CHECK(Sound(0.1).peak() < 0.001f);

    // Drops the flute's notes, so that the loop below judges those of the snare, item 2, alone.
    band.heard.take();
    Util::GameHelper::changeToInstrumentGraphics({2}, band.object("items"));
    band.pass(1);
    CHECK(std::set(band.heard.held.begin(), band.heard.held.end()).contains({percussionChannel, 38}));
    for (int note : band.heard.take()) CHECK(note == 38);
    // Items 0 and 1 belong to tracks 1 and 6. The list has no item 7, which gives -1.
    CHECK(Util::GameHelper::InstrumentListNrToTrackNr(band.player, {0, 1, 7}, 0, band.object("items")) ==
          Notes{1, 6, -1});

    // The change to item 0 waits for the given function to say yes, at four beats. After 1.3 s the
    // musician still holds the snare, while the metronome is on and track 0 is open.
    band.wobbin.run(Util::GameHelper::changeMidiInstrumentsAfterDelay(
        {&band.wobbin}, {0}, &band.object("items"), [](int beats) { return beats == 4; }));
    band.pass(1.3);
    CHECK((band.player.metronome && !band.player.muteTrack[0] &&
           band.wobbin.currentActiveInstrumentName == Instrument::snare));
}

TEST_CASE("a musician who was hidden comes back with its instrument") {
    Rehearsal band;
    band.wobbin.changeToInstrument(Instrument::Violin, false);
    band.pass(0.1);
    // Hidden first as a whole, then by the rig alone. Either way the animation must return to the
    // violin without a new call to changeToInstrument.
    for (SceneObject* hidden : {&band.wobbin.object(), band.wobbin.childRig.get()}) {
        hidden->hide();
        band.pass(0.1);
        hidden->show();
        band.pass(0.1);
        CHECK(band.hands() == "Violin");
    }
}

TEST_CASE("a musician shifts and balances its notes, strums as they are heard, and waits at a mark") {
    Rehearsal band;
    band.player.Initialize(scaleSong().write());
    band.wobbin.changeInstrument(1, Instrument::Violin, false);
    // Twelve semitones lift the scale by an octave, so it begins at 72. With the volume raised by
    // 40 the velocity arrives at 127, the highest MIDI has.
    band.wobbin.adjustInstrumentNotes = 12;
    band.wobbin.adjustInstrumentVolume = 40;
    band.pass(0.3);

    SUBCASE("as it is heard") {
        band.player.Play();
        // Notes are heard a little after they are played: at 0.06 s the hands still rest, at 0.08
        // s they strum. Hands that moved at once would run ahead of the sound.
        band.pass(0.06);
        CHECK(band.hands() == "Violin");
        band.pass(0.02);
        CHECK(band.hands() == "Violin-1");
        CHECK(band.heard.notes.at(0).velocity == 127);
        // Eight notes half a second apart take 4 s; the rest lets the last one end.
        band.pass(4.2);
        CHECK(band.heard.take() == Notes{72, 74, 76, 77, 79, 81, 83, 84});
        CHECK(band.heard.held.empty());
    }
    SUBCASE("selected, it leaves the playing to the child, except in a piano game") {
        band.wobbin.characterIsSelected = true;
        band.player.Play();
        band.pass(0.7);
        CHECK(band.object("selected").isActive());
        // The notes at 0 and 0.5 s were left to the child and are not heard. From 0.7 s on the
        // musician plays, and until 1.2 s that is one note, the 76 at 1 s.
        band.wobbin.pianoSkillGame = true;
        band.pass(0.5);
        CHECK(band.heard.take() == Notes{76});
        CHECK(band.wobbin.pianoSkillGameNotesPlayedByInstructor == 1);
    }
    SUBCASE("a mark pauses once") {
        band.wobbin.notationController = &band.wobbin.object().add<OneMark>();
        // The marks have an effect through this switch: the song then stops before its second
        // note, and after Continue 74 follows.
        band.player.usePauseOnNote = true;
        band.player.Play();
        band.pass(1);
        CHECK(band.heard.take() == Notes{72});
        band.player.Continue();
        band.pass(0.2);
        CHECK(band.heard.take() == Notes{74});
    }
}

TEST_CASE("at the kit each hand goes to its drum, and a level can point out one of them") {
    Rehearsal band;
    band.wobbin.changeCharacterObject(band.object("Standard"));
    // All three strokes fall into one frame and none displaces another, because each has a layer
    // of its own: 42 the first, 49 the second, 36 the third.
    for (int note : {36, 42, 49}) band.wobbin.strumInstrument(note);
    band.pass(0.02);
    CHECK(band.hands(1) + " " + band.hands(2) + " " + band.hands(3) == "hihatclosed crash bassdrum");
    // Note 38 is the snare, which stays fully opaque while the tom fades to less than a fifth.
    band.player.overridePercussionNote = 38;
    band.wobbin.highlightSVGInstrument();
    CHECK(band.object("drums_snare").get<Drawable>()->color.a == 1);
    CHECK(band.object("drums_tom").get<Drawable>()->color.a < 0.2f);
}

TEST_CASE("a musician's single note ends in its time, or with the musician") {
    Rehearsal band;
    // This note is held at 0.3 s and gone at 0.6 s, while the 64 below, with its 5 s, is still
    // there.
    band.wobbin.playNoteForDurationAfterDelay(60, 90, 2, 0.5f, 0.2f);
    band.wobbin.playNoteForDuration(64, 90, 2, 5);
    band.pass(0.3);
    CHECK(band.heard.held.size() == 2);
    band.pass(0.3);
    CHECK(band.heard.held.size() == 1);
    // No frame passes before the check, so hiding the musician must itself release the 64, or it
    // would ring on.
    band.wobbin.object().hide();
    CHECK(band.heard.held.empty());
}

TEST_CASE("a figure of layers takes an item's pictures, and flip books leaf through theirs") {
    const std::string pictures = R"(["pictures/ui/star.svg", "pictures/ui/coin.svg", "pictures/ui/key.svg"])";
    Stage stage(R"([{"name": "figure", "Character": {"hat": "hat", "body": "clothes"}, "children": [
            {"name": "monster", "MonsterController": {}}, {"name": "hat", "SpriteRenderer": {}},
            {"name": "clothes", "SpriteRenderer": {}, "AtlasAnimationScript": {"playAnimationBackwardAfterEachPass": true}}]},
        {"name": "cap", "ItemScript": {"isACostume": true, "frontSprite": "pictures/menu/crown.svg"}},
        {"name": "coat", "ItemScript": {"isACostume": true, "sprite": "pictures/ui/coin.svg", "spriteAtlas": )" +
                    pictures + R"(}},
        {"name": "book", "Box": {}, "Image": {}, "AtlasCanvasScript": {"loopAnimation": false, "oneShotAnimation": true,
                                                                       "spriteAtlas": )" +
                    pictures + "}}]",
                64, 64);
    auto& figure = stage.the<Character>();
    // While locked, the figure refuses the cap and its hat stays without a picture.
    figure.lockCostume = true;
    figure.changeCharacterObject(stage.object("cap"));
    CHECK_FALSE(stage.object("hat").get<SpriteRenderer>()->picture);
    figure.lockCostume = false;
    stage.engine.update(0.01);
    figure.changeCharacterObject(stage.object("coat"));
    // The cap comes right after the coat and changes the hat alone; the clothes keep the coat's
    // pictures, as the loop shows.
    figure.changeCharacterObject(stage.object("cap"));
    CHECK(stage.object("hat").get<SpriteRenderer>()->picture->name() == "crown");
    std::string seen;
    for (int frame = 0; frame < 6; ++frame) {
        seen += stage.object("clothes").get<SpriteRenderer>()->picture->name() + " ";
        stage.engine.update(0.04);
    }
    // The pictures run by name, coin, key, star, and not as listed. On the way back key follows
    // star at once, so neither end is shown twice in a row.
    CHECK(seen == "coin key star key coin key ");
    // The book runs through once and rests on star, the last by name.
    CHECK(stage.the<Image>().picture->name() == "star");
}

TEST_CASE("on a map the musicians take up the song's first instruments, and only those are heard") {
    Rehearsal band;
    // Declared after the stage, so it is destroyed first, while the musicians are still there.
    MapBand map;
    CHECK_FALSE(map.start(nullptr));
    REQUIRE(map.start(band.song));
    // At four times the speed, 2.5 s cover ten seconds of the song.
    band.player.speed = 4;
    band.pass(2.5);
    CHECK(band.object("pirla").get<CharacterScript>()->currentActiveInstrumentName ==
          Instrument::AcousticGuitarNylon);
    CHECK(band.heard.programs() == std::set{24, 56});
    map.setMuted(true);
    // Muting must release the held notes within the call, as no frame lies between.
    CHECK(band.heard.held.empty());
    band.heard.take();
    band.pass(0.5);
    CHECK(band.heard.notes.empty());
    map.setMuted(false);
    band.pass(1);
    CHECK(band.heard.programs() == std::set{24, 56});
}

TEST_CASE("devices get each message as it is heard, programs for karaoke among them") {
    Rehearsal band(R"(, {"name": "out", "MidiOutDevices": {},
                         "ChangeKaraokeInstrumentScript": {"instrumentNrToChangeToArray": [7, 9]}})");
    Notes sent;
    // The first data byte is the note in a note-on and the program in a program change, so one
    // list shows the order of both.
    const int listener = band.the<MidiOutDevices>().onSend.connect(
        [&](ShortMessage message, const auto&) { sent.push_back(message.data1); });
    midi().out.noteOn(60, 90, 1);
    // Played second but sent first: atOnce doesn't wait until the sound is heard, as the 60 before
    // it does.
    midi().out.noteOn(62, 90, 0, MidiOut::atOnce);
    band.pass(0.05);
    CHECK(sent == Notes{62});
    band.pass(5.2);
    CHECK(sent == Notes{62, 60, 7, 9});
    // The listener refers to the local list, which is destroyed before the band, so it has to be
    // taken off here.
    band.the<MidiOutDevices>().onSend.disconnect(listener);
}

TEST_CASE("a button tries whether MIDI is heard, by a note that stays") {
    Rehearsal band(R"(, {"name": "try", "MidiOutTest": {}, "Button": {"onClick": "MidiOutTest.PlayNote"}})");
    band.heard.take();
    for (int tap = 0; tap < 2; ++tap) band.the<Button>().onClick();
    CHECK(band.heard.take() == Notes{60, 60});
    band.pass(2);
    // Two seconds later the note is still held; both taps share one entry, as channel and note are
    // the same.
    CHECK(band.heard.held == std::set<std::pair<int, int>>{{0, 60}});
}
