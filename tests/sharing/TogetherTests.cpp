/*
 * Checks that children who share a stage end with the same one and lose nothing of their own. It
 * begins with the merge by itself, goes on to two devices with a server between them, in a shared
 * room and in a group activity, and ends with single stages that change players or hear odd
 * messages. In the tests with two devices, `here` is the app in this process and `other` obeys
 * lines in a second one; endAlike() runs both until they agree. The steps of a test build on each
 * other, so a new one in the middle can change what later checks find.
 */
#include <doctest/doctest.h>

#include <nlohmann/json.hpp>

#include "creation/composer/records/SceneMerge.h"
#include "creation/composer/sharing/GalleryService.h"
#include "creation/composer/sharing/TogetherPanel.h"
#include "creation/machine/MusicMachine.h"
#include "engine/files/Saves.h"
#include "engine/outside/Presence.h"
#include "shared/Belongings.h"
#include "shared/CloudNodes.h"
#include "tests/Stage.h"
#include "tests/sharing/PesterStage.h"
#include "tests/sharing/TwoDevices.h"

using namespace engine;
using namespace Kelvaro;

namespace {

using Scene = KelvaroUserPerformScene;

// With isOn 0 the second value is 0 as well, so the same time can give two notes that differ.
KelvaroSoundClipNote noteAt(float seconds, int isOn = 1) { return {62, 80 * isOn, isOn, seconds, "D"}; }

// Exactly one: a note that arrived twice fails as much as one that never came.
bool hasNote(const Scene& scene) { return std::ranges::count(scene.clips.at(0).notes, noteAt(0.5f)) == 1; }

}  // namespace

TEST_CASE("changes of two children to one scene both stay") {
    Scene before{.charactersInOrder = {0, 1},
                 .clips = {{.notes = {noteAt(1), noteAt(2)}}, {.notes = {noteAt(1)}}}};
    // Only two clips are given above. The rest are filled up and brought into range first, so that
    // the comparisons below see the changes made here and nothing else.
    before.clips.resize(Perform::positions);
    before.bringIntoRange();
    Scene mine = before, theirs = before;
    mine.rhythmNotes[0] = 36;
    // From the notes at 1 and 2, this child drops 1 and adds 3, while the other keeps both and
    // adds 4.
    mine.clips[0].notes = {noteAt(2), noteAt(3)};
    mine.charactersInOrder[1] = Perform::nobody;
    mine.clips[1] = {};
    theirs.rhythmNotes[1] = 36;
    theirs.speed = 2;
    theirs.clips[0].notes.push_back(noteAt(4));
    theirs.clips[1].notes.push_back(noteAt(4));

    // The middle scene is what both started from. What differs between it and `mine` is carried
    // over to `theirs`.
    const Scene both = withChanges(theirs, before, mine);
    CHECK(std::ranges::count(both.rhythmNotes, 36) == 2);
    CHECK(both.speed == 2);
    // 1 is gone because one child dropped it, 2 was left alone by both, and 3 and 4 were added by
    // one child each.
    CHECK(both.clips[0].notes == std::vector{noteAt(2), noteAt(3), noteAt(4)});
    // Whom one of them has sent away stays with what the other had played there by then.
    CHECK(both.charactersInOrder[1] == 1);
    // The note at 1 was there before and went with the musician; the one at 4 was new, and is why
    // the musician stays.
    CHECK(both.clips[1].notes == std::vector{noteAt(4)});
    // Merging the same changes a second time must add nothing, neither a note twice nor a musician
    // sent away after all.
    CHECK(withChanges(both, before, mine) == both);
    // Where the other child has changed nothing, sending the musician away does count.
    CHECK(withChanges(before, before, mine).charactersInOrder[1] == Perform::nobody);

    // However much they play, a musician has no more than a stage can bear.
    mine = theirs = before;
    // Both add notes at the same times, such as 4 seconds for i = 50, but one child's are on and
    // the other's off, so none are equal. Simply joined they would be 2 + 2 * mostNotes; the merge
    // may keep the 2 from before and mostNotes more.
    for (int i = 0; i < int(Perform::mostNotes); ++i) {
        mine.clips[0].notes.push_back(noteAt(3 + float(i) / 50));
        theirs.clips[0].notes.push_back(noteAt(3 + float(i) / 50, 0));
    }
    CHECK(withChanges(theirs, before, mine).clips[0].notes.size() <= 2 + Perform::mostNotes);
}

TEST_CASE_FIXTURE(Siblings,
                  "two apps share a room, change it at once, and end alike after the server was away") {
    // A tempo set on this device alone, by which the other's stage later shows that it has taken
    // this one over.
    here.stage().kelvaroPerform->changeTempo(2.5f);
    press("shareStage");
    // The room must be on the server before the other device presses the same button, or that one
    // would find nobody to join.
    REQUIRE(here.waitUntil([&] { return here.await(fib_zindleTunesReference()->get()).exists(); }));
    // Whoever opens one where others play is asked to join them, and keeps what was never saved.
    stepsThere({"tap beats", "wait 0.5", "tap box2-2", "tap drumBoard/panel/done", "wait 0.5"});
    pressThere("shareStage");
    stepsThere({"until askJoin", "tap askJoin/card/yes"});
    REQUIRE(endAlike([](const Scene& scene) { return scene.speed == 2.5f; }));
    stepsThere({"tap tunes", "wait 0.5", "see \"Tune 1\"", "tap saveLoad/close", "wait 0.5"});

    here.stage().addCharacterNote(0, noteAt(0.5f));
    // This app's loop stands still while the other obeys, so the note and the removal are both
    // made before either device has heard of the other's change.
    other.step("tap remove1");
    CHECK(endAlike(
        [](const Scene& scene) { return hasNote(scene) && scene.charactersInOrder[1] == Perform::nobody; }));

    server.kill();
    here.stage().nextBackground();
    // A second of running without a server, on each side, so that both changes are made while
    // nothing can be delivered. Neither may be lost once it is back.
    here.wait(1);
    other.step("tap remove3");
    other.step("wait 1");
    server.start();
    CHECK(endAlike([](const Scene& scene) {
        return scene.background == 1 && scene.charactersInOrder[3] == Perform::nobody;
    }));

    // Whoever comes back has no tune of its own in what the others have changed meanwhile.
    stepsThere({"tap together", "wait 0.5", "tap stopSharing", "tap togetherPanel/done", "wait 0.5"});
    // Changed while the other device is out of the room, and given a second to get there, so that
    // the other finds something new when it joins again.
    here.stage().clearClip(0);
    here.wait(1);
    pressThere("joinStage");
    REQUIRE(endAlike([](const Scene& scene) { return scene.clips[0].notes.empty(); }));
    // "Tune 2" is the free name for the next.
    stepsThere({"tap tunes", "wait 0.5", "missing \"Tune 3\"", "tap saveLoad/close", "wait 0.5"});

    // What a child has played elsewhere with nobody there is its own, though the tune is the same.
    press("jam");
    here.stage().addCharacterNote(0, noteAt(0.5f));
    // Goes back to the room only once the activity lists a player, so the note belongs to time
    // spent there.
    REQUIRE(here.waitUntil([] { return !world().find<KelvaroPerformSharePlay>()->players.empty(); }));
    press("joinStage");
    // The room still holds the cleared clip, which replaces the note played in the activity. That
    // note has to be found among the tunes instead.
    REQUIRE(endAlike([](const Scene& scene) { return scene.clips[0].notes.empty(); }));
    here.steps({"tap tunes", "wait 0.5", "see \"Tune 2\"", "tap saveLoad/close", "wait 0.5"});

    // What a child does just before it leaves still reaches the others.
    here.stage().addCharacterNote(0, noteAt(0.5f));
    // Called right after the note with no wait between, so leaving must itself send what is still
    // unsent.
    world().find<KelvaroPerformCollaborate>()->LeaveCurrentRoom();
    CHECK(here.waitUntil([&] { return hasNote(other.step("wait 0.05")); }));

    // What lies in a room that all have left isn't shared any more.
    stepsThere({"tap together", "wait 0.5", "tap stopSharing", "tap togetherPanel/done", "wait 0.5"});
    // Differs from the tempo in the room, so taking over the abandoned stage would show in the
    // last check.
    here.stage().kelvaroPerform->changeTempo(0.5f);
    here.wait(1);
    press("joinStage");
    CHECK(here.waitUntil([&] { return here.notice() == "Nobody has shared a stage yet."; }));
    CHECK(here.stage().kelvaroPerform->tempo == 0.5f);

    const auto page =
        here.await(Gallery::getAllBeatsByStatusWebRequestAsync({{"page", 1}, {"status", "published"}}));
    // The second pair of parentheses is needed because doctest can't take apart an expression with
    // && in it.
    CHECK((page && page->success));
}

TEST_CASE_FIXTURE(Siblings,
                  "whose tablet sleeps while another opens the room anew keeps what the other never had") {
    press("shareStage");
    REQUIRE(here.waitUntil([&] { return here.await(fib_zindleTunesReference()->get()).exists(); }));
    pressThere("joinStage");
    REQUIRE(endAlike([](const Scene&) { return true; }));
    // The other leaves before the note is played, so its stage never has it.
    stepsThere({"tap together", "wait 0.5", "tap stopSharing", "tap togetherPanel/done", "wait 0.5"});
    here.stage().addCharacterNote(0, noteAt(0.5f));
    here.wait(0.1);
    // The room has heard of the note by then; and who is silent for long counts as gone.
    here.await(fib_zindleTunesReference()->child(CloudNodes::room).child("members").remove());
    here.wait(0.1);
    here.step("cloud away");
    pressThere("shareStage");
    // A new tune id on the other device shows that it has begun afresh. Only then may this one
    // wake, or it could still find the old room.
    REQUIRE(here.waitUntil([&] { return other.step("wait 0.05").id != here.stage().tuneId; }));
    here.step("cloud fine");
    // The newly opened room wins on the stage, and the note goes from it; the list of tunes must
    // then show that it was kept.
    CHECK(endAlike([](const Scene& scene) { return !hasNote(scene); }));
    here.steps({"tap tunes", "wait 0.5", "see \"Tune 2\""});
}

TEST_CASE_FIXTURE(Siblings,
                  "a group activity tells a newcomer the stage, carries notes, and falls silent again") {
    here.stage().kelvaroPerform->changeTempo(2.5f);
    // The tempo is set before the activity begins, so no message tells of that change; the
    // newcomer has to be given the stage as it is.
    beginGroupActivity();
    REQUIRE(endAlike([](const Scene& scene) { return scene.speed == 2.5f; }));

    here.stage().addCharacterNote(0, noteAt(0.5f));
    other.step("tap remove1");
    CHECK(endAlike(
        [](const Scene& scene) { return hasNote(scene) && scene.charactersInOrder[1] == Perform::nobody; }));

    // Who was sent away by one child can be had back by the other.
    here.steps({"wait 4", "tap takeBack"});  // "Started sharing" lies before it
    CHECK(endAlike([](const Scene& scene) { return scene.charactersInOrder[1] != Perform::nobody; }));

    here.stage().nextBackground();
    here.wait(0.05);
    other.step("tap remove3");
    // Two changes that nearly meet: which one stays is left open, only that both devices settle on
    // the same.
    CHECK(endAlike([](const Scene&) { return true; }));

    // Whoever sends somebody away and calls them again can bring back what another child has played there.
    stepsThere(
        {"tap remove0", "wait 0.5", "tap choose0/add-wobbin", "wait 0.5", "tap takeFlute", "wait 0.5"});
    // Clip 0 must be empty on both devices before it is taken back, or finding the note again
    // would prove nothing.
    REQUIRE(endAlike([](const Scene& scene) { return scene.clips[0].notes.empty(); }));
    other.step("tap takeBack");
    CHECK(endAlike(hasNote));

    here.steps({"tap tunes", "wait 0.5", "tap readyTune/load", "tap askLoad/card/yes"});
    CHECK(endAlike([](const Scene& scene) { return scene.speed != 2.5f; }));
    // Devices that answered each other's changes with new ones would raise the revision though
    // nobody plays. Twenty rounds give the other at least 20 * 0.05 = 1 second to do so.
    const int revision = here.stage().revision();
    for (int i = 0; i < 20; ++i) endAlike([](const Scene&) { return true; });
    CHECK(here.stage().revision() == revision);

    // What a child does just before it leaves still reaches the others.
    here.stage().addCharacterNote(0, noteAt(0.5f));
    // Leaves by opening another scene, with no wait after the note, so the note must go out on the
    // way.
    here.open("PerformScenes");
    CHECK(here.waitUntil([&] { return hasNote(other.step("wait 0.05")); }));
}

TEST_CASE_FIXTURE(Siblings, "whoever drops out of a group activity ends with the same stage as the others") {
    beginGroupActivity();
    const auto messages = fib_zindleTunesReference()->child("groupActivity").child("messages");
    const auto changeHere = [&](int times) {
        for (; times > 0; --times) {
            here.stage().nextBackground();
            here.wait(0.1);
            // Reading the messages takes a trip to the server and back, which gives each change
            // time to go out as a message of its own before the next.
            here.await(messages.get());
        }
    };
    other.step("cloud away");
    other.step("tap remove1");
    changeHere(2);
    other.step("cloud fine");
    CHECK(endAlike([](const Scene&) { return true; }));  // whoever's change arrives last wins

    // So long that the first messages are gone.
    other.step("cloud away");
    // The note comes before the 15 changes, so its message is among those that are gone. The other
    // can only have it from the whole stage, not by catching up on messages.
    here.stage().addCharacterNote(0, noteAt(0.5f));
    changeHere(15);
    other.step("cloud fine");
    CHECK(endAlike(hasNote));

    stepsThere({"tap together", "wait 0.5", "tap stopSharing", "tap togetherPanel/done", "wait 0.5"});
    // Happens while the other has left of its own accord, which must bring it up to date on return
    // just as a lost connection does.
    here.stage().removeSelectedCharacterNew(3);
    here.wait(1);
    pressThere("jam");
    CHECK(endAlike([](const Scene& scene) { return scene.charactersInOrder[3] == Perform::nobody; }));
}

TEST_CASE_FIXTURE(TwoDevices, "a student shares the school's stage") {
    const UserManagerScript& teacher = *UserManagerScript::instance;
    // The group is stored under the teacher's id, and the student's access is for a player in that
    // group. Account, group and player are therefore set up before the access is asked for.
    const std::string owner = teacher.session.fib_currentUserId();
    here.await(teacher.services.FIBCreateAccount("school", "Hill"));
    here.await(
        cloud().database.root().child("users-groups").child(owner).child("red").set({{"name", "Red"}}));
    here.await(cloud().call(
        "createPlayerGroupMember",
        {{"ownerId", owner}, {"groupId", "red"}, {"playerId", "ida"}, {"updates", {{"name", "Ida"}}}}));
    const auto login = here.await(teacher.services.FIBCreateRemoteAccess("ida", "red", "Ida"));
    REQUIRE(login.Success());
    // The second device has no account until here; obeys() signs it in with the name and password
    // just made.
    other.step("student " + login.Value().userName + " " + login.Value().password);

    here.stage().kelvaroPerform->changeTempo(2.5f);
    press("shareStage");
    REQUIRE(here.waitUntil([&] { return here.await(fib_zindleTunesReference()->get()).exists(); }));
    pressThere("joinStage");
    REQUIRE(endAlike([](const Scene& scene) { return scene.speed == 2.5f; }));
    other.step("tap remove1");
    here.stage().nextBackground();
    CHECK(endAlike([](const Scene& scene) {
        return scene.background == 1 && scene.charactersInOrder[1] == Perform::nobody;
    }));

    // A new tune that is undone at once isn't begun after all when the room has heard of it.
    here.stage().addCharacterNote(0, noteAt(0.5f));
    REQUIRE(endAlike(hasNote));
    // On a slow connection 0.1 seconds are too short for an answer, so the new tune is undone
    // while word of it is still on its way. The 10 seconds let that word arrive late, and the note
    // must survive it.
    stepsThere({"cloud slow", "tap newTune", "wait 0.5", "tap yes", "wait 0.1", "tap takeBack", "wait 10",
                "cloud fine"});
    CHECK(endAlike(hasNote));
}

TEST_CASE_FIXTURE(OnStage,
                  "each player of a device finds their own stage again, and their own tune, until they go") {
    stage().kelvaroPerform->changeTempo(3);
    signUp();
    // Goes to PerformScenes before changing the player, so the open stage is left while it still
    // belongs to the one who played on it. The scene opened afterwards then belongs to the new
    // player.
    const auto visit = [&](const std::string& player, const std::string& scene) {
        wait(0.1);
        open("PerformScenes");
        UserManagerScript::instance->SetCurrentPlayerId(player);
        open(scene);
        wait(1);
    };
    // Leaves the stage before the copy, so that the tempo of 3 is among what "ida" is given.
    visit("", "PerformScenes");
    Belongings::copy({}, "ida", Belongings::list({}));  // as the first player of a new family
    visit("ida", "KelvaroPerform");
    CHECK(stage().kelvaroPerform->tempo == 3);
    stage().kelvaroPerform->changeTempo(0.5f);
    visit("bo", "KelvaroPerform");
    CHECK(stage().kelvaroPerform->tempo != 0.5f);
    visit("ida", "KelvaroPerform");
    CHECK(stage().kelvaroPerform->tempo == 0.5f);

    // Looks the machine up each time, since every visit opens the scene anew, and gives a copy
    // that stays good after it has closed.
    const auto firstSlot = [] { return world().find<MusicMachine>()->tune().channels[0][0]; };
    visit("ida", "KelvaroMusicMachine");
    const Machine::Slot before = firstSlot();
    step("drag colourB slot1");
    const Machine::Slot idas = firstSlot();
    visit("bo", "KelvaroMusicMachine");
    // "bo" must find the slot as it was before "ida" dragged a colour there.
    CHECK(firstSlot() == before);
    visit("ida", "KelvaroMusicMachine");
    CHECK(firstSlot() == idas);

    // "bo" is the current player while "ida" is forgotten, so no stage of hers is open that could
    // be kept again on leaving.
    visit("bo", "PerformScenes");
    UserManagerScript::instance->forgetPlayer("ida");
    visit("ida", "KelvaroPerform");
    CHECK(stage().kelvaroPerform->tempo != 0.5f);
    visit("ida", "KelvaroMusicMachine");
    CHECK(firstSlot() == before);
}

TEST_CASE("a stage bears whatever peers say") {
    // Sends 300 messages, as the count runs from 0 to 299. The fixed seed keeps the run the same
    // from one time to the next, and a broken rule arrives as an exception.
    CHECK_NOTHROW(pesterStage(/*seed=*/1, [](long sent) { return sent < 300; }));
}

TEST_CASE_FIXTURE(OnStage, "playing together takes an account and a room, and odd messages change nothing") {
    tap("together");
    CHECK(notice().starts_with("Sharing needs an account"));
    signUp();
    stage().kelvaroPerform->changeTempo(0.5f);
    steps({"tap together", "wait 0.5", "tap joinStage", "wait 1"});
    CHECK(notice() == "Nobody has shared a stage yet.");
    // A join that finds nobody must leave the stage's own tempo alone.
    CHECK(stage().kelvaroPerform->tempo == 0.5f);

    steps({"cloud away", "wait 1", "tap together", "wait 0.5", "tap jam", "wait 1"});
    CHECK(notice().starts_with("There is no connection to the others"));
    // A start that failed must not leave the panel showing that it shares.
    CHECK_FALSE(world().find<TogetherPanel>()->isSharing());
    steps({"cloud fine", "wait 1", "tap together", "wait 0.5", "tap jam", "wait 6"});
    CHECK(notice() == "Started sharing..");
    // This time the connection goes while the activity runs, and the notice has to come without
    // anybody pressing a button.
    steps({"cloud away", "wait 7"});
    CHECK(notice().starts_with("There is no connection to the others"));

    const Scene before = stage().captureScene();
    // They range from no text at all, through a scene that is cut off, to notes for character 9 or
    // at the time -5. Each is handed over directly, so the lost connection doesn't matter, and the
    // stage is compared once after the last.
    for (const char* json :
         {"", "[]", R"({"name":"Unknown"})", R"({"name":"SyncScene","content":"{\"pages\":"})",
          R"({"name":"SyncScene","content":"{}"})", R"({"name":"LoadScene","content":"7"})",
          R"({"name":"AddCharacterNote","content":"{\"characterNr\":9,\"m\":60}"})",
          R"({"name":"AddCharacterNote","content":"{\"characterNr\":2,\"m\":60}"})",
          R"({"name":"AddCharacterNote","content":"{\"t\":-5}"})"})
        world().find<KelvaroPerformSharePlay>()->OnJsonReceived(json);
    CHECK(stage().captureScene() == before);
}

TEST_CASE("a device is there around its last sign of life, and not for ever by a clock that runs ahead") {
    Stage stage;
    const DateTime now = cloud().now();
    // Only the first names std::pair, from which the type of the others is deduced. 20 seconds to
    // either side still count and 60 don't, so the limit lies between them, and it holds for the
    // future as well as the past.
    for (const auto& [seconds, isThere] :
         {std::pair(0, true), {-20, true}, {20, true}, {-60, false}, {60, false}, {1e9, false}}) {
        CAPTURE(seconds);
        CHECK(Presence::read(Presence{now, now.plus(seconds)}.json()).has_value() == isThere);
    }
}
