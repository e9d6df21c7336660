/*
 * Tries the developer's aids on small stages: notes highlighted by MIDI event, the timing check,
 * gizmos, the debug canvas, a dragged node and the developer keys. The first case works on a still
 * page, the second feeds pointer events to a stage built from JSON, and the third presses keys in
 * a running Lesson. The last two let time pass between an input and the look at its effect.
 */
#include "playalong/debug/NotationDebug.h"
#include "spare/DebugCanvases.h"
#include "spare/Gizmos.h"
#include "spare/PianoDeveloperKeys.h"
#include "tests/LogCount.h"
#include "tests/notation/Practice.h"
#include "tests/piano/Lesson.h"

using namespace Kelvaro::Notation;

TEST_CASE("a developer sees the note of an event, the spacing of bar lines and the ticks") {
    Practice practice;
    practice.notation.state = NotationController::State::STATIC;
    practice.show("tunes/first-rhythm");
    Note& sixth = *practice.notes()[5];
    NotationDebug::HighlightByMidiEvent(practice.notation, sixth.midiEventNoteOnNr);
    CHECK(std::ranges::count_if(practice.notes(), &Note::highlight) == 1);
    // A number that fits no note must also take the mark off the sixth note again.
    NotationDebug::HighlightByMidiEvent(practice.notation, 9999);
    CHECK_FALSE(sixth.highlight());
    CHECK(sixth.getMeasure()->node()->debug().showBoundary);

    // Takes away what was logged so far, so that the count below covers the timing check alone.
    engine::takeLogLines();
    NotationDebug::TimingQualityCheck(practice.notation);
    CHECK(LogCount().of("DiffX") == 2);

    const auto& gizmos = practice.notation.object().addChild("gizmos").add<NotationGizmos>();
    const Gizmos::Mark position = gizmos.marks().back();
    CHECK(position.place.center.x == doctest::Approx(practice.notation.HitWindowCenterPos().x));
    const auto& bounds = sixth.getMeasure()->object().addChild("bounds").add<BoundsGizmos>();
    CHECK(bounds.marks()[0].place.min().x < sixth.FindNoteHeadBounds().center.x);
    practice.engine.draw();
}

TEST_CASE("a dragged node shows a copy of its picture under the finger") {
    Stage stage(
        R"([{"name": "Camera", "Camera": {"size": 5.4}}, {"name": "Canvas", "Canvas": {}, "children": [
        {"name": "ground", "Box": {"size": [1920, 1080]}, "NotationCanvasDebug": {},
         "NotationSimpleCanvas": {"backgroundColor": "#FF0000"}},
        {"name": "node", "Box": {}, "Image": {"picture": "pictures/ui/star.svg"}, "NodeDrag": {}}]}])");
    const auto does = [&](engine::InputEvent event) {
        stage.engine.input.feed(std::move(event));
        // The checks after each event rely on these two frames, in which the stage takes it in.
        stage.frames(2);
    };
    stage.frames(1);
    CHECK(stage.the<NotationCanvasDebug>().color.g == 0);
    does(engine::PointerPressed{0, {640, 360}});
    does(engine::PointerMoved{0, {640, 540}});
    // From 360, the middle, 540 is halfway to the upper edge of a picture 720 high, and half of
    // the camera's 5.4 is 2.7.
    CHECK(stage.object("icon").transform.position().y == doctest::Approx(2.7));
    does(engine::PointerReleased{0, {640, 540}});
    CHECK_FALSE(stage.object("Canvas").child("icon"));
}

TEST_CASE("developer keys go from piece to piece and to other levels") {
    Lesson lesson("Piano/Piano1");
    lesson.game().object().add<Kelvaro::SkillGame::PianoDeveloperKeys>().levels = {"tunes/scale"};
    // Only the arrows may move the counter; space and r have to leave it at 2/3.
    const std::pair<const char*, const char*> steps[]{
        {"left", "1/3"}, {"right", "2/3"}, {"space", "2/3"}, {"r", "2/3"}};
    for (const auto& [key, counter] : steps) {
        lesson.wait(0.2);
        lesson.press(key);
        lesson.see(counter);
    }
    lesson.press("0");
    lesson.wait(0.2);
    lesson.press("t");
    const auto notes = PianoChild::page().notationData().FindNoteList();
    // Stops here if the scale was not opened, as the next check reads the sixth note.
    REQUIRE(notes.size() == 8);
    CHECK((notes[5]->isSelected() && !notes[4]->isSelected()));
    lesson.press("k");
    lesson.wait(0.2);
    CHECK(PianoChild::page().notationData().FindNoteList().size() > 40);
}
