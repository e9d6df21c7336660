/*
 * Goes through the screens around the picture challenges by taps: telling and its recorder, the
 * results, the making and deleting of a profile, the challenge editor and an older picture picker.
 * Most cases about telling begin with a Storyteller, for whom a speech file serves as the
 * microphone and the first challenge is already solved. From there they keep, lose, interrupt or
 * switch off the recording, and check the narrator, the saved file and whether the scene takes
 * input again. The waits matter, as they let dialogs, speech and changes of scene run their
 * course.
 */
#include "challenges/editor/JLevelCreator.h"
#include "challenges/results/BackendScrollView.h"
#include "engine/files/Files.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/microphone/Microphone.h"
#include "engine/scene/Scenes.h"
#include "playerdata/UserManagerScript.h"
#include "tests/DiskTrouble.h"
#include "tests/Stage.h"
#include "tests/challenges/PictureVisit.h"

using namespace engine;
using namespace Kelvaro;

namespace {

void tapAndArrive(PictureVisit& adult, const std::string& what, const std::string& scene) {
    adult.tap(what);
    // The name of the active scene ends the wait, so it holds however long the change takes.
    adult.waitUntil([&] { return scenes().activeName() == scene; });
    adult.wait(1.2);
}

/// Has done the first thing that was asked, and is about to tell of it.
struct Storyteller : PictureVisit {
    Storyteller() : PictureVisit(KELVARO_ASSETS "/speech/challenges/browse.ogg") {
        enter("Farm", LevelKind::instructions);
        // Set before the challenge is solved, since it is the solving that brings up the recorder.
        manager().narrative = true;
        solveChallenge();
        wait(2.5);
    }
};

// The clip must have at least one sample, as the maximum of an empty range is undefined. Silence
// gives 0, so a value above 0.1 shows that something was heard.
float loudestOf(const AudioClip& clip) { return std::ranges::max(clip.samples()); }

}  // namespace

TEST_CASE("what a child tells is recorded, heard, recorded again, kept, and heard in the results") {
    PictureVisit child(KELVARO_ASSETS "/speech/challenges/browse.ogg");
    child.open("Map_Pictures");
    child.wait(1);
    UserManagerScript::instance->pdata().SetStudentsName("Ida");
    // Telling is switched on by the child's own tap here, and not through the manager as in
    // Storyteller.
    child.tap("telling");
    child.enter("Kitchen", LevelKind::instructions);
    child.solveChallenge();
    child.wait(2.5);
    CHECK_FALSE(child.scene().acceptsInput());
    // The first take is never stopped by a tap: within the twelve seconds it has to end by itself,
    // or it couldn't be played. It is then thrown away, and the second one, which ends when the
    // window loses focus, is kept.
    for (const double seconds : {12., 1.}) {
        child.tap("record");
        child.wait(seconds);
        if (seconds < 10) {  // another window comes to the front
            child.engine().setFocus(false);
            CHECK_FALSE(microphone().isRecording());
            child.engine().setFocus(true);
        }
        child.tap("playRecording");
        CHECK(loudestOf(*child.scene().narrator->get<AudioSource>()->clip) > 0.1f);
        CHECK(audio().volume(AudioGroup::Music) == 0);
        child.tap(seconds > 1 ? "retake" : "keep");
    }
    const std::string file = files().read("../Wendrel/Ida/Recordings/S2 C1.wav").value_or("");
    // 44 bytes of WAV header and 441000 samples of two bytes make 882044. The size is that of a
    // full recording, although the take that was kept lasted about a second.
    CHECK(file.size() == 44 + 2 * 441000);
    child.wait(3.2);
    CHECK(audio().volume(AudioGroup::Music) == 1);
    // Otherwise the recorder would come up after the remaining challenges, too, and hold up
    // solveLevel.
    child.manager().narrative = false;
    child.solveLevel();

    // The results below can come only from what was saved, as the program starts anew.
    child.restart();
    child.open("PictureProfiles");
    child.wait(0.5);
    tapAndArrive(child, "Ida", "LevelSelection");
    tapAndArrive(child, "Results", "PictureResults");
    const auto& panel = *world().find<BackendScrollViewButton>();
    CHECK(panel.levelName->text == "Kitchen");
    CHECK(panel.image->picture != panel.noImageSprite);
    CHECK(panel.time->text != "0 sek");
    const AudioSource& speaker = *panel.playRecordingsButton->get<AudioSource>();
    // Nothing was told at the second challenge, so its button must stay silent; the first one
    // shows that the speaker does work.
    child.tap("recording2");
    CHECK_FALSE(speaker.isPlaying());
    child.tap("recording1");
    REQUIRE(speaker.isPlaying());
    CHECK(loudestOf(*speaker.clip) > 0.1f);
    child.see("Put the cake on the table.");
    // No questions were played, so there is nothing to show in detail.
    child.tap("Questions");
    child.missing("details");
}

TEST_CASE("a child hears that the disk couldn't take what was told, and goes on") {
    Storyteller child;
    child.tap("record");
    child.wait(1);
    child.tap("record");
    {
        // The disk is full only as long as this object lives, which covers the tap on "keep" and
        // the half second after it.
        const FullDisk disk(4096);
        child.tap("keep");
        child.wait(0.5);
    }
    child.tap("retake");  // too late
    // The late tap must neither cut the message short nor bring the recorder back.
    CHECK(child.scene().narrator->isSaying(child.scene().microphone->notSaved));
    child.wait(12);
    CHECK(child.scene().acceptsInput());
}

TEST_CASE("pulling out the microphone ends what the child tells, which is kept as far as it was heard") {
    Storyteller child;
    child.tap("record");
    child.wait(1);
    microphone().unplug(microphone().devices().front());
    child.wait(0.5);
    // There was no second tap on "record": losing the device has ended the recording, and it can
    // be played at once.
    child.tap("playRecording");
    CHECK(loudestOf(*child.scene().narrator->get<AudioSource>()->clip) > 0.1f);
}

TEST_CASE("a child who leaves while telling is listened to no longer") {
    Storyteller child;
    child.tap("record");
    child.wait(1);
    // Without this, the last check would also pass if nothing had ever been recorded.
    REQUIRE(microphone().isRecording());
    child.tap("home");
    child.waitUntil([] { return scenes().activeName() == "Map_Pictures"; });
    child.wait(1);
    CHECK_FALSE(microphone().isRecording());
}

TEST_CASE(
    "what a child has told stays when they leave without a tick, unless they had kept something before") {
    Storyteller child;
    const auto tellAndLeave = [&](double seconds) {
        // The first tap starts the recording and the second ends it. Nobody taps "keep" before
        // going home, so what is read at the end was saved by leaving.
        child.tap("record");
        child.wait(seconds);
        child.tap("record");
        child.tap("home");
        child.waitUntil([] { return scenes().activeName() == "Map_Pictures"; });
        return files().read(child.manager().folder()->recording(1, 1));
    };
    const auto comeAgain = [&] {
        child.enter("Farm", LevelKind::instructions);
        child.solveChallenge();
        child.wait(2.5);
    };
    CHECK_FALSE(tellAndLeave(0.3));  // a slip, which would keep out what is told later
    comeAgain();
    const auto told = tellAndLeave(1);
    REQUIRE(told);
    comeAgain();
    // The longer take is told in the same place, but the file must still hold the earlier one,
    // byte for byte.
    CHECK(tellAndLeave(2) == told);
}

TEST_CASE("who asks while the microphone waits, or waits too, hears what to do with it") {
    Storyteller child;
    const Narrator& narrator = *child.scene().narrator;
    const MicrophoneButton& recorder = *child.scene().microphone;
    // Waits for silence before asking, as a clip that is still running from before would pass for
    // the answer.
    const auto isTold = [&](const Narrator::Clip& clip) {
        while (!narrator.isSilent()) child.wait(0.1);
        child.tap("mascot");
        return narrator.isSaying(clip);
    };
    CHECK(isTold(recorder.invitation));
    while (!narrator.isSilent()) child.wait(0.1);
    // Nobody taps anything in these twenty seconds, so the narrator has to repeat the invitation
    // unasked.
    child.wait(20.5);
    CHECK(narrator.isSaying(recorder.invitation));
    child.tap("record");
    child.wait(0.6);
    CHECK_FALSE(isTold(recorder.invitation));  // it would be on the recording
    child.tap("record");
    CHECK(isTold(recorder.optionsExplained));
}

TEST_CASE("telling that is switched off while the microphone waits is called off") {
    Storyteller child;
    child.see("record");
    child.tap("settings");
    child.wait(0.6);
    child.tap("tellSwitch");
    child.press("escape");
    child.wait(3);
    child.missing("recorder");
    CHECK(child.scene().acceptsInput());
    // Counted from 0: the first challenge is done and the second is on, so calling off the
    // recorder didn't hold up the level.
    CHECK(child.scene().steps->activeChallenge == 1);
}

TEST_CASE_FIXTURE(PictureVisit, "the next child isn't asked to tell because the one before liked to") {
    open("Map_Pictures");
    wait(1);
    tap("telling");
    open("Map_Pictures");
    wait(1);
    CHECK(world().findByName("telling")->child("on")->isActive());
    manager().selectPlayer("bo", "Bo");
    // Set by hand after Bo was selected, so that a false below can come only from opening the map
    // for him.
    manager().narrative = true;
    open("Map_Pictures");
    wait(1);
    CHECK_FALSE((manager().narrative || world().findByName("telling")->child("on")->isActive()));
}

TEST_CASE_FIXTURE(PictureVisit, "without a microphone the level goes on, and says so once") {
    enter("Farm", LevelKind::instructions);
    manager().narrative = true;
    // The message is due after the first challenge only. In that round it is looked at again 0.3
    // seconds before its end, to show that nothing cuts it off.
    for (const bool isSaid : {true, false}) {
        solveChallenge();
        wait(1.4);
        CHECK(scene().narrator->isSaying(scene().microphone->noMicrophone) == isSaid);
        missing("recorder");
        if (isSaid) wait(scene().narrator->secondsLeft() - 0.3);
        CHECK(scene().narrator->isSaying(scene().microphone->noMicrophone) == isSaid);  // to its end
        wait(3);
        CHECK(scene().acceptsInput());
    }
}

TEST_CASE_FIXTURE(PictureVisit,
                  "a profile is made under a usable name, plays, and is deleted with its files") {
    open("LoadingScene");
    wait(4);
    for (const char* thing : {"profileButton", "toolsTab", "pictureProfiles"}) tap(thing);
    wait(2);
    passGate();
    wait(3);
    REQUIRE(engine::scenes().activeName() == "PictureProfiles");
    // Gives the names below something to clash with: " bo" is refused as well, so neither blanks
    // nor capitals make a name new. The others are empty or would lead to another folder.
    manager().savedUsers.push_back(std::make_shared<JUser>(JUser{.userName = "Bo"}));
    for (const char* name : {"", "Bo", " bo", "..", "a/b", "../Bo"}) CHECK_FALSE(manager().isFreeName(name));
    tap("New profile");
    wait(0.6);
    // There is no name yet, so this brings up a message and not a profile; "Ok" closes it.
    tap("Create");
    tap("Ok");
    tap("nameField/Field");
    type(" Ann ");
    tap("skin3");
    tap("face2");
    tap("hues");
    tapAndArrive(*this, "Create", "LevelSelection");
    const JUser& ann = *manager().selectedUser;
    // The blanks around the name are gone. Faces and skins count from 0 in the profile, so face2
    // is 1 and skin3 is 2.
    CHECK(std::tuple(ann.userName, ann.userProfileNr, ann.skinSelection) == std::tuple("Ann", 1, 2));
    CHECK(ann.hairColor[2] > ann.hairColor[0]);  // the middle of the bar is turquoise

    tap("Words");
    wait(1);
    tapAndArrive(*this, "Beach", "Picture_Beach");
    solveLevel();
    CHECK(ann.starsOf(LevelKind::wordBook, 2) == JUser::Stars{1, 1, 1});
    CHECK_FALSE(
        UserManagerScript::instance->pdata().TryGetJLevelProgress("Pictures", 8));  // an adult tried it
    const std::string picture = "../Wendrel/Ann/Screenshots/3 words.png";
    // Checked while the profile exists, so that its absence after the deletion means something.
    // The picture's index 2 becomes a 3 in the file name.
    CHECK(files().exists(picture));

    wait(2);
    tapAndArrive(*this, "continue", "LevelSelection");
    tap("delete");
    missing("deleteDialog");  // children come here, too
    passGate();
    tapAndArrive(*this, "Delete", "PictureProfiles");
    missing("Ann");
    see("Bo");
    CHECK_FALSE(files().exists(picture));
}

TEST_CASE_FIXTURE(PictureVisit, "the editor drafts challenges from the actions that are chosen") {
    open("ChallengeEditor");
    wait(0.3);
    JLevelCreator& editor = *world().find<JLevelCreator>();
    CHECK(editor.actionListDropDown->options.size() == 21);
    tap("Choose a background");
    wait(0.6);
    tap("beach");
    CHECK(editor.selectedBackgroundImage2->picture->path().find("Scene3") != std::string::npos);
    // Once with no actions and once with three. The numbers are places in the drop-down list, and
    // the three come back in the same order as the title of the draft.
    for (const auto& actions : {std::vector<int>{}, {2, 5, 16}}) {
        tap("newChallenge");
        wait(0.6);
        tap("instruction/Field");
        type("Look!");
        for (int action : actions) {
            editor.actionListDropDown->selectedIndex = action;
            tap("Add this action");
        }
        tap("hear");
        tap("Places and results");
        // Two taps more than there are actions: five for three, two for none. The surplus must add
        // no steps.
        for (std::size_t taps = 0; taps < actions.size() + 2; ++taps) tap("largeBackground");
        // Tapped once, yet the draft ends up with as many results as it has actions.
        tap("result4");
        press("escape");
        wait(0.3);
        tap("Done");
        CHECK(editor.selectedChallenge->instructionAudio->length() > 0.2);
        CHECK(editor.selectedChallenge->correctSteps.size() == actions.size());
        CHECK(editor.selectedChallenge->results.size() == actions.size());
        CHECK(editor.selectedChallenge->actions.size() == actions.size());
        CHECK(editor.selectedChallenge->instructionText == "Look!");
    }
    see("Empty challenge");
    see("Put a ring around it->Color it red->Tap the number");

    // With the panel already closed, two more presses of Escape must leave the editor open and its
    // drafts in place.
    press("escape");  // once too often
    wait(0.3);
    press("escape");
    wait(0.3);
    see("Empty challenge");
    tap("home");
    tapAndArrive(*this, "Leave", "PictureProfiles");
}

TEST_CASE("the older picker leafs round, and a scene button shows the extras in place of its object") {
    Stage stage(R"([{"name": "picker", "SpriteRenderer": {},
        "ProfileManager": {"profileImg": ".", "profileSprites": ["pictures/animals/cow.svg", "pictures/animals/pig.svg", "pictures/animals/hen.svg"]},
        "ButtonScript": {"objectToShowOrHide": "main", "extraObjectsToUse": ["extra"]}},
        {"name": "main"}, {"name": "extra", "active": false}])");
    SceneObject& picker = stage.object("picker");
    // Steps back from the first picture, the cow, and so arrives at the last of the three.
    picker.send("ChangeImage", false);
    CHECK(stage.the<SpriteRenderer>().picture->name() == "hen");
    // Each of the two messages turns its own objects over: the first hides "main", the second
    // shows "extra".
    picker.send("showOrHideGO");
    picker.send("showOrHideAllExtraGOs");
    CHECK_FALSE(stage.object("main").isActive());
    CHECK(stage.object("extra").isActive());
}
