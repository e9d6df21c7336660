/*
 * Plays the picture levels by touch, as a child would, and checks what is counted, shown, said and
 * saved. A case typically enters a picture with a kind of level and a setting, acts by taps and
 * drags, lets time pass and then compares faults, scores, visible objects or files. The pauses
 * matter: a task, a question or a round of words needs time to open before the next touch. Fixture
 * cases start afresh, while a case that makes its own child keeps one player through its loop. The
 * last case needs no level and builds a small stage instead.
 */
#include "app/helpers/GHSpriteOwner.h"
#include "challenges/picture/BlackAndWhite.h"
#include "engine/files/Files.h"
#include "engine/scene/Scenes.h"
#include "playerdata/UserManagerScript.h"
#include "tests/Stage.h"
#include "tests/challenges/Drawn.h"
#include "tests/challenges/PictureVisit.h"

using namespace engine;
using namespace Kelvaro;

// Goes through the menus instead of using enter(), so the map, the way from level to level and the
// saving are covered too. level1 is tapped just once; after that the map offers the next level by
// itself, and the loop waits for its playButton.
TEST_CASE("all nine picture levels are reached by taps and played to three stars") {
    PictureVisit child;
    child.wait(1);
    PData& player = UserManagerScript::instance->pdata();
    player.AddCollectedKey("FoodKey");
    player.AddAnimatedKey("FoodKey");
    child.open("LoadingScene");
    child.wait(4);
    // Each swipe is a touch of its own, lifted before the pause, so that the next one can take
    // hold of the courses again.
    for (int swipes = 0; swipes < 4; ++swipes) {
        child.hold(1, "courses");
        child.move(1, Vec2(60, 200));
        child.release(1);
        child.wait(1);
    }
    child.tap("Pictures");
    child.wait(4);
    child.tap("level1");
    for (int level = 0; level < 9; ++level) {
        CAPTURE(level);
        if (level == 3) {  // the first time with more than six stars
            child.waitUntil([] { return world().findByName("KelvaroReview") != nullptr; });
            child.wait(1.5);
            child.tap("closeReview");
        }
        child.waitUntil([] { return world().findByName("playButton") != nullptr; });
        child.wait(1);
        child.tap("playButton");
        child.waitUntil([&] { return world().find<JScene>() && child.scene().acceptsInput(); });
        child.wait(0.6);
        // The kinds take turns: level 5 must be of kind 2, as 5 % 3 is 2.
        CHECK(child.scene().levelType == level % 3);
        child.solveLevel();
        CHECK(child.scene().faults == 0);
        // The result may be null if nothing was stored, so that is tested before the stars are
        // read.
        const auto* result = UserManagerScript::instance->pdata().TryGetJLevelProgress("Pictures", level);
        CHECK((result && result->GetStarCount() == 3));
        child.wait(12);
        child.tap("continue");
        child.waitUntil([] { return scenes().activeName() == "Map_Pictures"; });
    }
    REQUIRE(child.manager().savedUsers.size() == 1);
    CHECK(child.manager().savedUsers[0]->userName == "Player");
    // Nine levels with three stars each.
    CHECK(child.manager().savedUsers[0]->getUserStarCount() == 27);
}

// Counts sample points instead of comparing boxes, since the see-through parts of a picture hide
// nothing. Each thing is sampled every 4 units of the stage, and each point where it is drawn is
// looked for under the furniture, beyond the edge of the window and behind the things in front.
TEST_CASE_FIXTURE(PictureVisit,
                  "whatever may be counted or asked for is in full view, in a window of any shape") {
    for (const auto& [width, height] : {std::pair(640, 360), {1280, 360}, {480, 480}})
        for (const char* picture : {"Farm", "Kitchen", "Beach"}) {
            resize(width, height);
            enter(picture, LevelKind::questions);  // the first one takes a shelf
            std::vector<Rect> furniture;
            for (const char* name :
                 {"shelf", "chalkBoard", "mascot", "home", "settings", "hintButton", "gauges"})
                furniture.push_back(placeOf(name));
            std::vector<Drawn> things;  // the foremost last
            for (const auto& thing : paper().children()) things.emplace_back(*thing);
            for (std::size_t i = 0; i < things.size(); ++i) {
                int all = 0, covered = 0, behind = 0;
                const Rect& area = things[i].area;
                for (float x = area.min.x; x < area.max().x; x += 4)
                    for (float y = area.min.y; y < area.max().y; y += 4) {
                        const auto hides = [&](const Drawn& other) { return other.covers({x, y}); };
                        // Points where the thing itself is see-through count neither for nor
                        // against it.
                        if (!hides(things[i])) continue;
                        ++all;
                        // The furniture and the window are measured on the screen, the things on
                        // the stage, so the point is needed in both.
                        const Vec2 pixel = onScreen({x, y});
                        // Both reasons are joined into one bool, so a point that is outside and
                        // also under furniture adds 1, not 2.
                        covered +=
                            !Rect{Vec2(0), Vec2(width, height)}.contains(pixel) ||
                            std::ranges::any_of(furniture, [&](auto& each) { return each.contains(pixel); });
                        // Starts after the thing itself, as the later children lie in front of it.
                        behind += std::any_of(things.begin() + long(i) + 1, things.end(), hides);
                    }
                INFO(paper().child(int(i))->name, " in ", width, "x", height);
                // Less than a twentieth may be lost to furniture or the edge, and less than a
                // quarter to other things: of 400 points at most 19 and 99. A thing without a
                // single drawn point fails as well, since 0 < 0 is false.
                CHECK(covered * 20 < all);
                CHECK(behind * 4 < all);
            }
        }
}

// The first two drops are the only faults. The count is compared again after each harmless act and
// must stand at 2 to the end, also after the tasks that are solved in between.
TEST_CASE_FIXTURE(PictureVisit, "a wrong thing or a wrong place is a fault, the bin and a tap are none") {
    enter("Farm", LevelKind::instructions);
    // Both are read before anything moves; home is compared later with the place the pig has gone
    // back to.
    const Vec2 mud = placeOf("mud").center(), home = placeOf("item_pig").center();
    carry("item_dog", mud);
    carry("item_pig", placeOf("barn").center());
    CHECK(scene().faults == 2);
    carry("item_pig", middleOf(*scene().recyclePlacement));
    tap("item_pig");
    wait(0.6);
    CHECK(scene().faults == 2);
    CHECK(glm::distance(placeOf("item_pig").center(), home) < 1);

    wait(3);
    // Two presses make two rereads, and yet a single hint.
    for (int presses = 0; presses < 2; ++presses) tap("hintButton");
    see("helpImage");
    CHECK(scene().reReads == 2);
    CHECK(scorer().hintsGiven == 1);
    carry("item_dog", placeOf("item_dog").center() + Vec2(12, 8));  // a tap that slips
    CHECK(scene().faults == 2);
    carry("item_pig", mud);
    see("challenge1_pig");
    missing("helpImage");
    // The task is solved by now, but with faults and a hint behind it, and it isn't counted as
    // correct.
    CHECK(scorer().correct == 0);

    // skipToChallenge solves as soon as it is called, so the pause it makes between tasks has to
    // be made here first.
    wait(1.8);
    skipToChallenge(4);
    // Let go over another card, the first one isn't chosen: no fault comes of it, and step 0 is
    // still expected.
    hold(1, "item_numbers2");
    move(1, "item_numbers4");  // thinks better of it
    release(1);
    CHECK(scene().faults == 2);
    CHECK(scene().steps->challenge()->expectedStep() == 0);
}

// Uses tasks of both sorts. The frog is dropped while the duck is still to come, and its own
// result must appear, not the duck's. With the number cards and the pencils, the right thing at
// the wrong time is a fault.
TEST_CASE_FIXTURE(PictureVisit,
                  "steps in any order show the result of what was dropped, and others keep their order") {
    enter("Farm", LevelKind::instructions);
    skipToChallenge(2);
    carry("item_frog", placeOf("pond").center());
    see("challenge3_frog");
    missing("challenge3_duck");
    missing("item_frog");

    // Finishes the task the frog began, as solveChallenge passes over a step that isn't expected.
    skipToChallenge(4);
    tap("item_numbers2");
    CHECK(scene().faults == 1);
    tap("item_numbers3");
    tap("item_numbers4");  // while the right card is green
    CHECK(scene().faults == 1);
    // Time for the cards to finish and for the next task to open.
    wait(3.8);
    carry("pencils/green", placeOf("tractor").center());  // the sun comes first
    CHECK(scene().faults == 2);

    skipToChallenge(7);
    carry("item_balloon", placeOf("horse").center());  // counts anywhere
    CHECK(scene().steps->activeChallenge == 8);
}

// Two tasks of the Beach are used: one wants two shells in different colours, the next is free
// colouring. The single fault comes from the first, and must still be the only one after all the
// painting in the second.
TEST_CASE_FIXTURE(
    PictureVisit,
    "a pencil that was used is wrong where colours must differ, and the last challenge isn't scored") {
    enter("Beach", LevelKind::instructions);
    skipToChallenge(7);
    // What an earlier task brought in is still there, which gives the later check that it is
    // missing its meaning.
    see("challenge4_ring_kite");
    carry("pencils/pink", placeOf("shell2").center());
    REQUIRE(world().findAll<PencilScript>().size() == 1);
    CHECK(world().find<PencilScript>()->pencilNumber == 0);
    // The same pencil for the second shell is the fault; the blue one then completes the task.
    carry("pencils/pink", placeOf("shell1").center());
    CHECK(scene().faults == 1);
    carry("pencils/blue", placeOf("shell1").center());
    wait(2);

    for (const char* done : {"challenge4_ring_kite", "challenge6_boat", "challenge8_shell2"}) missing(done);
    const int rounds = scorer().totalChallenges;
    // Taken from the pencil itself, so the comparison holds whatever shade of green the paint box
    // has.
    const std::string green =
        world().findByName("paintBox")->child("green")->get<JDragObject>()->color.text();
    for (const std::string thing : {"boat", "palm", "shell2", "crab"}) {
        CAPTURE(thing);
        // Two pencils for each thing: the second colour must replace the first, and none of the
        // eight drops may be a fault.
        for (const char* pencil : {"paintBox/red", "paintBox/green"})
            carry(pencil, placeOf(thing == "crab" ? "challenge1_crab" : thing).center());
        see("challenge9_" + thing);
        CHECK(world().findByName("challenge9_" + thing)->get<Image>()->color.text() == green);
    }
    missing("challenge9_rock");  // behind the crab
    CHECK_FALSE(scene().instructions->text().empty());
    CHECK(scene().faults == 1);
    // Equal to the number taken before the painting, so the colouring added no round to the score.
    CHECK(scorer().totalChallenges == rounds);
    tap("colorAll");
    see("challenge9_kite");
    missing("challenge4_ring_kite");  // no part of the picture
    tap("colorIcon");
    wait(0.5);
    missing("paintBox/red");
}

// Setting 0 gives voice and text, setting 2 the text alone. After 14 seconds without a touch the
// text has gone from view, and it has to come back by itself.
TEST_CASE_FIXTURE(PictureVisit, "a child who does nothing gets the task again, aloud unless they only read") {
    for (const bool onlyReads : {false, true}) {
        CAPTURE(onlyReads);
        enter("Farm", LevelKind::instructions, onlyReads ? 2 : 0);
        const auto& task = *scene().steps->challenge();
        wait(14);
        missing(task.instructionText);
        const JChalkBoard& board = *scene().instructions->chalkBoardScript;
        // The text is looked for once the board has come to rest at chalkGoTo.
        waitUntil([&] { return board.get<Box>()->position == board.chalkGoTo->position; });
        see(task.instructionText);
        // The voice must be heard with setting 0 and not with setting 2, hence the comparison with
        // the opposite flag.
        CHECK(scene().narrator->isSaying(task.instructionAudio) != onlyReads);
    }
}

// The text of task 1 is cleared while task 0 is still open, so task 1 begins without one. The
// setting asks for reading alone, but with nothing to read the voice has to step in.
TEST_CASE_FIXTURE(PictureVisit, "a task without a text is heard, also by who only reads, and can be done") {
    enter("Farm", LevelKind::instructions, 2);
    scene().steps->challenges[1]->instructionText.clear();
    solveChallenge();
    wait(1.8);
    CHECK(scene().narrator->isSaying(scene().steps->challenge()->instructionAudio));
    solveChallenge();
    CHECK(scene().steps->activeChallenge == 2);
}

// The settings are opened right after the drop, without the 1.8 seconds that skipToChallenge
// leaves between tasks, so that the next task comes up beneath them. Five seconds there must add
// nothing to the clock, while one second after escape must.
TEST_CASE_FIXTURE(PictureVisit, "the clock stands still while the settings are open, also as a task begins") {
    enter("Farm", LevelKind::instructions);
    solveChallenge();
    tap("settings");
    wait(5);
    CHECK(scorer().currentTime == 0);
    press("escape");
    wait(1);
    CHECK(scorer().currentTime > 0);
}

// In the two kinds with dragging, finger 1 keeps its label over the tractor while finger 2 pulls
// at another and lets go over the barn; a fault would show that the second label had been taken.
// With questions, finger 1 gives the right answer and finger 2 then lifts off the wrong one.
TEST_CASE("a second finger takes nothing, and home in the middle of a level keeps no result") {
    const std::tuple<int, const char*, const char*> cases[]{{LevelKind::instructions, "item_pig", "item_dog"},
                                                            {LevelKind::questions, "Yes", "No"},
                                                            {LevelKind::wordBook, "word_cow", "word_sun"}};
    PictureVisit child;
    for (const auto& [kind, first, second] : cases) {
        CAPTURE(kind);
        child.enter("Farm", kind);
        child.hold(1, first);
        child.hold(2, second);
        if (kind == LevelKind::questions) {
            child.release(1);
        } else {
            child.move(1, "tractor");
            child.move(2, "barn");
        }
        child.release(2);
        CHECK(child.scene().faults == 0);
        child.tap("home");
        child.waitUntil([] { return scenes().activeName() == "Map_Pictures"; });
        // Lifted after the level was left, so that home is tapped in the middle of a drag. With
        // questions finger 1 is already up.
        if (kind != LevelKind::questions) child.release(1);
        // One child goes through all the cases, so nothing may have been saved by the earlier ones
        // either.
        CHECK(child.manager().savedUsers.empty());
    }
}

// Stops at the last task, the colouring. The stars are there before it is solved, while the image
// is written after something has been coloured. A replay that leaves without colouring must find
// the same bytes in the file afterwards.
TEST_CASE_FIXTURE(PictureVisit,
                  "a level counts from its last task on, and the colouring stays, though nobody ends it") {
    enter("Farm", LevelKind::instructions);
    skipToChallenge(int(scene().steps->challenges.size()) - 1);
    const PData& player = UserManagerScript::instance->pdata();
    CHECK(player.TryGetJLevelProgressStarCount("Pictures", 0) == 3);
    // Asks the open scene for its number, so it is called while a picture is on, not from the map.
    const auto image = [](int kind) { return manager().folder()->screenshot(scene().number, kind); };
    const std::string colored = image(LevelKind::instructions);
    CHECK_FALSE(files().exists(colored));
    solveChallenge();
    tap("home");
    // The file is read once the level has been left, so that whatever leaving it does is done.
    waitUntil([] { return scenes().activeName() == "Map_Pictures"; });
    const auto coloring = files().read(colored);
    REQUIRE(coloring);

    // Whoever plays it again without colouring leaves it as it is.
    for (const char* way : {"home", "done"}) {
        enter("Farm", LevelKind::instructions);
        skipToChallenge(int(scene().steps->challenges.size()) - 1);
        tap(way);
        wait(1);
        CHECK(files().read(colored) == coloring);
    }

    // Another way to play the picture has an image of its own.
    enter("Farm", LevelKind::questions);
    const std::string asked = image(LevelKind::questions);
    solveLevel();
    CHECK(files().exists(asked));
    CHECK(files().read(colored) == coloring);
}

// Setting 0 is voice and text, 1 the voice alone, 2 the text alone. Each round checks how the task
// is given at first, that it can be asked for again after a long pause, and that the level can
// still be ended without a fault.
TEST_CASE("each kind is heard, read or both as the setting says, and can be played so to its end") {
    PictureVisit child;
    UserManagerScript::instance->pdata().SetDifficulty(2);  // which is for music alone
    for (int kind = 0; kind < LevelKind::count; ++kind)
        for (int setting = 0; setting < 3; ++setting) {
            INFO("kind ", kind, ", setting ", setting);
            const bool isHeard = setting != 2, isRead = setting != 1;
            // The picture shifts with the setting, so each kind is played in all three: kind 1
            // gets Kitchen, Beach and Farm for the settings 0, 1 and 2.
            child.enter(std::array{"Farm", "Kitchen", "Beach"}[(kind + setting) % 3], kind, setting);
            const std::string text = child.scene().instructions->text();
            CHECK(child.scene().narrator->isSilent() != isHeard);
            isRead ? child.see(text) : child.missing(text);
            // In a word book the labels follow the setting too, with a text or a speaker on them.
            if (kind == LevelKind::wordBook)
                child.see("word_" + child.scene().wordbook->wordbookEntries[0].word +
                          (isRead ? "/text" : "/speaker"));
            child.wait(14);
            child.missing(text);
            // What there is to press depends on the setting: listen goes with a text, the mascot
            // with the voice alone.
            child.tap(isRead ? "listen" : "mascot");
            child.wait(0.5);
            CHECK_FALSE(child.scene().narrator->isSilent());  // whoever asks is told
            child.solveLevel();
            CHECK(child.scene().faults == 0);
            CHECK(child.scorer().result()->GetStarCount() >= 2);  // the clock ran while nothing was done
        }
}

// The first press takes the voice away and leaves the text. The second takes the text, which would
// leave nothing, so the voice comes back. After each press exactly one of the two is on.
TEST_CASE_FIXTURE(PictureVisit, "who switches off both the voice and the text keeps the one or the other") {
    enter("Farm", LevelKind::instructions);
    tap("settings");
    wait(0.6);
    const JUserManager& ways = *JUserManager::Instance;
    for (const auto& [pressed, isHeard] : {std::pair("listenSwitch", false), {"readSwitch", true}}) {
        tap(pressed);
        CHECK(ways.listenToInstructions == isHeard);
        CHECK(ways.readInstructions != isHeard);
    }
}

// The switch holds for the picture at hand, while readOnly and listenOnly are for all of them.
// Each choice is judged by opening the picture anew.
TEST_CASE_FIXTURE(PictureVisit, "a child can silence one picture, and only a grown-up all of them") {
    // Opens the scene directly, as enter() would set the instructions itself and so overwrite the
    // choice to be checked.
    const auto isHeardNextTime = [this] {
        open("Picture_Farm");
        return JUserManager::Instance->listenToInstructions;
    };
    const auto choose = [this](const char* way) {
        tap("settings");
        wait(0.6);
        tap(way);
        wait(0.5);
    };
    enter("Farm", LevelKind::instructions);
    choose("listenSwitch");
    CHECK(isHeardNextTime());
    // Left by escape instead of through the gate, this choice must not hold.
    choose("readOnly");
    press("escape");
    CHECK(isHeardNextTime());
    choose("readOnly");
    passGate();
    see("readOnly/chosen");
    CHECK_FALSE(isHeardNextTime());
    // No gate is passed this time, and the choice holds all the same.
    choose("listenOnly");
    CHECK(isHeardNextTime());
}

// The faults are a running count: one for No, one for the second tap on chick1 and one for the
// sheep before the horse. The other early, late or repeated taps must add nothing.
TEST_CASE_FIXTURE(PictureVisit, "a question counts only its own things, once, and only while it is open") {
    enter("Farm", LevelKind::questions);
    const JQuestions& questions = *scene().questions;
    wait(0.8);
    tap("paper/barn");  // no answer to yes or no
    CHECK(scene().faults == 0);
    tap("No");
    // The question was over with the first answer, so this one comes too late to count.
    tap("Yes");
    CHECK(scene().faults == 1);
    CHECK(scorer().totalChallenges == 1);
    wait(3.2);
    // The first tap answers; the other two find the question done and are no faults.
    for (int taps = 0; taps < 3; ++taps) tap("paper/cow");
    wait(1.5);
    CHECK(questions.activeQuestion == 2);
    solveQuestion();

    for (int taps = 0; taps < 2; ++taps) tap("paper/chick1");
    CHECK(scene().faults == 2);
    wait(3);
    tap("hintButton");
    // chick1 is already counted, so the hint has to point to one that is still to be found.
    CHECK(scene().helpImage->transform.position() == world().findByName("chick2")->transform.position());
    // chick3 before chick2 is no fault, as this question asks for no order, unlike the one with
    // the horse and the sheep.
    tap("paper/chick3");
    tap("paper/chick2");
    wait(1.6);
    solveQuestion();
    tap("paper/sheep");  // the horse comes first
    CHECK(scene().faults == 3);
    solveQuestion();
    solveQuestion();  // leaves the frog
    CHECK_FALSE(world().findByName("frog")->get<Image>()->takesHits);
}

// The finger comes down during one question and is lifted during the next, since solveQuestion
// ends with a pause in which that one opens. Lifting it must not pass for a tap on the tractor.
TEST_CASE_FIXTURE(PictureVisit, "a finger that rests on the picture doesn't answer the next question") {
    enter("Farm", LevelKind::questions);
    hold(2, "paper/tractor");
    solveQuestion();
    release(2);
    CHECK(scene().faults == 0);
}

// Goes on tapping the same spot after an answer, until the next question is open and once more
// after that. None of these taps may answer it or cost a fault.
TEST_CASE_FIXTURE(PictureVisit, "who taps on until the next question comes doesn't answer it unseen") {
    enter("Farm", LevelKind::questions);
    const JQuestions& questions = *scene().questions;
    for (const std::string answer : {"No", "paper/cow"}) {
        CAPTURE(answer);
        // Names the spot instead of the object, so the tapping can go on there whatever lies under
        // it by then.
        const std::string place = placeName(placeOf(answer).center());
        const auto tapOn = [&] {
            tap(place);
            wait(0.4);
        };
        const int question = questions.activeQuestion, faults = scene().faults;
        wait(1.5);
        while (questions.activeQuestion == question) tap(answer);
        while (!questions.openQuestion()) tapOn();
        // One more tap with the question already open, still too early to be taken as an answer.
        tapOn();
        CHECK(questions.activeQuestion == question + 1);
        // No is wrong for question 0 and costs one fault; the cow is right for question 1, where
        // the comparison adds 0.
        CHECK(scene().faults == faults + (question == 0));
    }
}

// The cat is dropped on a wrong thing and on the bin, and only the first is a fault. The cup is
// placed, and must keep its place while the settings open and close and the next words come.
TEST_CASE_FIXTURE(PictureVisit, "a word stays where it belongs, and goes back from anywhere else") {
    enter("Kitchen", LevelKind::wordBook);
    carry("word_cat", placeOf("fridge").center());
    carry("word_cat", middleOf(*scene().recyclePlacement));
    CHECK(scene().faults == 1);
    wait(5);
    tap("hintButton");
    see("wordPlace/light");
    carry("word_cup", placeOf("cup3").center());
    const Vec2 placed = placeOf("word_cup").center();
    // Compared sideways only, and within about 2 percent: near x 300 that is some 6 pixels.
    CHECK(placed.x == doctest::Approx(placeOf("cup3").center().x).epsilon(0.02));

    tap("settings");
    wait(0.6);
    // The mark left by the hint must be gone while the settings are open.
    missing("wordPlace");
    tap("readSwitch");
    press("escape");
    wait(0.6);
    see("word_cat/speaker");
    solveWordRound();
    see("word_clock");
    CHECK(glm::distance(placeOf("word_cup").center(), placed) < 1);
    CHECK(scene().faults == 1);
}

// Browsing is reached through the menus and differs from playing: there is no hint to ask for, and
// escape leads back to the list of books with the manager's wordBook cleared.
TEST_CASE_FIXTURE(PictureVisit, "a word book is browsed from the start screen, and scores nothing") {
    open("LoadingScene");
    wait(4);
    tap("practiceButton");
    wait(1);
    tap("Word books");
    wait(4);
    tap("Beach");
    waitUntil([] { return world().find<JScene>() != nullptr; });
    wait(1);
    missing("hintButton");
    tap("crab");
    CHECK(scene().narrator->isSaying(scene().wordbook->wordbookEntries[1].wordClip));
    wait(0.4);
    see("chalkBoard");
    wait(4);
    missing("chalkBoard");
    tap("wordBook");
    missing("browsedWord");
    // Nothing is touched in these 21 seconds, so the words have to come back by themselves.
    wait(21);
    see("browsedWord");
    press("escape");
    waitUntil([] { return scenes().activeName() == "WordBooks"; });
    CHECK_FALSE(manager().wordBook);
}

// Looks at the labels in both modes: all of them while a book is browsed, and in the game each one
// after it was dropped on its thing.
TEST_CASE_FIXTURE(PictureVisit, "no word covers a thing that another word names") {
    const auto check = [](const SceneObject& label, const WordBookEntry& entry) {
        // Label and things are compared on the stage, so the box takes the label's own scale, and
        // its position is brought from the world into the stage.
        const Vec2 size = label.get<Box>()->size * Vec2(label.transform.localScale());
        const Vec2 middle(scene().stage->transform().toLocal(label.transform.position()));
        const Rect area{middle - size / 2.f, size};
        for (const WordBookEntry& other : scene().wordbook->wordbookEntries)
            for (const auto& thing : other.objects()) {
                // A word may lie over the thing it names itself.
                if (thing == entry.entryObject) continue;
                const Drawn drawn(*thing);
                int all = 0, covered = 0;
                for (float x = drawn.area.min.x; x < drawn.area.max().x; x += 4)
                    for (float y = drawn.area.min.y; y < drawn.area.max().y; y += 4)
                        if (drawn.covers({x, y})) ++all, covered += area.contains({x, y});
                INFO(entry.word, " over ", thing->name);
                // Less than 5 percent: of 200 drawn points 9 may be covered, 10 are too many.
                CHECK(covered * 20 < all);
            }
    };
    for (const char* picture : {"Farm", "Kitchen", "Beach"}) {
        open("WordBooks");
        tap(picture);
        waitUntil([] { return world().find<WordBookItemNr>() != nullptr; });
        wait(1);
        for (const auto* item : world().findAll<WordBookItemNr>())
            check(item->object(), scene().wordbook->wordbookEntries[item->wordNumber]);

        enter(picture, LevelKind::wordBook);
        // Goes on round after round until the level is over; the pause at the end lets the next
        // labels come before the shelf is asked again.
        while (!scene().isOver()) {
            for (const JDragObject* label : scene().shelfScript->wordbook->getAll<JDragObject>()) {
                const WordBookEntry& entry = scene().wordbook->wordbookEntries[label->wordNr];
                hold(1, "words/" + label->object().name);
                move(1, middleOf(*entry.entryObject));
                release(1);
                wait(0.2);  // it goes to its place, and the last one on the shelf soon makes way for others
                check(label->object(), entry);
            }
            wait(1);
        }
    }
}

// The sprite and the hidden image come from the folder of a scene's sheet and must end with one
// and the same grey material. The third comes from another folder, is given a material at the
// start and must end with none.
TEST_CASE("only what comes from a scene's sheet loses its colours, hidden or not") {
    Stage stage(R"([{"name": "root", "children": [
        {"name": "sprite", "SpriteRenderer": {"picture": "pictures/challenges/Scene1_spritesheet_4k/cow.svg"}},
        {"name": "hidden", "active": false, "Image": {"picture": "pictures/challenges/Scene1_spritesheet_4k/cow.svg"}},
        {"name": "other", "Image": {"picture": "pictures/animals/cow.svg"},
         "ImageMaterial": {"material": "materials/Fablink_SpriteUnlitBW_Graph.json"}}]}])");
    convertToBlackAndWhite(&stage.object("root"));
    const auto grey = GHSpriteOwner(stage.the<SpriteRenderer>()).material();
    // Required, as the check of the hidden image compares with it.
    REQUIRE((grey && grey->isGrey));
    CHECK(GHSpriteOwner(*stage.object("hidden").get<Image>()).HasMaterial(grey));
    CHECK_FALSE(GHSpriteOwner(*stage.object("other").get<Image>()).material());
}
