/*
 * Checks how music gets onto the screen, from the filling of single outlines to whole scores. The
 * lower tests hand SVG to the builder and look at the objects it makes, their places and their
 * attributes. Those above load scores or pages through Practice, and check the notes, their links
 * to MIDI events and what the log says. Errors are expected as log entries and refusals, after
 * which the next piece has to load. Some tests compare with stored pages or step a whole scene
 * frame by frame.
 */
#include "engine/graphics/shapes/MeshRenderer.h"
#include "notation/NotationHelper.h"
#include "notation/building/NotationBuilder.h"
#include "notation/building/Outline.h"
#include "notation/musicxml/MusicXmlWriter.h"
#include "notation/nodes/TextNode.h"
#include "notation/nodes/Use.h"
#include "tests/LogCount.h"
#include "tests/notation/Practice.h"
#include "tests/notation/ScorewrightTest.h"

using namespace engine;
using namespace Kelvaro::Notation;
using doctest::Approx;

namespace {

// Adds up the triangles one by one, so parts that overlap count twice. An area that is right
// therefore also speaks against overlaps.
float areaOf(const Mesh& mesh) {
    float area = 0;
    for (std::size_t i = 0; i < mesh.triangles.size(); i += 3) {
        const auto corner = [&](std::size_t offset) { return mesh.vertices[mesh.triangles[i + offset]]; };
        area += glm::length(glm::cross(corner(1) - corner(0), corner(2) - corner(0))) / 2;
    }
    return area;
}

}  // namespace

TEST_CASE("outlines are filled, and their holes are not") {
    // Worked out by hand: a square; an L, 10,000 - 2,500; three holes of 900 each; a hole of 6,400
    // with an island of 400 in it and a square of 100 beside it; a circle of radius 1000. In the
    // third, the small m counts from the start of the hole just closed, so that hole begins at 10,
    // 60.
    const std::pair<const char*, float> shapes[] = {
        {"M0 0h100v100h-100z", 10'000},
        {"M0 0 0 100 100 100 100 50 50 50 50 0", 7'500},
        {"M0 0h100v100h-100z M10 10v30h30v-30z m0 50v30h30v-30z M60 10v30h30v-30z", 7'300},
        {"M0 0h100v100h-100z M10 10v80h80v-80z M40 40h20v20h-20z M200 0v10h10v-10z", 4'100},
        {"M1000 0c0 552-448 1000-1000 1000s-1000-448-1000-1000 448-1000 1000-1000 1000 448 1000 1000z",
         3'141'593}};
    for (const auto& [path, area] : shapes)
        CHECK(areaOf(triangulate(contoursOf(path))) == Approx(area).epsilon(0.003));
    // The pen adds its half width on each side, so a square of 100 becomes one of 120, or 14,400.
    const auto areaWithPen = [](const char* path, float halfWidth) {
        return areaOf(triangulate({grown(contoursOf(path).front(), halfWidth)}));
    };
    CHECK(areaWithPen("M0 0h100v100h-100z", 10) == Approx(14'400));
    // The same square drawn the other way round. It has to grow as well, and not shrink to 80 by
    // 80.
    CHECK(areaWithPen("M0 0v100h100v-100z", 10) == Approx(14'400));
    CHECK(areaWithPen("M0 0h1000v1z", 10) == Approx(20'800).epsilon(0.02));  // a tie, but for its bend
    // A line without a start, a point with one number, an arc, numbers after the closing z, and a
    // number far too large.
    for (const char* broken : {"L1 2", "M1", "M0 0 A1 1 0 0 0 2 2", "M0 0z 5 5", "M1e30 0"})
        CHECK_THROWS_AS(contoursOf(broken), NotationError);
}

TEST_CASE("each element of a page becomes an object of its kind, at its place") {
    Stage stage(R"([{"name": "Page"}])");
    SceneObject& page = stage.object("Page");
    // Keeps the XML elements, so that the test can go from a note's pId back to the element it was
    // made from.
    const auto table = std::make_shared<NotationBuilder::XmlProcessor>();
    NotationBuilder::ProcessSVGTest(R"(<svg>
        <g class="staff" staffNr="2"><g/><path d="M100 200 L300 200" stroke-width="18"/></g>
        <g class="note extra" id="n1" pitch="61" chord_pos="x" in_beam="yes" time_on="1,000">
          <use href="#sign_plus" x="500" y="250" width="720px" height="720px"/><ellipse cx="9" cy="9" rx="4" ry="4"/></g>
        <g class="Note"/><g class="loud verse"><rect/></g>
        <rect x="1000" y="500" width="200" height="100"/><polyline points="0,0 0,90 500,90 " stroke-width="9"/>
        <text x="100" y="200" text-anchor="end"><tspan><tspan font-size="400px">one</tspan><tspan font-size="400px">two</tspan></tspan></text>
        </svg>)",
                                    &page, false, table);

    const Staff& staff = *page.getBelow<Staff>();
    const auto& line = *staff.FindCenterStaffLine()->get<LineStrip>();
    CHECK(std::pair(staff.staffNr, staff.FindCenterStaffLine()->lineNr) == std::pair(2, 1));
    // 1000 units of the page are one of the world, and y points up there, so 300, 200 becomes 0.3,
    // -0.2.
    CHECK(glm::distance(Vec2(line.transform().toWorld(line.points[1])), Vec2(0.3f, -0.2f)) < 1e-5f);

    // The group with the capital N is not taken for a note, whereas a second word after note does
    // no harm.
    REQUIRE(page.getAll<Note>().size() == 1);
    const Note& note = *page.getBelow<Note>();
    // Attributes are read leniently: 1,000 is a thousand, and yes doesn't count as being in a
    // beam. The chord_pos that is no number costs a line in the log, not the note.
    CHECK(std::tuple(note.step, note.timeOn, note.midiEventNoteOnNr, note.inBeam) ==
          std::tuple("C#", 1000, -2, false));
    CHECK(LogCount().of("GetAttributeValueAsInt:chord_pos unable to parse") == 1);
    CHECK(table->TryGetPidNode(note.node()->attributes.at("pId")).attribute("pitch").as_int() == 61);
    const Use& glyph = *page.getBelow<Use>();
    CHECK(glyph.object().name == "sign_plus");
    // Sizes of signs follow another scale than places: 720 becomes 2.88, four times 0.72.
    CHECK(glyph.width == Approx(2.88));
    CHECK(glyph.IsChildOfNote() == &note);
    CHECK(Node::FindMainParentNode(*glyph.node()) == note.node());

    // The bare rect in the verse makes none. This one reaches down to 500 + 100, hence the -0.6.
    REQUIRE(page.getAll<RectNode>().size() == 1);
    CHECK(glm::distance(page.getBelow<RectNode>()->FindBounds().min(), Vec3(1, -0.6f, 0)) < 1e-5f);
    CHECK(page.getAll<LineStrip>().back()->points.size() == 3);
    const auto runs = page.getAll<WorldLabel>();
    REQUIRE(runs.size() == 2);
    // The two runs stand side by side, and it is the end of the second that meets the anchor at
    // 100, or 0.1.
    CHECK(runs[0]->worldBounds().max().x <= runs[1]->worldBounds().min().x + 0.01f);
    CHECK(runs[1]->worldBounds().max().x == Approx(0.1).epsilon(0.02));
}

TEST_CASE("notes without times of their own follow their events, or the note before") {
    Practice practice("Notation");
    // The event that follows the first note has the key 99, which no note on the page has.
    MidiFile song{.tracks = {{MidiEvent::noteOn(480, 1, 60, 80), MidiEvent::noteOff(1500, 1, 60),
                              MidiEvent::noteOn(2000, 1, 99, 80)}}};
    practice.player.Initialize(song.write());
    practice.notation.midiSeqKaraokeScript = &practice.player;
    const std::string page =
        R"(<svg><g class="note" pitch="60"/><g class="note" event_on="-1"/><g class="note" pitch="62"/></svg>)";
    practice.showPage(page);
    const auto notes = practice.notes();
    // The first note finds its event by pitch. The second has none by its own word and begins
    // where the first ends, at 1500. The third wants 62 but meets 99, and stays without.
    CHECK(std::pair(notes[0]->ticksOn, notes[0]->ticksOff) == std::pair<Ticks, Ticks>(480, 1500));
    CHECK(notes[1]->ticksOn == 1500);
    CHECK_FALSE(notes[2]->midiEventNoteOnValid);

    // When a rhythm is tapped the pitch doesn't matter, so the same third note now takes the event
    // with key 99. The page is shown again because notes are linked while it loads.
    practice.notation.levelType = Kelvaro::SharedUtil::LevelTypeEnum::typeRhythmTap;
    practice.showPage(page);
    CHECK(practice.notes()[2]->midiEventNoteOnValid);
}

TEST_CASE("what can't be shown is named in the log, the piece before is gone, and the next one loads") {
    Practice practice;
    const std::string good = testFile("notation/melody.mei");
    std::string deep;
    // 5000 groups within each other, which has to end in a refusal and not in an overflow of the
    // stack.
    for (int level = 0; level < 5000; ++level) deep = "<g>" + deep + "</g>";
    // Whether it is a score or a page, its text, and the words the log has to contain.
    const std::tuple<bool, std::string, const char*> cases[] = {
        {true, good.substr(0, good.size() / 2), "score.xml can't be engraved: it isn't well-formed"},
        {true, "<html><body/></html>", "score.xml can't be engraved"},
        {true, scoreOf(R"(<measure number="1"/>)"), "score.xml can't be engraved: it has no notes"},
        {false, "<svg><g class=\"note\">", "page.svg can't be shown: it isn't well-formed"},
        {false, *assets().text("pictures/ui/star.svg"), "page.svg can't be shown"},
        {false, "<svg/>", "page.svg can't be shown: it has no notes"},
        {false, R"(<svg><g class="note"><use href="#E0A4"/></g></svg>)", "page.svg can't be shown"},
        {false, deep, "page.svg can't be shown"}};
    int loads = 0, refusals = 0;
    practice.notation.afterLoadingNotationDelegate.connect([&] { ++loads; });
    practice.notation.onRefused.connect([&](const std::string&) { ++refusals; });
    for (const auto& [isScore, text, error] : cases) {
        CAPTURE(std::string(error));
        // A good piece goes first in each round; otherwise the empty list of notes below wouldn't
        // prove that the old piece was removed.
        practice.showScore(good);
        REQUIRE(practice.notes().size() == 5);
        isScore ? practice.showScore(text) : practice.showPage(text);
        CHECK(LogCount().of(error) == 1);
        CHECK_FALSE(practice.notation.loaded);
        CHECK(practice.notes().empty());
    }
    // One load for each good piece and one refusal for each bad one, so a refused piece is not
    // reported as loaded.
    CHECK(loads == std::ssize(cases));
    CHECK(refusals == std::ssize(cases));
}

TEST_CASE("of two loads at once the later one is shown, and the log names the other") {
    Practice practice;
    // This load is merely begun; the next one overtakes it before any time has passed.
    practice.notation.setXmlFile(Kelvaro::TextAsset::of("melody.mei", testFile("notation/melody.mei")));
    practice.show("tunes/scale");
    practice.pass(0.2);
    CHECK(LogCount().of("melody.mei was still loading") == 1);
    // The 8 notes are those of the scale; the melody has 5.
    CHECK(practice.notes().size() == 8);
}

TEST_CASE("the committed pages are what the engraver makes of their scores") {
    Stage stage;
    for (const std::string tune : {"tunes/little-waltz", "tunes/first-rhythm", "songs/old-macdonald"}) {
        // The score is found by the name without its folder: tunes/little-waltz is made from
        // notation/little-waltz.xml.
        const std::string score = testFile("notation/" + tune.substr(tune.find('/') + 1) + ".xml");
        // Compared letter by letter, so a change to the engraver that alters its output needs new
        // pages. The inner brackets keep doctest from printing two whole pages on a failure; it
        // names the tune instead.
        CHECK_MESSAGE((engrave({score}).svg == *assets().text(tune + ".mid.svg.txt")), tune);
    }
    CHECK(LogCount().of("Options of the engraver") == 0);
    engrave({.score = testFile("notation/melody.mei"), .options = {{"noHeader", "true"}}});
    CHECK(LogCount().of("noHeader") == 1);
}

TEST_CASE("signs amid words become letters, and an engraver that breaks down starts afresh") {
    Practice practice("Notation");
    const auto scoreWith = [](const std::string& before) {
        return scoreOf(
            "<measure>" + before +
            R"(<note><pitch><step>C</step><octave>5</octave></pitch><duration>1</duration><type>quarter</type></note></measure>)");
    };
    // Nonsense in the divisions, staves and time makes the engraver break down. The same Practice
    // then has to show the next score.
    practice.showScore(
        scoreWith("<attributes><divisions>x</divisions><staves>x</staves><time><beats>x</beats><beat-type>0</"
                  "beat-type></time></attributes>"));
    CHECK(LogCount().of("broke down") == 1);
    practice.showScore(scoreWith(
        "<attributes><divisions>1</divisions></attributes>"
        "<direction><direction-type><words>\U0001D15F   lightly</words></direction-type></direction>"));
    // The note sign from the musical symbols of Unicode becomes the common ♩, and the three spaces
    // after it become one.
    CHECK(practice.the<Tspan>().object().getBelow<WorldLabel>()->text == "♩ lightly");
}

TEST_CASE("a melody can be put on one line") {
    Practice practice("Notation");
    // Has to be set before the score is shown, as it changes how the notes and staff are built.
    practice.notation.useXmlRhythmPercussionFix = true;
    practice.showScore(testFile("notation/scale.xml"));
    REQUIRE(practice.notes().size() == 8);
    const Staff& staff = *practice.notes()[0]->IsInStaff();
    REQUIRE(staff.FindStaffLinesList().size() == 1);
    for (const Note* note : practice.notes()) {
        CHECK(note->unPitched);
        // The scale's notes differ in pitch, yet each head has to sit at the height of the one
        // line.
        CHECK(std::abs(note->FindNoteHeadBounds().center.y - staff.transform().position().y) < 0.01f);
    }
}

TEST_CASE("the score-model scene engraves two scores, and its musician plays the first") {
    Stage stage(testFile("notation/Scorewright.json"), 640, 360);
    const auto& scene = stage.the<ScorewrightTest>();
    std::vector<int> lit;
    // Five seconds at 30 frames each.
    for (int frame = 0; frame < 5 * 30; ++frame) {
        stage.engine.update(1 / 30.);
        // The controller isn't there in the first frames.
        if (!scene.notationController) continue;
        // A note stays lit over many frames, so a pitch is added only when it differs from the
        // last one. This works because no two neighbours in the tune are alike; a repeated pitch
        // would count once.
        for (const Note* note : scene.notationController->notationData().FindNoteList())
            if (note->highlight() && note->midiEventNoteOnValid && (lit.empty() || lit.back() != note->pitch))
                lit.push_back(note->pitch);
    }
    CHECK(lit == std::vector{60, 64, 66, 67, 72});
    CHECK(scene.notationController2->loaded);
    CHECK(LogCount().of("<step>F</step>") == 1);
    // A score from the writer has to get through the engraver as well, and to end at 2.
    CHECK(engrave({Kelvaro::MusicXml::writeMusicXml(ScorewrightTest::SimpleNote())})
              .timemap.lines.back()
              .qstamp == 2);
}

TEST_CASE("of an engraved score with two staves and a repeat each note finds its own event") {
    const std::string score = testFile("notation/two-staves.xml");
    // Sound and page come from the same score, so that the events can be matched with the notes.
    const Engraving made = engrave({.score = score, .wantsMidi = true});
    const std::vector<int> played[]{{72, 74, 76}, {48, 55}};
    for (const int staff : {1, 2}) {
        // A new one for each staff, so that no links are left from the staff before.
        Practice practice;
        practice.player.Initialize(made.midi);
        practice.notation.midiSeqKaraokeScript = &practice.player;
        // The track has the number of its staff.
        practice.notation.mainMidiTrackNr = staff;
        practice.showScore(score);
        std::vector<int> linked;
        for (const Note* note : practice.notes()) {
            const MidiEvent* event = practice.player.GetMidiEventForTrack(staff, note->midiEventNoteOnNr);
            // Notes without an event are passed over here; the comparison of the whole list at the
            // end shows whether one is missing.
            if (!note->midiEventNoteOnValid) continue;
            linked.push_back(note->noteNumber);
            CHECK(event->data1 == note->noteNumber);
            CHECK(event->absoluteTime == note->ticksOn);
        }
        // Staves count from 1, the list from 0.
        CHECK(linked == played[staff - 1]);
    }
}
