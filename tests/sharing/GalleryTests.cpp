#include <doctest/doctest.h>

#include "creation/composer/sharing/PerformGallery.h"
#include "engine/files/Records.h"
#include "engine/files/Saves.h"
#include "service/functions/KelvaroProject.h"
#include "tests/Moderator.h"
#include "tests/service/School.h"
#include "tests/sharing/TwoDevices.h"

using namespace engine;
using namespace Kelvaro;
using backendTests::Person;

namespace {

Json beatWithSpeed(float speed) {
    KelvaroUserPerformScene scene{.sceneName = "Ida Smith",
                                  .charactersInOrder = {1},
                                  .speed = speed,
                                  .likes = 99,
                                  .status = "published",
                                  .clips = {{.notes = {{}}}}};
    return {{"beat", toJson(scene)}};
}

Json pageOf(Person& person, const char* status, int page = 1) {
    return person.call("getAllBeatsByStatus", {{"page", page}, {"status", status}});
}

}  // namespace

TEST_CASE("an upload is seen once a moderator has published it, and goes with its account") {
    const TemporaryFolder folder;
    Person family(folder, "family@example.org"), moderator(folder, "mod@example.org"), nobody(folder);
    makeModerator(folder.path / "cloud", "mod@example.org");
    Json beat = beatWithSpeed(2);
    Json scene = Json::parse(beat.at("beat").get<std::string>());
    scene["address"] = scene["clips"][0]["address"] = "behind a moderator's back";
    beat["beat"] = scene.dump();
    const Json id = family.call("createNewBeat", beat).at("beatId");
    const Json publishing{{"beatId", id}, {"status", "published"}};

    for (const char* status : {"pending", "published", "rejected"})
        CHECK(pageOf(family, status).at("beats").empty());
    CHECK(family.call("likeBeat", publishing).contains("error"));
    CHECK_THROWS(family.call("updateBeatStatus", publishing));
    CHECK(pageOf(moderator, "pending").at("beats").size() == 1);

    moderator.call("updateBeatStatus", publishing);
    for (int i = 0; i < 3; ++i) family.call("likeBeat", publishing);  // which counts once
    CHECK(pageOf(moderator, "pending").at("beats").empty());
    CHECK(pageOf(nobody, "pending").at("beats").at(0).at("likes") == 1);
    CHECK(pageOf(nobody, "published").at("beats").at(0).at("sceneName") == "");
    CHECK(pageOf(nobody, "published", 2).at("success") == false);
    Json published = pageOf(nobody, "published").at("beats").at(0);
    const Json known = Json::parse(toJson(KelvaroUserPerformScene()));
    for (auto& [field, value] : known.items())
        CHECK_MESSAGE((published.erase(field) || field == "viewCount" || field == "uploaded"), field);
    CHECK(published.empty());
    CHECK(pageOf(nobody, "published").dump().find("address") == std::string::npos);

    Backend::setModerator(folder.path / "cloud", "mod@example.org", false);
    CHECK_THROWS(moderator.call("updateBeatStatus", publishing));
    family.service.deleteUser(family.caller);
    CHECK(pageOf(nobody, "published").at("beats").empty());
}

TEST_CASE("uploads that are no scene, too large or too many are refused") {
    const TemporaryFolder folder;
    Person family(folder, "family@example.org");
    for (const std::string& beat :
         {std::string("[1]"), std::string(5000, '['), std::string(R"({"clips":[]})"),
          beatWithSpeed(1).at("beat").get<std::string>() + std::string(200'000, ' ')})
        CHECK(family.call("createNewBeat", {{"beat", beat}}).contains("error"));
    int accepted = 0;
    for (int i = 0; i < 65; ++i)
        accepted += family.call("createNewBeat", beatWithSpeed(1 + float(i) / 100)).contains("success");
    CHECK(accepted == 60);
}

TEST_CASE("a page's items that are no tunes are left out, and those that can't be read keep their place") {
    const Json scene = Json::parse(beatWithSpeed(2).at("beat").get<std::string>());
    const auto page =
        Gallery::Page::read({{"success", true}, {"result", {{"beats", {3, scene, {{"clips", "x"}}}}}}});
    REQUIRE(page);
    CHECK(page->beats.size() == 1);
    const auto unread = Gallery::Page::read({{"beats", {{{"id", "7"}, {"speed", "fast"}}, scene}}});
    REQUIRE(unread->beats.size() == 2);
    CHECK(unread->beats[0].id == "7");
    CHECK_FALSE(Gallery::Page::read("no dictionary"));
}

TEST_CASE_FIXTURE(OnStage,
                  "a tune is uploaded, reviewed, explored and cheered, and the own stage comes back") {
    steps({"tap tunes", "wait 0.5", "tap save", "wait 0.5", "tap yes", "tap upload", "wait 0.3"});
    CHECK(notice().starts_with("Sharing needs an account"));
    signUp();
    steps({"cloud failing", "tap upload", "wait 1", "missing uploaded", "cloud slow", "tap upload",
           "see spinner", "wait 8", "see uploaded", "cloud fine", "tap saveLoad/close", "tap explore",
           "wait 1", "missing publish"});
    CHECK(notice() == "There are no Zindle Tunes here yet.");
    press("escape");

    makeModerator(engine::cloud().localFile, "mum@example.org");
    stage().kelvaroPerform->changeTempo(0.5f);
    const auto own = stage().captureScene();
    steps({"tap explore", "wait 1", "tap pending", "wait 1"});
    CHECK(stage().kelvaroPerform->tempo != 0.5f);
    steps({"tap publish", "wait 1", "tap published", "wait 1", "tap cheer", "wait 3", "tap cheer", "wait 3",
           "tap cheer", "wait 1"});
    CHECK(await(Gallery::FIBGetListOfBeats(1, Gallery::fibBeatsStatus::published))->beats.at(0).likes == 1);
    CHECK(saves().load<KelvaroUserPerformScene>("LastStage.json")->speed == 0.5f);

    steps({"cloud away", "tap nextTune", "wait 11.5"});
    CHECK(notice().starts_with("Oops! There seems to be a problem"));
    steps({"press escape", "wait 0.3", "see explore"});
    CHECK(stage().captureScene() == own);
}

TEST_CASE_FIXTURE(TwoDevices,
                  "a moderator named at the server lets a tune into the gallery, where others cheer for it") {
    other.step("sign-up moderator@example.org");
    const std::vector<std::string> naming{"--file", server.file, "--moderator", "moderator@example.org"};
    CHECK_THROWS_WITH(ServerProcess{naming}, doctest::Contains("whose address that is"));
    proveAddress(server.file, "moderator@example.org");
    CHECK_THROWS_WITH(ServerProcess{naming},
                      doctest::Contains("didn't start: "));  // it ends without listening
    here.stage().kelvaroPerform->changeTempo(0.5f);
    here.steps({"tap tunes", "wait 0.5", "tap save", "wait 0.5", "tap yes", "tap upload"});
    REQUIRE(here.waitUntil([&] { return here.shows("uploaded"); }));
    here.steps({"tap saveLoad/close", "wait 0.3"});
    here.stage().kelvaroPerform->changeTempo(3);

    stepsThere({"tap explore", "until publish", "tap pending"});
    REQUIRE(here.waitUntil([&] { return other.step("wait 0.05").speed == 0.5f; }));
    other.step("tap publish");
    const auto shownHere = [&] { return here.stage().kelvaroPerform->tempo == 0.5f; };
    here.waitUntil([&] {
        other.step("wait 0.05");
        return !here.await(Gallery::FIBGetListOfBeats(1, Gallery::fibBeatsStatus::published))->beats.empty();
    });
    here.tap("explore");
    REQUIRE(here.waitUntil(shownHere));
    here.tap("cheer");
    CHECK(here.waitUntil([&] { return world().find<PerformGallery>()->likes->text == "1"; }));

    server.freeze(true);
    here.steps({"tap nextTune", "wait 11.5"});
    CHECK(here.notice().starts_with("Oops! There seems to be a problem"));
    server.freeze(false);
    here.stage().kelvaroPerform->changeTempo(3);
    here.tap("nextTune");
    CHECK(here.waitUntil(shownHere));
}

TEST_CASE_FIXTURE(OnStage, "a moderator gets rid of tunes that can't be read, and at those behind them") {
    signUp();
    makeModerator(engine::cloud().localFile, "mum@example.org");
    await(engine::cloud().call("createNewBeat", beatWithSpeed(0.5f)));
    for (int i = 0; i < Gallery::pageSize; ++i) {
        wait(1);
        const std::string unreadable = fmt::format(R"({{"charactersInOrder":["{}"],"clips":[]}})", i);
        await(engine::cloud().call("createNewBeat", {{"beat", unreadable}}));
    }
    steps({"tap explore", "wait 1", "tap pending", "wait 1"});
    CHECK(stage().kelvaroPerform->tempo == 1);
    for (int i = 0; i < Gallery::pageSize; ++i) steps({"tap reject", "wait 1"});
    CHECK(stage().kelvaroPerform->tempo == 0.5f);
}

TEST_CASE_FIXTURE(OnStage, "the gallery is stepped through page by page, and round again") {
    signUp();
    makeModerator(engine::cloud().localFile, "mum@example.org");
    for (int i = 0; i < 11; ++i) {
        const Json id = await(engine::cloud().call("createNewBeat", beatWithSpeed(3 - i / 4.f))).at("beatId");
        await(Gallery::FIBUpdateStatusOfBeat(Gallery::fibBeatsStatus::published, id));
        wait(1);
    }
    const auto shownAfter = [&](std::initializer_list<const char*> lines) {
        steps(lines);
        wait(1);
        return 4 * stage().kelvaroPerform->tempo - 1;
    };
    CHECK(shownAfter({"tap explore"}) == 1);
    missing("Ida Smith");
    CHECK(shownAfter({"tap previousTune"}) == 1);
    CHECK(shownAfter({"tap tuneNumber/Field", "press end", "type 0", "press return"}) == 10);
    CHECK(shownAfter({"tap nextTune"}) == 11);
    CHECK(shownAfter({"tap nextTune"}) == 1);
    CHECK(shownAfter({"tap nextPage"}) == 11);
    CHECK(shownAfter({"tap previousPage"}) == 1);
}
