/*
 * Plays and scrolls real tunes and hand-made scores in a practice scene, and compares what is
 * drawn with what the player sends. A case usually shows a tune, sets flags or positions on the
 * notation or its notes, lets some time pass so that frames take the changes up, and then measures
 * world bounds, ink colours or recorded messages. The link between notes and MIDI events is
 * checked by one shared helper, since scrolling and highlighting both build on it.
 */
#include "engine/ui/Box.h"
#include "notation/NotationHelper.h"
#include "notation/building/NotationSimpleDisplay.h"
#include "tests/Allocations.h"
#include "tests/instruments/Jukebox.h"
#include "tests/notation/Practice.h"

using namespace engine;
using namespace Kelvaro;
using namespace Kelvaro::Notation;
using doctest::Approx;

namespace {

using Status = Note::NoteHitStatus;

// The left edge of the head, in world units; the scrolling cases compare it with the position
// line.
float headOf(const Note& note) { return note.FindNoteHeadBounds().min().x; }

/// Each note on of the main track belongs to the one note of its pitch and time, and so does its note off.
void checkLinks(Practice& practice) {
    const int trackNr = practice.notation.mainMidiTrackNr;
    const MidiTrack& track = practice.player.tracks().at(trackNr);
    long sounded = 0;
    for (int eventNr = 0; eventNr < std::ssize(track); ++eventNr) {
        const MidiEvent& on = track[eventNr];
        if (!on.isNoteOn()) continue;
        ++sounded;
        CAPTURE(on.absoluteTime);
        const Note* note = practice.notation.GetNoteByMidiEventNr(trackNr, eventNr);
        REQUIRE(note);
        // A note without pitch, as in a rhythm, may be linked to an event of whatever pitch.
        REQUIRE((note->unPitched || note->pitch == on.data1));
        // The stamp counts quarter notes, at 480 ticks each: 1.5 becomes 720. Rounding takes up
        // the error of the floating-point stamp.
        REQUIRE(std::llround(note->qstamp_on * 480) == on.absoluteTime);
        REQUIRE(note->ticksOn == on.absoluteTime);
        REQUIRE(note->midiEventNoteOffNr == on.noteOffIndex);
        REQUIRE(note->midiEventNoteOffValid);
        // The written end may lie after the event, as players let go early: a quarter note
        // released at 470 still ends at 480 on paper.
        REQUIRE(note->ticksOff >= noteOffOf(track, on)->absoluteTime);
    }
    // Without this, a track with no notes would pass the loop unchecked.
    CHECK(sounded > 0);
    // Notes that carry on a tie have no event of their own, so they are left out of the count.
    // Equal counts then show that no written note is left without a sound.
    CHECK(sounded == std::ranges::count_if(practice.notes(), [](Note* note) {
              return note->tiePos != "m" && note->tiePos != "t";
          }));
}

// Plays the piano, its keys and the game manager in one component, and keeps a record of who has
// lit a key.
struct LitPiano final : Component,
                        SharedInterfaces::IPianoScript,
                        SharedInterfaces::IPianoKeyScript,
                        SharedInterfaces::IGameManagerScript {
    // Handed out as the difficulty of the game and of the player; a case changes them between
    // rounds.
    int level = 100, player = 0;
    // Ids of those that hold a key lit. As a set it counts an id once, however often it is lit.
    std::set<int> holders;

    // All pitches share this one key, so the holders of the whole keyboard end up in one set.
    IPianoKeyScript* GetIPianoKeyScriptByPitch(int) override { return this; }
    bool IsClapGame() override { return false; }
    bool IsKaraokeGame() override { return false; }
    void SetHighlight(bool isOn, int id) override {
        // insert and erase return different types; the casts to void let both stand in one
        // conditional expression.
        isOn ? void(holders.insert(id)) : void(holders.erase(id));
    }
    Vec3 getPianoKeyTopCenterInWorld(float) override { return {}; }
    Vec3 getTopCenterInWorld() override { return {}; }
    Color ColorByPressDuration(float, float) override { return {}; }
    float pressDurationMs() const override { return 0; }
    float correctNoteDuration() const override { return 0; }
    void setCorrectNoteDuration(float) override {}
    bool TryGetComponentUIImage(Ref<Image>&) override { return false; }
    int GetCurrentDifficulty() override { return level; }
    int GetPlayerDifficulty() override { return player; }
    bool IsSelectedSkillGametype(int type) override { return type == 3; }
};
REGISTER(LitPiano);

}  // namespace

TEST_CASE("every song and tune is shown, linked, and scrolls each note to the position line") {
    Practice practice;
    std::vector<std::string> tunes{"tunes/scale", "tunes/first-rhythm", "tunes/little-waltz"};
    for (const auto& song : Jukebox::allSongs()) tunes.push_back("songs/" + song->name());
    // Fails if the list of songs comes back short, which would otherwise just mean fewer checks.
    REQUIRE(tunes.size() >= 14);
    for (const std::string& tune : tunes) {
        CAPTURE(tune);
        // The same scene shows one tune after another, so anything left over from the tune before
        // would upset the checks below.
        practice.show(tune);
        NotationController& notation = practice.notation;
        REQUIRE(notation.loaded);
        checkLinks(practice);
        CHECK(notation.totalTicks == practice.player.totalTicks);
        for (const Note* note : practice.notes()) {
            // The later notes of a tie have no event to scroll to.
            if (!note->midiEventNoteOnValid) continue;
            // Moves the music at once; no frame passes between this and the measurement.
            notation.SetScrollPosition_Timeline(double(note->ticksOn));
            REQUIRE(std::abs(headOf(*note) - notation.positionLine->transform.position().x) < 0.01f);
        }
    }
}

TEST_CASE("an upbeat, two voices, a chord and a tie are linked, in whatever order the track has them") {
    Practice practice;
    MidiFile song{.tracks = {{}, {}}};
    // Pitch, start and end, the times in quarter notes.
    const int played[][3] = {{67, 0, 1}, {60, 1, 3}, {67, 1, 3}, {76, 1, 2},
                             {74, 2, 4}, {65, 3, 4}, {64, 4, 5}, {72, 4, 5}};
    for (const auto& [pitch, from, to] : played) {
        // Events are added note by note, not by time: 60 is let go at 1430 before the second 67 is
        // struck at 480. Ending 10 ticks early keeps the first 67, off at 470, clear of the
        // second.
        song.tracks[1].push_back(MidiEvent::noteOn(480 * from, 1, pitch, 80));
        song.tracks[1].push_back(MidiEvent::noteOff(480 * to - 10, 1, pitch));
    }
    practice.player.Initialize(song.write());
    practice.notation.midiSeqKaraokeScript = &practice.player;
    practice.showScore(testFile("notation/voices.mei"));
    checkLinks(practice);
    // The second half of the tied 74, which sounds from beat 2 to beat 4. It begins at 3 * 480 =
    // 1440 ticks and ends after four beats of 500 ms, but its sound began earlier, so it has no
    // valid note on.
    const Note& heldOn = *practice.notes().at(5);
    CHECK(heldOn.tiePos == "t");
    CHECK(std::tuple(heldOn.ticksOn, heldOn.timeOff, heldOn.midiEventNoteOnValid) ==
          std::tuple(1440, 2000, false));
}

TEST_CASE("the note that is heard is lit at the position line, to a frame, also after a change of tempo") {
    Practice practice;
    practice.show("tunes/little-waltz");
    // Both are keyed by the tick of the note on, and emplace keeps the first time only, so a chord
    // counts as one entry.
    std::map<Ticks, double> heardAt, seenAt;
    midi().out.onMessage.connect(practice.root, [&](ShortMessage message) {
        // The player stands at the event as it is sent, and it is heard a fixed time after it was due.
        if (message.isNoteOn())
            heardAt.emplace(std::llround(practice.player.ticks), audio().now() + MidiOut::delay);
    });
    practice.player.Play();
    constexpr double frame = 1 / 60.;
    // Eight seconds of frames, stepped by hand so that each one can be looked at.
    for (int i = 0; i < 8 * 60; ++i) {
        practice.engine.update(frame);
        const float line = practice.notation.positionLine->transform.position().x;
        for (const Note* note : practice.notes()) {
            // The order of these conditions matters: emplace comes last, so that only a lit note
            // with an event of its own is entered, and the checks below run just once for each
            // tick.
            if (!note->highlight() || !note->midiEventNoteOnValid ||
                !seenAt.emplace(note->ticksOn, audio().now()).second)
                continue;
            CHECK(Practice::inkOf(*note) == Note::ORANGE_COLOR);
            // The line must still be within half a head's width of the head's left edge when the
            // light comes on.
            CHECK(std::abs(headOf(*note) - line) < note->FindNoteHeadBounds().size().x / 2);
        }
    }
    REQUIRE(heardAt.size() == 13);
    // A note that was heard but never lit makes at() throw. The extra millisecond allows for
    // rounding of the frame times.
    for (const auto& [ticks, time] : heardAt) CHECK(std::abs(seenAt.at(ticks) - time) <= frame + 0.001);
}

TEST_CASE("a game can hold the music still while the song goes on") {
    Practice practice;
    practice.show("tunes/scale");
    practice.notation.useMidiPosition = false;
    practice.notation.SetCanScroll(false);
    // Four quarters in, where notes()[4] begins; with the MIDI position switched off, the music
    // stays there while the player runs.
    practice.notation.positionTicks = 1920;
    practice.player.Play();
    practice.pass(0.5);
    const auto distanceFromLine = [&] {
        return headOf(*practice.notes()[4]) - practice.notation.HitWindowCenterPos().x;
    };
    CHECK(std::abs(distanceFromLine()) < 0.01f);
    practice.notation.SetCanScroll(true);
    practice.pass(0.1);
    // Once it may scroll again, the music goes to where the song is. After 0.6 seconds that is
    // well before tick 1920, so the note lies to the right of the line.
    CHECK(distanceFromLine() > 1);
}

TEST_CASE("scrolling asks for no memory") {
    Practice practice;
    practice.show("songs/twinkle-twinkle");
    practice.notation.useMidiPosition = practice.notation.highlightIfPlayingNote = false;
    practice.notation.useNotationBall = true;
    // Loading and the first frames may allocate, so they are over before the count is taken.
    practice.pass(0.2);
    const float before = headOf(*practice.notes()[0]);
    const long allocations = allocationCount();
    for (int frame = 0; frame < 20; ++frame) {
        // The assignment runs from right to left: the position moves on by 300 ticks and the ball
        // gets the new value.
        practice.notation.notationBallPositionTicks = practice.notation.positionTicks += 300;
        // The frame is counted up and the two steps are called by hand, without engine.update, so
        // that only the scrolling itself is measured.
        ++Time::frame;
        practice.notation.onFrame();
        world().beforeDraw();
    }
    CHECK(allocationCount() == allocations);
    // Shows that the music did move; standing still would ask for no memory either.
    CHECK(headOf(*practice.notes()[0]) < before - 1);
}

TEST_CASE("a notation keeps within its box as that moves and changes") {
    Practice practice("Notation");
    practice.show("tunes/little-waltz");
    // A wide, a tall and a very low box, so that now the width and now the height can be what
    // limits the music.
    for (const Vec2 size : {Vec2(1760, 440), Vec2(400, 500), Vec2(1700, 120)}) {
        Box& box = *practice.card.get<Box>();
        box.size = size;
        box.position += Vec2(20, -30);
        practice.pass(0.1);
        // The new scale must have been worked out by now, not still be waiting for a later frame.
        CHECK_FALSE(practice.notation.didInvalidateScale);
        const Bounds music = NotationHelper::estimateGameObjectBoundsRecursive(*practice.notation.panel),
                     room = box.worldBounds();
        CHECK(glm::distance(Vec2(music.center), Vec2(room.center)) < 0.001f);
        // The music may fill 95% of the width or the full height, and the tighter limit is met
        // exactly. In a room of 10 by 5 it may be 9.5 wide or 5 high; the larger ratio is then 1.
        CHECK(std::max(music.size().x / (0.95f * room.size().x), music.size().y / room.size().y) ==
              Approx(1).epsilon(0.001));
    }
}

TEST_CASE("a notation that loads on a card of no size yet appears with it") {
    Practice practice;
    // Bounds measured on a card of scale 0 are 0 themselves, so no fitting scale follows from them
    // until the card has grown.
    practice.card.transform.setLocalScale(Vec3(0));
    practice.put("tunes/scale");
    practice.pass(0.1);
    practice.card.transform.setLocalScale(Vec3(1));
    practice.pass(0.1);
    CHECK(headOf(*practice.notes().at(0)) == Approx(practice.notation.HitWindowCenterPos().x).epsilon(0.001));
}

TEST_CASE("pitches and ticks have their places on the staff") {
    Practice practice;
    practice.show("tunes/scale");
    NotationController& notation = practice.notation;
    const auto notes = practice.notes();
    for (const Note* note : notes) {
        // From pitch to staff step to height; the result has to agree with where the engraver drew
        // the head.
        const float height =
            notation.NotePositionHeightFromLineBase(notation.GetAdjustedBaseLineFromMidiNote(note->pitch));
        CHECK(std::abs(note->FindNoteHeadBounds().center.y - height) < 0.01f);
    }
    // Tick 720 is midway between the notes at 480 and 960, so its place is midway between their
    // heads.
    CHECK(notation.CalculatePositionFromTicks(720).x == Approx((headOf(*notes[1]) + headOf(*notes[2])) / 2));
    // One quarter, 480 ticks, is eight staff line distances wide.
    CHECK(notation.CalculateKaroakeBoundsFromTicks(480, 960).size().x ==
          Approx(8 * notation.StaffLineHeight()));
    // The start is included and the end is not: the nodes at 480 and 960 count, the one at 1440
    // doesn't. With no node in the range, as below, the pair is (-1, 0).
    CHECK(notation.FindTimeNodeIdxBetweenTicks(480, 1440) == std::pair(1, 2));
    CHECK(notation.FindTimeNodeIdxBetweenTicks(10, 20) == std::pair(-1, 0));
    // Looks for the first node after the tick: node 1 lies exactly at 480, so the answer is 2.
    CHECK(notation.FindFirstTimeNodeIdxToTicks(480) == 2);
    CHECK(notation.MidiTicksPerMeasure() == 1920);
    auto& mark = notation.object().addChild("mark").add<TimeNodePosition>();
    mark.transform().setPosition({3, 4, 0});
    practice.pass(0.1);
    // The mark has nothing drawn on it, so its own position is what comes back.
    CHECK(NotationTiming::GetTimeNodePos(mark, NotationTiming::TimeNodeAlignX::LEFT) == Vec3(3, 4, 0));
    notation.useKaraokeMode = true;
    CHECK(notation.GetAdjustedBaseLineFromMidiNote(36) == 1);

    // Evenly spaced notes need no keys between the first and the last.
    notation.skipOptTimingCurve = false;
    // Asks for the layout to be worked out again on the next frame, now with the timing curve.
    notation.invalidateScale = true;
    practice.pass(0.1);
    CHECK(notation.optTimeNodesIndexes == std::vector{0, 8});
}

TEST_CASE("a staff is measured by a bar line that is drawn, which the one before a repeat isn't") {
    Practice practice;
    const std::string note =
        "<note><pitch><step>G</step><octave>4</octave></pitch><duration>2</duration></note>";
    practice.showScore(
        scoreOf("<measure><attributes><divisions>2</divisions></attributes>" + note +
                "</measure><measure><barline location=\"left\"><repeat direction=\"forward\"/></barline>" +
                note + "</measure>"));
    // Measured by a bar line that isn't drawn, the height would come out as 0.
    CHECK(practice.notation.StaffLineHeight() > 0);
}

TEST_CASE("judged notes tell of it once, and show it") {
    Practice practice("Notation");
    practice.show("tunes/scale");
    practice.notation.state = NotationController::State::USER_PLAYING;
    Note& note = *practice.notes()[3];
    std::vector<Status> told;
    practice.notation.OnNoteHitStatusChange.connect(
        [&](Note*, Status, Status status) { told.push_back(status); });
    // CORRECT comes twice on purpose: the second time changes nothing, so it must not be told
    // again.
    for (const auto [status, isLit] : {std::pair(Status::UPCOMING, false),
                                       {Status::HITTABLE, true},
                                       {Status::CORRECT, false},
                                       {Status::CORRECT, false}}) {
        note.SetNoteHitStatus(status);
        practice.pass(0.1);
        CHECK(Practice::inkOf(note) == note.ColorByHitStatus(status));
        // The highlighter is there only while the note can be hit, and is gone a moment later.
        CHECK(bool(note.object().child("highlighter")) == isLit);
    }
    CHECK(told == std::vector{Status::UPCOMING, Status::HITTABLE, Status::CORRECT});

    note.invisible = true;
    practice.pass(0.1);
    for (const Drawable* part : note.object().getAll<Drawable>()) CHECK(part->color.a == 0);
    // Debug colours win over invisibility: the same note is opaque green again.
    practice.notation.showDebugColors = true;
    practice.pass(0.1);
    CHECK(Practice::inkOf(note) == Color{0, 1, 0, 1});
}

TEST_CASE("a note is paused at once for each mark, and can be sounded by itself") {
    Practice practice("Notation");
    practice.show("tunes/scale");
    Note& note = *practice.notes()[5];
    note.setPauseBefore(true);
    // Asking uses the mark up, so the second call for the same event finds none.
    CHECK(practice.notation.takePauseBefore(1, note.midiEventNoteOnNr));
    CHECK_FALSE(practice.notation.takePauseBefore(1, note.midiEventNoteOnNr));

    std::vector<int> sent;
    midi().out.onMessage.connect(practice.root, [&](ShortMessage message) {
        if (message.isNoteOn() || message.isNoteOff())
            sent.push_back(message.isNoteOn() ? message.data1 : -message.data1);
    });
    note.Play(true);
    // The note ends between 0.4 and 0.6 seconds, which the checks on either side of that moment
    // rely on.
    practice.pass(0.4);
    CHECK(note.isSelected());
    practice.pass(0.2);
    CHECK_FALSE(note.isSelected());
    CHECK(sent == std::vector{69, -69});
    // The handler writes to the local list, which is destroyed before the practice scene is.
    midi().out.onMessage.disconnect(practice.root);
}

TEST_CASE("the better the player, the fewer keys are lit") {
    Practice practice("Notation");
    auto& piano = practice.root.add<LitPiano>();
    practice.show("tunes/scale");
    // Game difficulty, player difficulty and the number of keys expected. The first entry fixes
    // the type, so the others can be bare braces, and its 8u keeps the count unsigned like size().
    for (const auto [level, player, lit] :
         {std::tuple(100, 0, 8u), {100, 1, 2u}, {100, 2, 0u}, {201, 1, 8u}, {300, 0, 0u}}) {
        piano.level = level;
        piano.player = player;
        practice.notation.ModifyAllNotes([](Note& note) { note.setHighlight(true); });
        practice.pass(0.1);
        // The notes share one key but light it under ids of their own, so the size is the number
        // of notes that do so.
        CHECK(piano.holders.size() == lit);
        practice.notation.ModifyAllNotes([](Note& note) { note.setHighlight(false); });
        practice.pass(0.1);
        // A highlight must be taken back under the id that set it; one left over would falsify the
        // next round.
        CHECK(piano.holders.empty());
    }
}

TEST_CASE("add-ons show a note's length and name, and don't change its size") {
    Practice practice;
    practice.notation.usePlaybackLength = true;
    practice.notation.useMidiPosition = false;
    practice.show("tunes/scale");
    const auto notes = practice.notes();
    Note& note = *notes[1];
    // Taken before the add-ons are shown, to compare with afterwards.
    const Vec3 size = NotationHelper::estimateGameObjectBoundsRecursive(note.object()).size();
    note.setShowLength(true);
    note.setHide(true);
    note.setShowText(true);
    // Halfway through this note, which lasts from 480 to 960, so the inner bar below covers half
    // of the span.
    practice.notation.positionTicks = 720;
    practice.pass(0.1);
    const float span = headOf(*notes[2]) - headOf(note);
    CHECK(note.noteLength().spriteRenderer->worldBounds().size().x == Approx(span).epsilon(0.001));
    CHECK(note.noteLength().subSpriteRenderer->worldBounds().size().x == Approx(span / 2).epsilon(0.001));
    CHECK(note.hider().spriteRenderer->worldBounds().min().x ==
          Approx(note.FindNoteHeadBounds().center.x).epsilon(0.001));
    CHECK(note.nodeText().get<WorldLabel>()->text == "D");
    note.setCustomNodeText("Re");
    CHECK(note.nodeText().get<WorldLabel>()->text == "Re");
    // The estimate leaves the add-ons out. Fitting a notation into its box is measured by the same
    // estimate, so counting them would change its scale.
    CHECK(glm::distance(NotationHelper::estimateGameObjectBoundsRecursive(note.object()).size(), size) <
          0.001f);

    // Grown with its highlight, it shrinks back to where it was.
    const Bounds head = notes[4]->FindNoteHeadBounds();
    notes[4]->changeScaleOnHighlight = true;
    notes[4]->setHighlight(true);
    // The growth shows at once, without a frame in between.
    CHECK(notes[4]->FindNoteHeadBounds().size().x == Approx(1.1f * head.size().x).epsilon(0.001));
    notes[4]->setHighlight(false);
    // The corner depends on size and place together, so comparing it catches a head that shrinks
    // back but has shifted.
    CHECK(glm::distance(notes[4]->FindNoteHeadBounds().min(), head.min()) < 0.001f);
}

TEST_CASE("a note finds its beam, its measure and its bar line") {
    Practice practice;
    practice.show("tunes/clapping/2 quick");  // a quarter note, two eighths, two quarters
    const auto notes = practice.notes();
    REQUIRE(notes[2]->IsInBeam());
    // The beam starts with its first eighth, at 500 ms, although it is asked for through the
    // second.
    CHECK(notes[2]->IsInBeam()->timeOn() == 500);
    CHECK_FALSE(notes[3]->IsInBeam());
    CHECK(notes[3]->getMeasure()->CalculateTimeOn() == 0);
    REQUIRE(notes[3]->getBarLineAttrRight());
    // In the first measure there is a bar line to the right but none to the left.
    CHECK_FALSE(notes[3]->getBarLineAttrLeft());
    const Bounds cover = notes[3]->FindNoteHiderBounds(), head = notes[3]->FindNoteHeadBounds();
    // The cover takes its horizontal place from the head and its vertical one from the bar line,
    // so it is centred on the staff whatever the pitch.
    CHECK(cover.center.x == head.center.x);
    CHECK(cover.center.y == notes[3]->getBarLineAttrRight()->FindBounds().center.y);
    CHECK(cover.size().y == Approx(3 * head.size().y));
}

TEST_CASE("in karaoke a note's bar reaches the position line with its tick, its syllable below it") {
    Practice practice("NotationVX");
    practice.notation.useMidiPosition = false;
    practice.show("tunes/scale");
    Note& note = *practice.notes()[6];
    note.setShowLength(true);
    note.setShowText(true);
    practice.pass(0.1);
    // With the position at the note's own tick, the bar's left edge has to be at the line.
    practice.notation.positionTicks = double(note.ticksOn);
    practice.pass(0.1);
    const Bounds bar = note.noteLength().spriteRenderer->worldBounds();
    CHECK(bar.min().x == Approx(practice.notation.HitWindowCenterPos().x).epsilon(0.001));
    // The height is counted in semitones from 66, so pitch 71 stands at 5, whereas on the treble
    // staff it would be at 0.
    CHECK(bar.center.y == Approx(practice.notation.NotePositionHeightFromLineBase(71 - 66)).epsilon(0.001));
    CHECK(note.nodeText().transform().position().y < bar.min().y);
}

TEST_CASE("notes pale between the fade markers") {
    Practice practice("Notation");
    practice.show("tunes/scale");
    NotationController& notation = practice.notation;
    const Note& note = *practice.notes()[2];
    notation.useNotationFader = true;
    // Two markers that the notation already has are borrowed and put one unit to either side of
    // the note.
    notation.fadeLeftPos = notation.leftStartPos;
    notation.fadeRightPos = notation.fixedStartPos;
    notation.fadeLeftPos->transform().setPosition(note.FindBounds().center - Vec3(1, 0, 0));
    notation.fadeRightPos->transform().setPosition(note.FindBounds().center + Vec3(1, 0, 0));
    practice.pass(0.1);
    // The note's centre is halfway between the markers, so its ink is on the way: red has risen
    // from 0 and alpha has fallen from 1.
    CHECK(Practice::inkOf(note).r == Approx(0.375));
    CHECK(Practice::inkOf(note).a == Approx(0.875));
    // The first note is outside the markers and keeps its full ink.
    CHECK(Practice::inkOf(*practice.notes()[0]) == Color::black());
}

TEST_CASE("a simple display copies one staff with its glyphs, and a measure can be framed") {
    Practice practice("Notation");
    practice.show("tunes/scale");
    practice.notation.InitSimpleDisplay();
    auto& display = practice.the<NotationSimpleDisplay>();
    // Measures are counted from 0, so this is the second one. It holds the last four notes of the
    // scale, beginning with G, pitch 67.
    display.measureNr = 1;
    Measure& first = *practice.notation.notationData().FindFirstMeasure();
    // The flag only asks for the frame; the boundary child is looked for after some time has
    // passed.
    first.node()->debug().showBoundary = true;
    practice.pass(0.1);
    const auto copies = display.object().getAll<Note>();
    REQUIRE(copies.size() == 4);
    CHECK(copies[0]->pitch == 67);
    // A copied note without its glyph would have a head of no width.
    CHECK(copies[0]->FindNoteHeadBounds().size().x > 0);
    CHECK(first.object().child("boundary")->get<LineStrip>()->points.at(0).x ==
          Approx(first.FindBounds().min().x));
}
