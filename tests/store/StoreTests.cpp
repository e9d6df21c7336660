/*
 * Checks what a child can buy and wear: in the dressing window of a map, at the hub's store and by
 * the sliders. A Shopper is a MapVisit child with a set number of tokens, so prices and what is
 * left can be worked out exactly. Each purchase is followed from the tokens through the saved
 * choice to the Outfit that shows it, on the map, in the jam or on a hub card. The last two tests
 * swipe the hub's strip and tap through whole scenes, to see that the sums still hold.
 */
#include <set>

#include "app/road/HubRoute.h"
#include "courses/dressup/DressUpPopoverManager.h"
#include "courses/hub/DragBetweenScenesScript.h"
#include "courses/store/KelvaroStoreItem.h"
#include "courses/store/KelvaroStoreManager.h"
#include "engine/input/Input.h"
#include "shared/Narrator.h"
#include "tests/courses/MapVisit.h"

using namespace engine;
using namespace Kelvaro;

namespace {

// The hats' place both among an Outfit's slots and in the saved customize vectors.
constexpr int hats = int(KelvaroItemCatagorie::Hats);

// Sets the tokens before a scene is opened. Its static helpers look things up in the open world on
// each call, so their results shouldn't be kept across a change of scene. An outfit number of 0
// means that nothing is worn.
struct Shopper : MapVisit {
    explicit Shopper(int tokens) { player().SetKelvaroTokens(tokens); }

    static int hatOnMap() { return avatar().object().getBelow<Outfit>(true)->shown(hats); }
    static DragBetweenScenesScript& hub() { return *world().find<DragBetweenScenesScript>(); }
    static std::vector<KelvaroStoreItem*> offers() { return world().findAll<KelvaroStoreItem>(); }

    void tapAndWait(const std::string& what, double time = 0.6) {
        tap(what);
        wait(time);
    }
    void dressUpOn(const std::string& course) {
        visit(course);
        tapAndWait("KelvaroTokensButton");
    }
    void enterStore() {
        // Has to be set before the hub opens, so that the hub goes to the shop; opened without it,
        // the hub shows its strip of cards.
        hubRoute().shopSelected = true;
        open(DragBetweenScenesScript::hubScene);
        wait(1.6);
    }
};

}  // namespace

TEST_CASE("a hat is paid for once, and worn on the map and in the jam, also after a restart") {
    Shopper child(130);
    child.dressUpOn("Animals");
    child.tapAndWait("hat1/tag");  // the hat itself says what it costs
    CHECK(child.player().kelvaroTokens == 130);
    CHECK(world().find<Narrator>()->get<AudioSource>()->clip->name() == "costs-60");
    // The double tap must pay only once: 130 - 60 leaves 70, while a second payment would leave
    // 10.
    child.doubleTap("hat1/tag/price");
    child.wait(0.6);
    CHECK(child.player().kelvaroTokens == 70);
    CHECK(child.player().kelvaroTokensSpent == 60);
    CHECK(child.hatOnMap() == 1);
    child.missing("hat1/tag");
    child.see("70");

    // 70 tokens are less than 80, so neither the tokens nor the list of bought things may change.
    child.tapAndWait("hat2/tag/price");  // costs 80
    CHECK(child.player().kelvaroTokens == 70);
    CHECK(child.player().boughtKelvaroStoreItems.size() == 1);

    child.comeBackTomorrow("Animals");
    CHECK(child.hatOnMap() == 1);
    child.open("JamScene1");
    // The comparison gives 1 for Wobben and 0 for the others, which are just the hat numbers
    // expected: the bought hat 1 for one, none for the rest.
    for (const auto* musician : world().findAll<Outfit>())
        CHECK(musician->shown(hats) == (musician->characterNr == CharacterEnum::Wobben));
    child.visit("Animals");
    child.tapAndWait("KelvaroTokensButton");
    // A double tap counts as one here, too: a second change would put the hat on again. Taking it
    // off gives no tokens back.
    child.doubleTap("hat1");
    CHECK(child.hatOnMap() == 0);
    CHECK(child.player().kelvaroTokens == 70);
    child.comeBackTomorrow("Animals");
    CHECK(child.hatOnMap() == 0);
}

TEST_CASE("a hat from a slider is taken off in the dressing window, or by the slider's nothing") {
    Shopper child(130);
    child.player().customizeWobbin = {7, 0, 0, 0};
    SUBCASE("in the window") {
        child.dressUpOn("Animals");
        CHECK(child.hatOnMap() == 7);
        child.tapAndWait("wobbinHat/item");
        CHECK(child.hatOnMap() == 0);
    }
    SUBCASE("where it is as large as the other hats, whoever was looked at before") {
        for (auto* outfit : {&child.player().customizePirla, &child.player().customizeZorbek,
                             &child.player().customizeGondu})
            *outfit = {7, 0, 0, 0};
        child.dressUpOn("Animals");
        // The shelves stand in the order in which nextMascot goes round, so each pass finds the
        // shelf of the mascot now in view.
        for (const std::string shelf : {"wobbinHat", "pirlaHat", "zorbekHat", "gonduHat"}) {
            CHECK(child.placeOf(shelf + "/item").size.x ==
                  doctest::Approx(child.placeOf("hat1").size.x).epsilon(0.05));
            child.tapAndWait("nextMascot");
        }
    }
    SUBCASE("by a slider that doesn't have it") {
        child.player().customizePirla = {2, 0, 0, 0};
        child.open("StartMenuV2");
        child.wait(0.5);
        child.tapAndWait("noHat");
        CHECK(child.player().customizePirla[0] == 0);
    }
}

TEST_CASE("a hat covers the hair, and headphones leave it in sight") {
    Shopper child(0);
    Outfit& outfit = *Template::load("templates/mascots/gondu.json")->make().get<Outfit>();
    const SceneObject& hair = *outfit.slots.at(hats).covered;
    // Seen and covered alternate, so each change has to set the hair anew and can't pass on what
    // the one before left. Number 15 leaves the hair in sight as wearing nothing does.
    for (const auto [hat, isSeen] : {std::pair(1, false), {15, true}, {12, false}, {0, true}}) {
        outfit.changeAccessorie(hats, hat, /*playAudio=*/false);
        CHECK(hair.isActive() == isSeen);
    }
}

TEST_CASE("the arrows go round the mascots, and each has its own things") {
    // Just the price of one hat 1, so only one of the mascots can get it.
    Shopper child(60);
    child.dressUpOn("Animals");
    child.tap("glassesTab");
    child.tap("previousMascot");
    child.see("Vrisk");
    // The glasses tab was chosen before the change of mascot, yet hats are in view again.
    child.see("hat1");
    child.tap("previousMascot");
    child.tapAndWait("hat1/tag/price");
    CHECK(child.player().customizeZorbek[hats] == 1);
    // The map's avatar isn't Zorbek, so the hat bought for him must not show there.
    CHECK(child.hatOnMap() == 0);
    child.tap("nextMascot");
    child.tap("nextMascot");
    child.see("Yelva");
    // Two steps back and two forward end at the first mascot, whose own hat 1 still has its price.
    child.see("hat1/tag");
    CHECK(child.reported("Avatar Change") == 4);
}

TEST_CASE("a course's gift is hidden until it is won, even from a child who has looked before") {
    const struct {
        const char* course;
        std::size_t levelCount;
        int hat;  // both of Wobbin's
    } gifts[]{{"Animals", 8, 4}, {"Space", 10, 13}};
    Shopper child(0);
    for (const auto& [course, levelCount, hat] : gifts) {
        const std::string button = "hat" + std::to_string(hat);
        child.hasPlayed(course, std::vector<int>(levelCount, 1));
        child.player().SetTopLevelNr(course, int(levelCount));
        // Looks into the window while the gift is still hidden. What the window found then must
        // not keep the gift away once it is won.
        child.dressUpOn("Animals");
        child.missing(button);
        child.dressUpOn(course);
        child.tapAndWait("dressUp/card/close");
        child.tapAndWait("giftNode", 2.6);
        child.tapAndWait(button);
        CHECK(Outfit::chosen(CharacterEnum::Wobben, hats) == hat);
        child.tapAndWait("dressUp/card/close", 2);
        child.see("diploma");
    }
}

TEST_CASE("the store sells for the exact price, once, and takes the hub to who wears the thing") {
    Shopper child(0);
    child.enterStore();
    const KelvaroStoreItemSO& item = *child.offers().front()->storeItem;
    // One token short, the nearest case that must be refused.
    child.player().SetKelvaroTokens(item.cost - 1);
    child.tapAndWait("offer2/picture");
    child.tapAndWait("offer1/picture");
    // Choosing another offer closes the question of the one before, so a yes can only mean offer
    // 1.
    child.missing("offer2/question");
    child.tap("yes");
    CHECK(child.player().kelvaroTokens == item.cost - 1);
    CHECK(child.player().boughtKelvaroStoreItems.empty());

    // Enough for two, so that a second payment would go through and be noticed: exactly one price
    // must be left.
    child.player().SetKelvaroTokens(2 * item.cost);
    child.tapAndWait("offer1/picture");
    child.tap("yes");
    // Confirms again directly, as a second quick tap on yes would.
    child.offers().front()->confirmBuy();
    CHECK(child.player().kelvaroTokens == item.cost);
    CHECK(child.player().HasBoughtKelvaroStoreItem(item.iD()));
    CHECK(Outfit::chosen(savedAs(item.kelvaroCharacter), int(item.itemCatagory)) == item.itemNr);
    // Time for the store to close and for the strip to travel to the card of the one who wears the
    // thing.
    child.wait(4.2);
    const SceneObject& card = child.hub().cards.at(child.hub().closestScene).placement->object();
    const Outfit& wearer = *card.getBelow<Outfit>();
    CHECK(wearer.characterNr == savedAs(item.kelvaroCharacter));
    CHECK(wearer.shown(int(item.itemCatagory)) == item.itemNr);
    child.missing("store");
    child.missing("bought");
}

TEST_CASE("a tab offers only what isn't owned") {
    Shopper child(0);
    child.open(DragBetweenScenesScript::hubScene);
    // A copy, since enterStore opens the scene again and the manager it came from goes with the
    // old one.
    const auto all = world().find<KelvaroStoreManager>(true)->DJStoreItemsSO;
    for (std::size_t i = 2; i < all.size(); ++i) child.player().AddBoughtKelvaroStoreItem(all[i]->iD());
    child.enterStore();
    // Ends the test if the number is wrong, because the next line reads offers 0 and 1.
    REQUIRE(child.offers().size() == 2);
    const std::set shown{child.offers()[0]->storeItem.get(), child.offers()[1]->storeItem.get()};
    CHECK(shown == std::set{all[0].get(), all[1].get()});
    child.tap("store/card/content/hatTab");
    CHECK(child.offers().size() == 4);
}

TEST_CASE("the hub's strip snaps to the nearer card, and a flick moves it by one") {
    Shopper child(0);
    child.open(DragBetweenScenesScript::hubScene);
    const auto slide = [&](std::initializer_list<float> xs) {
        const auto feed = [&](const InputEvent& event) {
            input().feed(event);
            // Each event gets a frame of its own, so the strip sees a movement over time and can
            // tell a flick from a slow drag.
            child.wait(1 / 60.);
        };
        feed(PointerPressed{0, {640, 400}, true});
        for (const float x : xs) feed(PointerMoved{0, {x, 400}});
        // Lets go at the last x, so the list must not be empty.
        feed(PointerReleased{0, {*std::rbegin(xs), 400}});
        child.wait(0.6);
        const int reached = child.hub().closestScene;
        // Goes back to card 2, from which each slide is measured; the reached card is read before
        // that.
        child.hub().moveScreenToGameScreen(2);
        child.wait(0.6);
        return reached;
    };
    child.wait(0.2);
    // Starting at 640, the first slide goes 250 to the left and ends slowly, which isn't enough to
    // leave card 2. The second goes 500 and reaches card 3. The third goes only 120 to the right,
    // but 100 of it in its last step, so it counts as a flick to card 1.
    CHECK(slide({600, 400, 390}) == 2);
    CHECK(slide({600, 150, 140}) == 3);
    CHECK(slide({660, 760}) == 1);
    for (int i = 0; i < 3; ++i) child.tap("nextCard");
    child.missing("nextCard");
    child.missing("play");
    child.see("openShop");
}

TEST_CASE("shops, hub and maps survive a tap on everything, and no token goes missing") {
    Shopper child(1000);
    child.dressUpOn("Food");
    child.tapEverything({"close", "safe", "Land"});
    child.enterStore();
    child.tapEverything({"close", "safe", "strip"});
    for (const char* scene :
         {"StartMenuV2", "Calendar_Fablink", "Intro", "JamMap", DragBetweenScenesScript::hubScene}) {
        child.open(scene);
        child.wait(0.2);
        child.tapEverything();
        child.wait(3);
    }
    // Makes sure that something was bought at all; otherwise the sum below would hold without
    // having tested anything.
    CHECK(child.player().kelvaroTokensSpent > 0);
    CHECK(child.player().kelvaroTokens + child.player().kelvaroTokensSpent == 1000);
}
