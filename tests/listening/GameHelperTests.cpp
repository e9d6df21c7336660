/*
 * Exercises the helpers that the games share: random picks, option buttons, instrument lookup,
 * MIDI tracks and volumes, bounds and line drawing. Some are plain calls with known results, while
 * others need a Stage for their objects or a Bandstand whose player has a song loaded. Picks are
 * random, so they are drawn many times and judged by the set of numbers that turned up. The line
 * is checked by reading pixels back from a drawn picture.
 */
#include "courses/musicians/GameHelper.h"

#include <set>

#include "engine/graphics/Painter.h"
#include "engine/midi/GeneralMidi.h"
#include "engine/ui/Button.h"
#include "shared/Drawing.h"
#include "shared/KelvaroExtensions.h"
#include "tests/instruments/Bandstand.h"

using namespace engine;
using namespace Kelvaro;
using Util::GameHelper;

namespace {

// Lets a stage description place a line in the scene by name, which is why it is registered. The
// bounds run from corner to corner of the line, without its width.
class Slash : public Drawable {
public:
    void draw(Painter& painter) override {
        Util::Drawing::DrawLine(painter, Mat4(1), {0, 0}, {2, 2}, Color::white(), 0.5f);
    }
    Bounds localBounds() const override { return Bounds::of({{0, 0}, {2, 2}}); }
};
REGISTER(Slash);

}  // namespace

TEST_CASE("a pick avoids what was used last where the pool allows, and repeats only what it must") {
    struct Case {
        int count;
        GameHelper::Numbers pool, lastUsed;
        std::set<int> possible;
    };
    // In the three rows that pick one number, three candidates always remain. From five numbers
    // both used ones are left out, from four only the 1, and from three none, so the order of
    // lastUsed matters: its first entry is avoided the longest.
    const Case cases[] = {
        {3, {0, 1, 2, 3}, {}, {0, 1, 2, 3}},     {8, {0, 1, 2, 3, 4, 5, 6, 7}, {}, {0, 1, 2, 3, 4, 5, 6, 7}},
        {1, {0, 1, 2, 3, 4}, {1, 2}, {0, 3, 4}}, {1, {0, 1, 2, 3}, {1, 2}, {0, 2, 3}},
        {1, {0, 1, 2}, {1, 2}, {0, 1, 2}},       {0, {}, {1}, {}},
    };
    for (const Case& c : cases) {
        std::set<int> seen;
        // With three candidates, the chance that a given one stays unseen in 50 draws is (2/3)^50,
        // so comparing the whole set is dependable.
        for (int i = 0; i < 50; ++i) {
            const auto picked = GameHelper::chooseRandomlyFromPool(c.count, c.pool, c.lastUsed);
            CHECK(std::ssize(std::set(picked.begin(), picked.end())) == c.count);
            seen.insert(picked.begin(), picked.end());
        }
        CHECK(seen == c.possible);
    }
    // A pool smaller than the count is used again to fill it, but an empty pool has nothing to
    // repeat and throws unless the count is 0.
    CHECK(GameHelper::chooseRandomlyFromPool(2, {7}, {7}) == std::vector{7, 7});
    CHECK_THROWS(GameHelper::chooseRandomlyFromPool(1, {}, {}));
    // The squares of -2, 0 and 2 add up to 8, which is divided by n - 1 = 2, and the root of 4 is
    // 2.
    CHECK(GameHelper::StandardDeviation({1, 3, 5}) == 2);
}

TEST_CASE("option buttons show one picture each, and hide when there is none") {
    Stage stage(R"([{"name": "Canvas", "Canvas": {}, "children": [
        {"name": "first", "tag": "PlayerOptionButton", "Image": {}, "Button": {"interactable": false}},
        {"name": "second", "tag": "PlayerOptionButton", "Image": {}}]}])");
    const GameHelper::Sprites pictures{Picture::load("pictures/ui/key.svg"), nullptr,
                                       Picture::load("pictures/ui/star.svg")};
    CHECK(GameHelper::realContentCountOfSpriteArray(pictures) == 1);
    // Options keep their place in the array: the gap at 1 is skipped, not closed up, so the
    // numbers still index pictures.
    CHECK(GameHelper::LoadMidiOptionsStatic(pictures) == std::vector{0, 2});

    GameHelper::showPlayerOptionButtons({});
    CHECK_FALSE(stage.the<Button>().isEnabled());
    GameHelper::showPlayerOptionButtons(GameHelper::getCertainSpritesFromArray({2}, pictures));
    CHECK(stage.object("first").get<Image>()->picture == pictures[2]);
    // The button began as not interactable and was just hidden, so showing a picture has to undo
    // both.
    CHECK((stage.the<Button>().isEnabled() && stage.the<Button>().interactable));
    CHECK_FALSE(stage.object("second").get<Image>()->isEnabled());
}

TEST_CASE("an instrument is found by its name in any case or by its number") {
    using enum KelvaroCharacterInstruments;
    CHECK(GameHelper::FindInstrumentByName("frenchhorn") == FrenchHorn);
    CHECK(GameHelper::FindInstrumentByName("7") == Violin);
    // An unknown name gives Clap instead of failing. Clap has no General MIDI program, so callers
    // must be ready for noProgram.
    CHECK(GameHelper::FindInstrumentByName("kazoo") == Clap);
    CHECK(GameHelper::InstrumentToProgramEnum(Clap) == GeneralMidi::noProgram);
    CHECK(GameHelper::FindInstrumentType(NumberOfTypes) == KelvaroCharacterInstrumentType::Percussion);
}

TEST_CASE("games find their way about a song's tracks, and set its instruments and volumes") {
    using enum KelvaroCharacterInstruments;
    CHECK(GameHelper::FindInstrumentTypeByName("steelDRUMS") == KelvaroCharacterInstrumentType::Melody);
    CHECK(GameHelper::FindInstrumentTypeByName("Standard") == KelvaroCharacterInstrumentType::Percussion);

    Bandstand band;
    MidiFile song = scaleSong();
    // Makes room for track numbers up to 24 by filling up with copies of track 1, which has notes.
    // Track 0 has none, as the search below shows.
    song.tracks.resize(25, MidiTrack(song.tracks[1]));
    band.load(song);
    auto& player = band.player;
    // A start of -1 searches from the beginning, and each result is the start of the next search,
    // so the inner call finds the first note and the outer one the second. A result of -1 means
    // that there is none.
    const int second = GameHelper::FindNextMidiNoteOnEventNr(
        &player, 1, GameHelper::FindNextMidiNoteOnEventNr(&player, 1, -1));
    CHECK(GameHelper::GetMidiEventForTrack(&player, 1, second)->data1 == 62);
    CHECK(GameHelper::FindNextMidiNoteOnEventNr(&player, 0, -1) == -1);
    CHECK(GameHelper::FindNextMidiNoteOnEventNr(nullptr, 1, -1) == -1);

    GameHelper::ResetMidiTracks(&player, 99);
    player.SetInstrument(GeneralMidi::noProgram, 3);
    GameHelper::SetupOldMidiTracks(&player);
    // Violin is found on track 7. Marimba gives -1 instead of being dropped, so the result lines
    // up with the list asked for. Clap is found on track 3 because noProgram was put there above.
    CHECK(GameHelper::InstrumentListToTrackNr(player, {Violin, Violinbass, Marimba, Clap, Standard}, 1) ==
          std::vector{7, 22, -1, 3, 16});
    CHECK(player.instrumentTrack[23] == 99);

    int volumesSent = 0;
    midi().out.onMessage.connect(
        player, [&](ShortMessage message) { volumesSent += message.data1 == 7 && message.data2 == 50; });
    // Channels run from 0 to 15, so 16 must send nothing. The call for all channels then sends one
    // message each, and a total of 17 would betray the first call.
    GameHelper::ChangeMidiChannelVolume(16, 50);
    GameHelper::ChangeAllMidiChannelsVolume(50);
    CHECK(volumesSent == 16);
    // The handler refers to a local counter, so it is taken off the shared output before the
    // counter ends.
    midi().out.onMessage.disconnect(player);
}

TEST_CASE("a box without size takes no part in the box around others") {
    // The second value holds half sizes. The empty start at 9, 9, 9 is replaced by the first box,
    // not joined with it, or the maximum would stay at 9. A box that is flat in some directions
    // still counts: the third reaches from 3 - 1 to 3 + 1 in x, which gives the 4.
    Bounds box{{9, 9, 9}, {0, 0, 0}};
    for (const Bounds& other :
         {Bounds{{1, 0, 0}, {0, 0, 1}}, Bounds{{-9, 0, 0}}, Bounds{{3, 0, 0}, {1, 1, 0}}})
        KelvaroExtensions::EncapsulateBounds(box, other);
    CHECK(box.min() == Vec3(1, -1, -1));
    CHECK(box.max() == Vec3(4, 1, 1));
}

TEST_CASE("a line is drawn from one point to the other") {
    Stage stage(R"([{"name": "Camera", "Camera": {"size": 5, "background": "#000000"}},
                    {"name": "line", "Slash": {}}])",
                100, 100);
    const auto picture = stage.engine.graphics.read();
    // Offsets count from the middle of the picture, with y turned upwards. Size 5 is half the
    // height, so 100 pixels show 10 units and the line ends at 20, 20: the point at 17 is lit and
    // the one at 25 is dark.
    auto isLit = [&](int x, int y) { return picture.colorAt(50 + x, 50 - y).r > 0.5f; };
    CHECK((isLit(3, 3) && isLit(17, 17)));
    CHECK_FALSE((isLit(25, 25) || isLit(-5, -5) || isLit(15, 5) || isLit(10, -10)));
}
