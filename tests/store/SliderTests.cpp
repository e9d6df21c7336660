/*
 * Checks the customizing scene, where sliders dress the musicians and hand them instruments. One
 * part asks LockItemsOnSliderScript directly which items are free at which level; the rest opens
 * StartMenuV2 through a MapVisit child, then taps and drags. What a slider does goes to the
 * musician in the middle, so tests tap a musician first or rely on Pirla, who stands there at the
 * start. Results are read both from the player's saved vectors and from the musician in the scene.
 */
#include <set>

#include "courses/customize/DragObjectScript.h"
#include "courses/customize/LockItemsOnSliderScript.h"
#include "courses/customize/SwapCharactersScript.h"
#include "courses/musicians/ItemScript.h"
#include "courses/outfit/Outfit.h"
#include "tests/courses/MapVisit.h"

using namespace engine;
using namespace Kelvaro;

namespace {

// Looks the musician up anew on each call, since a tap on another one changes who is in the
// middle. It needs a scene with a SwapCharactersScript.
CharacterScript& inMiddle() { return *world().find<SwapCharactersScript>()->middleCharacter; }

}  // namespace

TEST_CASE("levels free the items of the sliders in turns") {
    using Locks = LockItemsOnSliderScript;
    // Each row is the top level, then the last free instrument, body and hat. From level 0 to 10
    // each kind gains two items, and up to level 25 four more. Only the first row names its type;
    // the others take it over.
    for (const auto [topLevel, instrument, body, hat] :
         {std::array{0, 4, 6, 6}, {10, 6, 8, 8}, {25, 10, 12, 12}}) {
        CAPTURE(topLevel);
        CHECK(Locks::lastFreeItem(Locks::SliderOfKind::instrument, topLevel) == instrument);
        CHECK(Locks::lastFreeItem(Locks::SliderOfKind::body, topLevel) == body);
        CHECK(Locks::lastFreeItem(Locks::SliderOfKind::hat, topLevel) == hat);
    }
}

TEST_CASE(
    "what one map has freed stays free after a visit to another, and a card in categories frees nothing") {
    MapVisit child;
    child.player().SetTopLevelNr("IntroMap", 5);
    child.open("MusicMap_Listening");
    child.wait(0.5);
    child.avatar().mapManagerScript->NavigateToCategory(3);
    child.wait(4);
    child.open("StartMenuV2");
    child.wait(0.5);
    // Going to a category moves the avatar but must not count as a level reached, or a card far
    // along would free items.
    CHECK(child.player().GetTopLevelNr("Listening") == 0);
    child.tap("instrumentTab");
    child.wait(0.1);
    const auto& instruments = world().findByName("Instrument Slider", /*inactiveToo=*/true)->children();
    // Top level 5 lies between the rows for 0 and 10 above, whose last free instruments are 4 and
    // 6, so item 5 is free and item 6 still locked.
    CHECK_FALSE(instruments.at(5)->get<ItemScript>()->itemIsLocked);
    CHECK(instruments.at(6)->get<ItemScript>()->itemIsLocked);
}

TEST_CASE("games that are won side by side free as much as levels in a row") {
    MapVisit child;
    child.player().SetupLevelGroupSavedStars("Listening");
    // Three games with two stars each give level 3: it is the number of won games that counts, not
    // the highest game, 9, nor the sum of the stars, 6.
    for (const int game : {1, 5, 9}) child.player().SetLevelGroupSavedStars("Listening", game, 2);
    CHECK(LockItemsOnSliderScript::levelReached(child.player()) == 3);
    CHECK(LockItemsOnSliderScript::levelReached(child.player(), /*exceptOn=*/"Listening") == 0);
}

TEST_CASE("a slider dresses the musician in the middle, but not in what is locked, nor by being looked at") {
    MapVisit child;
    child.player().customizePirla = {2, 1, 3, 0};
    child.open("StartMenuV2");
    child.wait(0.5);
    // Building the sliders must not write back a choice of their own, so the vector is compared
    // before anything is touched.
    CHECK(child.player().customizePirla == std::vector{2, 1, 3, 0});

    child.drag("clothes6", "clothes5");
    child.wait(2);
    const int clothes = child.player().customizePirla[3];
    // Where the slider comes to rest isn't fixed to one item, so the test asks for at least 5 and
    // then checks that the other three entries are unchanged.
    CHECK(clothes >= 5);
    CHECK(child.player().customizePirla == std::vector{2, 1, 3, clothes});

    child.tap("wobbin");
    child.wait(0.2);
    CHECK(inMiddle().kelvaroCharacter == KelvaroCharacter::Wobbin);
    // Hat 8 is free and hat 12 is locked. The second tap must leave hat 8 on and make the narrator
    // speak.
    for (const char* hat : {"hat8", "hat12"}) {
        child.tap(hat);
        child.wait(0.5);
    }
    CHECK(inMiddle().object().getBelow<Outfit>()->shown(0) == 8);
    CHECK(world().find<Narrator>()->isSaying(AudioClip::load("speech/store/locked.ogg")));
    // The hats went to Wobbin alone: his clothes entry is still 0, and Pirla keeps hat 2.
    CHECK(child.player().customizeWobbin[3] == 0);
    CHECK(child.player().customizePirla[0] == 2);
}

TEST_CASE("a thumb that rests, also on a slider, leaves it to the other hand") {
    for (const char* resting : {"@10,200", "clothes7", "hat6"}) {
        CAPTURE(resting);
        // A new child for each resting place, so clothes chosen in one round can't satisfy the
        // check of the next.
        MapVisit child;
        child.open("StartMenuV2");
        child.wait(0.5);
        // Pointer 1 stays down during the whole drag. It rests on a bare point of the screen, on
        // the slider that is dragged, or on another one.
        child.hold(1, resting);
        child.drag("clothes6", "clothes5");
        child.wait(2);
        CHECK(child.player().customizePirla[3] > 0);
        child.release(1);
    }
}

TEST_CASE("the soloist plays the track of its instrument and no other") {
    MapVisit child;
    child.open("StartMenuV2");
    child.wait(0.5);
    std::set<std::ptrdiff_t> heard;
    for (const char* musician : {"wobbin", "zorbek", "gondu", "pirla"}) {
        child.tap(musician);
        child.tap("solo");
        child.wait(0.5);
        const auto& muted = inMiddle().midiSeqKaraokeScript()->muteTrack;
        // Exactly one track may sound. Without this check the index taken below could be the first
        // of several open tracks, or the end if there is none.
        CHECK(std::ranges::count(muted, false) == 1);
        heard.insert(std::ranges::find(muted, false) - muted.begin());
    }
    CHECK(heard.size() == 4);
    CHECK_FALSE(heard.contains(0));  // which holds no notes

    child.tap("instrumentTab");
    child.wait(0.1);
    child.tap("Instrument Slider/Violin");
    child.wait(0.5);
    CHECK(inMiddle().currentActiveInstrumentName == KelvaroCharacterInstruments::Violin);
    child.tap("solo");
    child.wait(0.5);
    const auto& muted = inMiddle().midiSeqKaraokeScript()->muteTrack;
    CHECK(std::ranges::count(muted, false) == 1);
    // Together with the count of one above, this says that track 4, the violin's, is the only one
    // that sounds.
    CHECK_FALSE(muted[4]);
}

TEST_CASE("an item that is dropped on a musician is played by it, and goes back to its place") {
    MapVisit child;
    child.open("StartMenuV2");
    SceneObject& item = Template::load("templates/musicians/items/Trumpet.json")->make();
    item.name = "loose";
    // This place is also the one the item has to return to, compared exactly at the end.
    item.transform.setPosition({-3, 3.5f, -1});
    auto& drag = item.add<DragObjectScript>();
    drag.onlyDragOnMouseOver = drag.dropItemOntoCharacter = true;
    child.wait(0.5);
    // Refusal is the default; only the first subcase lifts it, and the other two each set one
    // reason for it.
    bool isRefused = true;
    SUBCASE("as a rule") { isRefused = false; }
    SUBCASE("unless it is locked") { item.get<ItemScript>()->itemIsLocked = true; }
    SUBCASE("or the musician is a monster") { inMiddle().monsterOverride = true; }
    child.drag("loose", "pirla");
    child.wait(0.1);
    // Holds if the trumpet is played and wasn't refused, or is refused and not played. The return
    // to its place is checked in all three runs.
    CHECK((inMiddle().currentActiveInstrumentName == KelvaroCharacterInstruments::Trumpet) != isRefused);
    CHECK(item.transform.position() == Vec3(-3, 3.5f, -1));
}
