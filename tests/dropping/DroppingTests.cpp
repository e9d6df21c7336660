// Drops things all over each picture, as hands do, and compares what counts with what is drawn there. A short
// form of `./test drops`, which takes many more points.

#include <cstdlib>

#include "app/gate/ParentalWindow.h"
#include "app/road/Ask.h"
#include "tests/challenges/Drawn.h"
#include "tests/challenges/PictureVisit.h"

using namespace engine;
using namespace Kelvaro;

namespace {

/// Between two points of the grid. All measures here are those of the picture, from its middle.
float stride() {
    // A wished stride must be a number above zero, because the loops of grid() move on by it. A
    // smaller one means more points and a longer run.
    const char* wished = std::getenv("KELVARO_STRIDE");
    return wished ? float(std::atof(wished)) : 230;
}

// Row by row from the lowest y. With the usual stride of 230, x runs from -880 to 730 and y from
// -430 to 260: 8 by 4, or 32 points.
std::vector<Vec2> grid() {
    std::vector<Vec2> points;
    for (float y = -430; y <= 440; y += stride())
        for (float x = -880; x <= 890; x += stride()) points.emplace_back(x, y);
    return points;
}

/// No edge runs through the point: a little to each side `see` finds the same. Where one does, nobody could
/// say which of two things is meant.
template <class See>
bool isClear(Vec2 point, const See& see) {
    constexpr float aside = 2;
    const std::array around{Vec2(aside, 0), Vec2(-aside, 0), Vec2(0, aside), Vec2(0, -aside)};
    // `see` may return whatever can be compared with ==. The judges give a Look, the pencil test a
    // pointer to the thing on top.
    return std::ranges::all_of(around, [&](Vec2 way) { return see(point + way) == see(point); });
}

/// What a person says who sees where a thing was let go.
enum class Look { Right, Wrong, Unsure };
using Judge = std::function<Look(Vec2)>;

// Compares two opinions on each drop: the judge's, formed from the drawings alone, and the app's,
// read from whether the scorer's total has risen.
struct Dropper : PictureVisit {
    /// `reset` makes the same task possible again.
    void dropAllOver(SceneObject& thing, const Judge& judge, const std::function<void()>& reset) {
        const std::string name = thing.parent()->name + "/" + thing.name;
        for (const Vec2 point : grid()) {
            const Look look = judge(point);
            // Doubtful points are passed over before anything is carried, so they need no reset
            // either.
            if (look == Look::Unsure || !isClear(point, judge)) continue;
            const int rounds = scorer().totalChallenges;
            carry(name, onScreen(point));
            // Read before reset(), which puts the task back and must have no say in the result.
            const bool hasCounted = scorer().totalChallenges > rounds;
            reset();
            INFO(name, " at ", point.x, ", ", point.y);
            CHECK(hasCounted == (look == Look::Right));
        }
    }
};

/// Its place is the last word of the target's name, as in "challenge3_duck_at_pond".
const SceneObject* placeOf(const JChallenge& challenge, int step) {
    // For "challenge3_duck_at_pond" this looks for the child "pond". A name without an underscore
    // is taken whole, since npos + 1 wraps round to 0. The result may be null, which judgeOfThing
    // understands as a place in the background.
    const std::string& name = challenge.target(step)->name;
    return Dropper::paper().child(name.substr(name.rfind('_') + 1));
}

// Build the judge while the thing still lies on the shelf: its position is read here, once. The
// lambdas hold copies of the drawings and measures, because they are used after this function has
// returned.
Judge judgeOfThing(const JChallenge& challenge, int step, const SceneObject& thing) {
    const Vec2 shelf(Dropper::scene().stage->transform().toLocal(thing.transform.position()));
    // Where any placement will do, just the surroundings of the shelf are in doubt, up to 90 from
    // where the thing lay.
    if (challenge.placementMatchAlwaysTrue)
        return [=](Vec2 point) { return glm::distance(point, shelf) < 90 ? Look::Unsure : Look::Right; };
    // Drawn around the origin, so that its foot is an offset which can be added to the point of
    // the drop.
    const Drawn carried(*thing.get<Image>()->picture, Vec2(0), thing.get<Box>()->size);
    const Drawn atRest(*challenge.result(step));
    const SceneObject* place = placeOf(challenge, step);
    if (!place)  // the sea is a part of the background
        return [background = Drawn(Dropper::paper())](Vec2 point) {
            // The sea is told by its colour, with blue more than 0.2 above red. At x = 0, a blue
            // point at y = 0 is right, one at y = 150 unsure, and one at y = 250 wrong, being
            // above 110 + 100.
            constexpr float horizon = 110, farShore = -300;
            const Color color = background.at(point);
            if (point.y > horizon + 100 || point.y < farShore) return Look::Wrong;
            return point.x > -380 && point.y < horizon && color.b > color.r + 0.2f ? Look::Right
                                                                                   : Look::Unsure;
        };
    return [=, drawn = Drawn(*place), foot = carried.foot()](Vec2 point) {
        // Either the foot stands on the drawn place, or the middle of the thing comes within 15 of
        // where the finished result has its own. Up to 170 around both there is no verdict.
        if (drawn.covers(point + foot) || glm::distance(point, atRest.area.center()) < 15) return Look::Right;
        return drawn.isWithin(170, point) || atRest.isWithin(170, point) ? Look::Unsure : Look::Wrong;
    };
}

/// Of steps that ask for the same any may be meant.
Judge judgeOfTool(const JChallenge& challenge, int step) {
    std::vector<Drawn> places;
    // The step itself is among these, so there is at least one place. Each of these steps needs a
    // target whose last word names a child of the paper, as the place is dereferenced.
    for (int other = 0; other < challenge.stepCount(); ++other)
        if (challenge.actions[other] == challenge.actions[step])
            places.emplace_back(*placeOf(challenge, other));
    if (challenge.actions[step] != JActions::DragLine)
        return [=](Vec2 tip) {
            const auto isWithin = [&](float reach) {
                return std::ranges::any_of(places,
                                           [&](const Drawn& drawn) { return drawn.isWithin(reach, tip); });
            };
            // The order matters: on a place is also within 130 of it, so the stricter question
            // comes first.
            return isWithin(0) ? Look::Right : isWithin(130) ? Look::Unsure : Look::Wrong;
        };
    return [=, area = places.front().area](Vec2 line) {
        // Measured from the middle of the first place. For an area of 200 by 100, half is (100,
        // 50): right is x within 100 and y between -100 and -25, that is the lowest quarter and 50
        // below it. Wrong begins at x beyond 170, y above 25 or y below -200.
        const Vec2 away = line - area.center(), half = area.size / 2.f;
        if (std::abs(away.x) > half.x + 70 || away.y > half.y / 2 || away.y < -half.y - 150)
            return Look::Wrong;
        return std::abs(away.x) < half.x && away.y < -half.y / 2 && away.y > -half.y - 50 ? Look::Right
                                                                                          : Look::Unsure;
    };
}

// Takes the first fitting object in the world. When none fits it throws, so the test stops there
// instead of carrying something unsuitable.
JDragObject& offeredFor(const JChallenge& challenge, int step) {
    for (JDragObject* each : world().findAll<JDragObject>())
        if (challenge.fits(step, each->asDrop())) return *each;
    throw std::logic_error("nothing on the shelf fits");
}

}  // namespace

TEST_CASE("a thing counts wherever it is to be seen in its place, and nowhere else") {
    for (const char* picture : {"Farm", "Kitchen", "Beach"})
        for (int nr = 0, count = 1; nr < count; ++nr) {
            Dropper child;
            child.enter(picture, LevelKind::instructions);
            // The number of tasks is known only once the picture is open, hence the 1 that lets
            // the loop begin. The last task is left out, having a test of its own below.
            count = int(child.scene().steps->challenges.size()) - 1;
            child.skipToChallenge(nr);
            JChallenge& challenge = *child.scene().steps->challenge();
            INFO(picture, ": ", challenge.instructionText);
            challenge.isForFun = true;  // each step is open again and again
            // The same thing is dropped over and over, so its colour must not be refused for
            // having been used before.
            challenge.sameColorNotAllowed = false;
            for (int step = 0; step < challenge.stepCount(); ++step) {
                if (challenge.actions[step] == JActions::Count) continue;
                SceneObject& thing = offeredFor(challenge, step).object();
                const bool isTool = challenge.actions[step] != JActions::DragToolbarItem;
                // The judge is made before the first drop, as it must be. Between drops the thing
                // comes back and every result is hidden, whichever step the last drop may have
                // fulfilled.
                child.dropAllOver(
                    thing, isTool ? judgeOfTool(challenge, step) : judgeOfThing(challenge, step, thing), [&] {
                        thing.show();
                        for (const auto& result : challenge.results) result->hide();
                    });
            }
        }
}

TEST_CASE("in the last task a pencil colours what lies under its tip") {
    for (const char* picture : {"Farm", "Kitchen", "Beach"}) {
        Dropper child;
        child.enter(picture, LevelKind::instructions);
        child.skipToChallenge(int(child.scene().steps->challenges.size()) - 1);
        const auto& results = child.scene().steps->challenge()->results;
        std::vector<std::pair<const SceneObject*, Drawn>> things;  // the foremost first
        for (const auto& result : results) things.emplace_back(result.get(), Drawn(*result));
        // Higher sibling indices lie further in front, so the first drawing that covers a point is
        // the one seen there.
        std::ranges::sort(things, std::greater(),
                          [](const auto& each) { return each.first->siblingIndex(); });
        const auto foremostAt = [&](Vec2 point) -> const SceneObject* {
            for (const auto& [thing, drawn] : things)
                if (drawn.covers(point)) return thing;
            return nullptr;
        };
        for (const Vec2 point : grid()) {
            const SceneObject* touched = foremostAt(point);
            if (!touched || !isClear(point, foremostAt)) continue;
            // With every result hidden beforehand, the touched one can be active only through this
            // drop.
            for (const auto& result : results) result->hide();
            child.carry("paintBox/red", child.onScreen(point));
            INFO(picture, " at ", point.x, ", ", point.y, ": ", touched->name);
            CHECK(touched->isActive());
        }
    }
}

TEST_CASE("a word counts on its thing, near it and where it will stand, but not on another word's thing") {
    for (const char* picture : {"Farm", "Kitchen", "Beach"}) {
        Dropper child;
        child.enter(picture, LevelKind::wordBook);
        WordBook& book = *child.scene().wordbook;
        std::vector<std::pair<std::string, Drawn>> things;
        for (const WordBookEntry& entry : book.wordbookEntries)
            for (const auto& thing : entry.objects()) things.emplace_back(entry.word, Drawn(*thing));
        // One label plays all the words in turn; its word is changed below, so no search for the
        // right label on the shelf is needed.
        JDragObject& label = *child.scene().shelfScript->wordbook->child(1)->get<JDragObject>();
        for (WordBookEntry& entry : book.wordbookEntries) {
            std::vector<Vec2> places;
            for (const auto& thing : entry.objects())
                places.emplace_back(
                    child.scene().stage->transform().toLocal(placeForLabel(*thing, /*isAboveShelf=*/true)));
            const auto isWithin = [&](float reach, Vec2 point, bool isOwn) {
                return std::ranges::any_of(things, [&](const auto& each) {
                    // Comparing the comparison with isOwn lets one function ask either for the
                    // word's own things or for those of the other words.
                    return (each.first == entry.word) == isOwn && each.second.isWithin(reach, point);
                });
            };
            label.word = entry.word;
            INFO(picture, ": ", entry.word);
            child.dropAllOver(
                label.object(),
                [&](Vec2 point) {
                    const auto isNear = [&](Vec2 place) { return glm::distance(place, point) < 50; };
                    // Another word's thing comes first and outweighs nearness: 30 from the own
                    // thing but on a foreign one is wrong. It is unsure if the own thing lies
                    // there too, or the label would stand less than 50 away.
                    if (isWithin(0, point, /*isOwn=*/false))
                        return isWithin(0, point, true) || std::ranges::any_of(places, isNear) ? Look::Unsure
                                                                                               : Look::Wrong;
                    return isWithin(40, point, true)    ? Look::Right
                           : isWithin(200, point, true) ? Look::Unsure
                                                        : Look::Wrong;
                },
                [&] {
                    // Entry and label both remember a placed word, so both must forget it before
                    // the next drop.
                    entry.entryUsed = label.itemPlaced = false;
                    label.draggable = true;
                    label.returnToInitialPosition();
                });
        }
    }
}

TEST_CASE("the parental gate takes the answer wherever its number lies over the box") {
    Play adult({.drawsEveryFrame = false});
    adult.open("LoadingScene");
    adult.wait(4);
    // Opens a new gate and lets go of the right number at an offset counted in box sizes from the
    // middle. With a box 100 wide, 0.7 is 70 to the side, 20 past the edge.
    const auto passes = [&](Vec2 beside) {
        bool isOpen = false;
        askParent([&] { isOpen = true; });
        adult.wait(0.3);
        const auto& gate = *world().find<ParentalWindow>();
        const SceneObject& number = *world().findByName("square" + gate.answer->answer);
        const Rect box = adult.placeOf("parentalGate/Panel/answer");
        adult.hold(1, number.name);
        adult.move(1, box.center() + beside * box.size);
        adult.release(1);
        // A gate that was not passed is still open. It must go before the next call asks again,
        // and before isOpen, which the callback refers to, is gone.
        if (!isOpen) adult.tap("parentalGate/Panel/close");
        return isOpen;
    };
    for (const Vec2 beside : {Vec2(0), Vec2(0.7f, 0), Vec2(-0.6f, 0.5f), Vec2(0, -0.7f)})
        CHECK(passes(beside));
    for (const Vec2 beside : {Vec2(1.3f, 0), Vec2(0, 1.2f)}) CHECK_FALSE(passes(beside));
}
