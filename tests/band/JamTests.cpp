/*
 * Plays the jam, the keyboard and the pads by touch and judges them by the notes that reach the
 * output. A Gig opens a scene and listens from before it opens; tests then drag instruments to
 * musicians or hold keys, clear the record with take(), let time pass and compare programs and
 * note numbers.
 */
#include <doctest/doctest.h>

#include "app/GameManagerScript.h"
#include "courses/jam/JamManagerScript.h"
#include "courses/jam/JamTapController.h"
#include "engine/core/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Graphics.h"
#include "engine/input/Collider.h"
#include "instruments/monitors/GuitarNoteHighlighter.h"
#include "playerdata/UserManagerScript.h"
#include "tests/Sound.h"
#include "tests/band/Heard.h"
#include "tests/play.h"

using namespace engine;
using namespace Kelvaro;

namespace {

struct Gig : Play {
    explicit Gig(const std::string& scene, int framesPerSecond = 20)
        : Play({.width = 640, .height = 360, .drawsEveryFrame = false, .framesPerSecond = framesPerSecond}) {
        use(Hand::Touch);
        open(scene);
        wait(1);
    }

    // Connected before the constructor's body opens the scene, so notes that a scene plays by
    // itself are caught too.
    Heard heard;
};

}  // namespace

TEST_CASE("in the jam each instrument brings in its part, in time with the others") {
    const struct {
        const char* scene;
        std::vector<std::pair<const char*, int>> instruments;  // and their programs
    } jams[]{
        {"JamScene1",
         {{"Standard", 128},
          {"Marimba", 12},
          {"ElectricBassPick", 34},
          {"AcousticGuitarNylon", 24},
          {"Trumpet", 56},
          {"Flute", 73}}},
        {"JamScene2",
         {{"Standard", 128},
          {"Banjo", 105},
          {"Tuba", 58},
          {"AcousticGrandPiano", 0},
          {"Violin", 40},
          {"Clarinet", 71}}},
    };
    const char* musicians[]{"wobbin", "zorbek", "pirla", "gondu"};
    // A sixteenth at 80 beats a minute: 60 / 80 / 4 = 0.1875 seconds.
    constexpr double sixteenth = 60. / 80 / 4;
    for (const auto& [scene, instruments] : jams) {
        Gig jam(scene);
        CHECK(jam.heard.notes.empty());
        int playing[]{-1, -1, -1, -1};
        std::optional<double> first;
        for (std::size_t turn = 0; turn < instruments.size(); ++turn) {
            INFO(std::string(instruments[turn].first));
            jam.drag(std::string("plate/") + instruments[turn].first, musicians[turn % 4]);
            // The fifth instrument goes to the first musician again and replaces what was there:
            // in JamScene1 program 56 takes the place of 128.
            playing[turn % 4] = instruments[turn].second;
            jam.heard.take();
            jam.wait(2);
            // Takes only the places filled so far, so no -1 gets into the expected set.
            std::set<int> expected(playing, playing + std::min<std::size_t>(turn + 1, 4));
            REQUIRE(jam.heard.programs() == expected);
            CHECK(Sound(1).decibels() > -45);
            if (!first) first = jam.heard.notes.front().at;
            for (const auto& note : jam.heard.notes)
                CHECK(std::abs(std::remainder(note.at - *first, sixteenth)) < 0.001);
        }
    }
}

TEST_CASE("a thumb that rests anywhere leaves the instruments to the other hand") {
    // An empty spot, an instrument and a musician. With the thumb on the trumpet, only the flute
    // may sound.
    for (const char* resting : {"@10,180", "plate/Trumpet", "wobbin"}) {
        CAPTURE(resting);
        Gig jam("JamScene1");
        jam.hold(1, resting);
        jam.drag("plate/Flute", "pirla");
        jam.wait(2);
        CHECK(jam.heard.programs() == std::set{73});
        jam.release(1);
    }
}

TEST_CASE("an instrument that is held by its rim lands where its picture lies") {
    Gig jam("JamScene1");
    const Rect flute = jam.placeOf("plate/Flute");
    const Vec2 upwards(0, 0.4f * flute.size.y);
    const Bounds pirla = world().findByName("pirla")->get<BoxCollider>()->worldBounds();
    const Vec2 head = graphics().mainCamera()->toScreen(pirla.center + Vec3(0, pirla.extents.y, 0));
    jam.hold(1, jam.placeName(flute.center() + upwards));
    // The finger holds the flute 0.4 of its height above the centre and stops 0.2 above the
    // musician's box. The picture's centre then lies 0.2 below the top of the box, so the flute
    // lands although the finger is outside.
    jam.move(1, head + upwards / 2.f);
    jam.release(1);
    jam.wait(2);
    CHECK(jam.heard.programs() == std::set{73});
}

TEST_CASE("a level may have single instruments play louder") {
    Gig jam("JamScene1");
    GameManagerScript::instance->visit(
        {.kelvaroLevel = assets().content<KelvaroLevelSO>("courses/Listening/Instruments1.json")});
    const auto& pirla = *world().findAll<CharacterScript>().at(2);
    jam.drag("plate/Trumpet", "pirla");
    CHECK(pirla.adjustInstrumentVolume == 8);
    jam.drag("plate/Flute", "pirla");
    // The adjustment belongs to the instrument, so the next one must not inherit it.
    CHECK(pirla.adjustInstrumentVolume == 0);
}

TEST_CASE("taps bring the jam's tempo round, and far too many make the band begin again") {
    Gig jam("JamScene1", 30);
    jam.drag("plate/Marimba", "pirla");
    auto& taps = *world().find<JamTapController>();
    const auto& player = *world().findAll<MidiSeqKaraokeScript>().at(2);
    Notes tempos;
    // Pairs of taps without time between them ask for a very fast tempo, yet the song follows in
    // shrinking steps of 26, 22 and 18.
    for (int tap = 0; tap < 4; ++tap) {
        taps.UserTapped();
        taps.UserTapped();
        jam.wait(0.5);
        tempos.push_back(int(player.tempo));
    }
    CHECK(tempos == Notes{80, 106, 128, 146});
    while (taps.tempo <= 240) jam.tap("tempo");
    CHECK(player.time < 0.5);
    jam.heard.take();
    jam.wait(1);
    CHECK(jam.heard.programs() == std::set{12});
    // The pause comes after the check, so it works on the next tap: the second comes a second
    // later, the third six. Single taps so far apart must leave the tempo near 80.
    for (const double pause : {1., 6., 0.}) {
        jam.tap("tempo");
        CHECK(std::abs(player.tempo - 80) < 10);  // the song's own
        jam.wait(pause);
    }
}

TEST_CASE("the jam ends with its panel, can be played again, and opens the next level when it is left") {
    Gig jam("JamScene2", 10);
    GameManagerScript& game = *GameManagerScript::instance;
    game.visit({.selectedMapName = "Map_Food",
                .mapScene = "Map_Food",
                .kelvaroLevel = assets().content<KelvaroLevelSO>("courses/Jam/Jam2.json"),
                .selectedSkillGametype = SharedUtil::LevelTypeEnum::typeJam});
    const auto playFast = [&] {
        // Set anew in each round, at ten times the speed. The loop then waits up to seven seconds
        // for the end panel.
        for (auto* player : world().findAll<MidiSeqKaraokeScript>()) player->speed = 10;
        jam.heard.take();
        for (int i = 0; i < 70 && !world().find<EndJam>(); ++i) jam.wait(0.1);
        jam.see("Moonlight Jam");
        jam.missing("hint");
        return world().find<EndJam>()->get<AudioSource>()->isPlaying();  // "What a great band!"
    };
    CHECK_FALSE(playFast());  // while nobody plays
    jam.tap("again");
    jam.see("hint");
    jam.drag("plate/Banjo", "gondu");
    // The banjo isn't dragged again for the second round, so playing again has to keep the band as
    // it was.
    for (int round = 0; round < 2; ++round) {
        CHECK(playFast());
        CHECK(jam.heard.programs() == std::set{105});
        if (round == 0) jam.tap("again");
    }
    jam.tap("done");
    jam.wait(1);
    CHECK(userManager().pdata().GetTopLevelNr("Map_Food") == 1);
}

TEST_CASE("ten fingers at once and a slide across the keys all sound, and end") {
    Gig jam("JamScene1");
    const char* keys[]{"C1", "D1", "E1", "F1", "G1", "A1", "B1", "C2", "D2", "E2"};
    const auto lowOn = [&](const std::string& key) {
        const Rect place = jam.placeOf("Note" + key);
        // A point a tenth above the key's lower edge, halfway across.
        return place.min + place.size * Vec2(0.5f, 0.1f);
    };
    for (int finger = 1; finger <= 10; ++finger) jam.hold(finger, std::string("Note") + keys[finger - 1]);
    CHECK(jam.heard.held.size() == 10);
    for (int finger = 10; finger > 1; --finger) jam.release(finger);
    CHECK(jam.heard.take() == Notes{60, 62, 64, 65, 67, 69, 71, 72, 74, 76});

    // The first finger still holds C1, so moving within that key sounds nothing new and only D, E
    // and F follow.
    for (const char* key : {"C1", "D1", "E1", "F1"}) jam.move(1, lowOn(key));
    CHECK(jam.heard.take() == Notes{62, 64, 65});
    CHECK(jam.heard.held.size() == 1);
    // A second finger on a held key strikes it again, and once both are lifted nothing may go on
    // sounding.
    jam.hold(2, "NoteF1");  // where the first one rests
    jam.release(2);
    CHECK(jam.heard.take() == Notes{65});
    jam.release(1);
    CHECK(jam.heard.held.empty());
}

TEST_CASE("pads play notes and chords on the musician's guitar, and light the fingerboard") {
    Gig dj("DJ Main");
    const auto isAnyLit = [] {
        return std::ranges::any_of(world().findAll<GuitarNote>(),
                                   [](auto* place) { return place->template get<Drawable>()->color.a > 0; });
    };
    dj.hold(1, "note11");
    CHECK(dj.heard.programs() == std::set{24});
    CHECK(isAnyLit());
    // Switches the pads while a note sounds; letting go afterwards still has to end that note and
    // its light.
    dj.tap("chords");  // while a note is held
    dj.release(1);
    dj.tap("chord10");
    dj.see("chordName");
    CHECK(world().findByName("chordName")->get<Label>()->text == "Cmaj11");
    // The single note 71 comes first, then the six notes of the chord.
    CHECK(dj.heard.take() == Notes{71, 60, 64, 67, 71, 74, 77});
    CHECK((dj.heard.held.empty() && !isAnyLit()));
}

TEST_CASE("the band's screens survive a tap on everything") {
    for (const char* scene : {"JamScene1", "DJ Main"}) {
        Gig gig(scene, 10);
        // Clears what opening the scene logged, so that only errors from the taps count.
        takeLogLines();
        gig.tapEverything({"home"});
        for (const LogLine& line : takeLogLines()) CHECK_MESSAGE(line.level != LogLevel::Error, line.text);
        CHECK(gig.heard.held.empty());
    }
}
