/*
 * Lets a test play the picture levels like a child, asking the running scene what is right and
 * then doing it by touch. solveLevel calls the solvers for single tasks, questions and word
 * rounds, and these act through tap and carry. Fixed pauses let the game get ready for the next
 * touch, and a REQUIRE ends the test where a step had no effect.
 */
#include "tests/challenges/PictureVisit.h"

#include "app/GameManagerScript.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Graphics.h"
#include "playerdata/UserManagerScript.h"

using namespace engine;
using namespace Kelvaro;

// At ten frames a second, the 0.1 that waitUntil waits is one frame.
PictureVisit::PictureVisit(const std::filesystem::path& microphone)
    : Play({.microphone = microphone,
            .width = 640,
            .height = 360,
            .drawsEveryFrame = false,
            .framesPerSecond = 10}) {
    use(Hand::Touch);
}

Vec2 PictureVisit::middleOf(const SceneObject& object) {
    return graphics().mainCamera()->toScreen(object.transform.position());
}

Vec2 PictureVisit::onScreen(Vec2 point) {
    return graphics().mainCamera()->toScreen(scene().stage->transform().toWorld(Vec3(point, 0)));
}

void PictureVisit::enter(const std::string& picture, int kind, int instructions) {
    open("Map_Pictures");
    wait(0.2);
    UserManagerScript::instance->pdata().SetPictureInstructions(instructions);
    GameManagerScript& game = *GameManagerScript::instance;
    const auto& levels = game.kelvaroCourse->levels;
    // The levels of a picture stand side by side in the order of the kinds: first found at 3, kind
    // 2 gives number 5.
    const auto first =
        std::ranges::find(levels, "Picture_" + picture, [](auto& level) { return level->scene; });
    const int levelNr = int(first - levels.begin()) + kind;
    game.visit(game.currentVisit().to(*levels.at(levelNr), levelNr));
    open(game.kelvaroLevel->scene);
    waitUntil([] { return scene().acceptsInput(); });
    wait(0.6);
}

// Gives up after 200 waits of 0.1, about 20 seconds. The condition is asked again at the end, so
// it must bear repeated calls.
void PictureVisit::waitUntil(const std::function<bool()>& condition) {
    for (int tenths = 0; tenths < 200 && !condition(); ++tenths) wait(0.1);
    REQUIRE(condition());
}

void PictureVisit::carry(const std::string& what, Vec2 to) {
    hold(1, what);
    move(1, to);
    release(1);
    wait(0.5);
}

void PictureVisit::solveChallenge() {
    const JChallenge& challenge = *scene().steps->challenge();
    for (int step = 0; step < challenge.stepCount(); ++step) {
        // A test may have done some steps itself, so one that isn't expected is passed over.
        if (challenge.expectedStep() != step) continue;
        auto offered = world().findAll<JDragObject>();
        std::erase_if(offered, [&](JDragObject* each) { return !challenge.fits(step, each->asDrop()); });
        REQUIRE_FALSE(offered.empty());
        const JDragObject& right = *offered[step % offered.size()];  // another pencil each time
        const std::string name = right.object().parent()->name + "/" + right.object().name;
        if (right.isNumberCard()) {
            tap(name);
            wait(1.6);
        } else {
            carry(name, middleOf(*challenge.target(step)));
        }
        // The step must have been accepted, except in a task for fun, where it may stay the
        // expected one.
        REQUIRE((challenge.isForFun || challenge.expectedStep() != step));
    }
}

// Leaves the task with this index open and unsolved, and does nothing if it is already reached.
void PictureVisit::skipToChallenge(int index) {
    while (scene().steps->activeChallenge < index) {
        solveChallenge();
        wait(1.8);
    }
}

void PictureVisit::solveQuestion() {
    const JQuestion* question = scene().questions->openQuestion();
    REQUIRE(question);
    while (!scene().questions->firstSight.isOver()) wait(0.1);
    if (question->type == JQuestionType::YesNo) tap(question->correctAnswer ? "Yes" : "No");
    // Leaves out as many as are extra: 5 objects with 2 extra make 3 taps.
    for (int i = 0; i + question->numberOfExtraObjects < std::ssize(question->correctObjects); ++i)
        tap("paper/" + question->correctObjects[i]->name);
    REQUIRE_FALSE(scene().questions->openQuestion());
    wait(3.2);  // and looks at the next one
}

void PictureVisit::solveWordRound() {
    for (const JDragObject* label : scene().shelfScript->wordbook->getAll<JDragObject>())
        carry("words/" + label->object().name,
              middleOf(*scene().wordbook->wordbookEntries[label->wordNr].entryObject));
    wait(0.5);
}

void PictureVisit::solveLevel() {
    if (scene().levelType == LevelKind::instructions) {
        skipToChallenge(int(scene().steps->challenges.size()) - 1);
        solveChallenge();
        tap("done");
    }
    // Bounded, so that a level that doesn't end fails below instead of looping on.
    for (int rounds = 0; rounds < 20 && !scene().isOver(); ++rounds)
        scene().levelType == LevelKind::questions ? solveQuestion() : solveWordRound();
    REQUIRE(scene().isOver());
}
