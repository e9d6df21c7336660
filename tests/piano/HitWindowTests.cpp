/*
 * Moves the hit window by hand over short pages and checks which notes may be hit, are missed or
 * hold up the others. WindowPractice detaches the position from the MIDI song; its at() sets a
 * tick, lets one frame pass and returns a sign for each note. The order of calls counts, since a
 * note keeps the state that earlier positions gave it. The last cases judge single keys and watch
 * the markers come and go.
 */
#include "playalong/hits/NotationKeyHitResult.h"
#include "tests/notation/Practice.h"

using namespace Kelvaro::Notation;
using enum Note::NoteHitStatus;

namespace {

/// A notation whose hit window is moved by hand.
struct WindowPractice : Practice {
    explicit WindowPractice(const std::string& tune) {
        notation.state = NotationController::State::USER_PLAYING;
        notation.useMidiPosition = false;
        notation.useHitWindow = true;
        show(tune);
        window().SetUseTrigger(true);
    }

    NotationHitWindow& window() { return *notation.notationHitWindow; }
    Note& note(int nr) { return *notation.notationData().FindSortedNoteList().at(nr); }
    /// A sign for each note, as it is once the window stands there.
    std::string at(double ticks) {
        notation.hitWindowPositionTicks = ticks;
        pass(1 / 30.);
        std::string signs;
        // The status number picks the sign, so the letters must stay in the order of the
        // enumerators: a status added in their midst would shift those after it.
        for (const Note* each : notation.notationData().FindSortedNoteList())
            signs += ".su>+xmp"[int(each->hitStatus())];
        return signs;
    }
};

}  // namespace

TEST_CASE("a note may be played from 359 ticks before it until 360 after, whatever rests there are") {
    WindowPractice practice("tunes/clapping/rests");  // it begins with a stroke, a rest, a stroke, a rest
    // The first stroke is at 0 and the second at 960, which therefore opens at 960 - 359 = 601.
    // Going back to 400 closes the second again, while the first stays missed.
    CHECK(practice.at(360).starts_with(">.."));
    CHECK(practice.at(361).starts_with("m.."));
    CHECK(practice.at(600).starts_with("m.."));
    CHECK(practice.at(601).starts_with("m>."));
    CHECK(practice.at(400).starts_with("m.."));
}

TEST_CASE("the notes of a chord are wanted one after the other, and are missed together") {
    WindowPractice practice("tunes/little-waltz");  // two notes at 1440 in the treble, one in the bass
    CHECK(practice.at(1440).starts_with(".>..."));
    // A hit takes both calls: the status marks the note, and its removal lets the window offer the
    // next one of the chord.
    practice.note(1).SetNoteHitStatus(CORRECT);
    practice.window().RemoveNote(practice.note(1));
    CHECK(practice.at(1440).starts_with(".+>.."));
    CHECK(practice.at(1801).starts_with(".+mm>"));
}

TEST_CASE("a note that the song waits for holds up all others") {
    WindowPractice practice("tunes/scale");
    practice.notation.usePauseOnMissedNote = true;
    // Opens the first note. A note that the window leaps over is never opened, and so would not be
    // missed either.
    practice.at(200);
    CHECK(practice.at(900) == "p.......");
    practice.note(0).SetNoteHitStatus(CORRECT);
    practice.window().RemoveNote(practice.note(0));
    // The second note now gets its turn, although 900 is already past its usual end at 480 + 360 =
    // 840.
    CHECK(practice.at(900) == "+>......");
}

TEST_CASE("neither a skipped note, a reset nor the page before blocks the window") {
    WindowPractice practice("tunes/scale");
    practice.note(0).SetNoteHitStatus(SKIP);
    CHECK(practice.at(200) == "s>......");
    CHECK(practice.window().firstNotHitNote() == &practice.note(1));
    practice.window().ResetNotes();
    // The reset closes the second note but keeps the skip. The leap to 1440 opens the fourth, at 3
    // * 480, and leaves those between untouched.
    CHECK(practice.at(1440) == "s..>....");
    practice.show("tunes/piano/1 three-notes");
    CHECK(practice.at(480) == ".>.");
}

TEST_CASE("a key is judged against the song's note") {
    WindowPractice practice("tunes/scale");
    const auto judge = [&](int key, bool anyOctave, int trackNr = 1) {
        const auto hit =
            NotationKeyHitResult::NotationHit(&practice.notation, practice.player, trackNr, key, anyOctave);
        return fmt::format("{} {}", hit.success ? "yes" : "no", hit.description);
    };
    // No position was set yet, so no note is open and even the right key is a false hit.
    CHECK(judge(60, true) == "no False Hit");
    practice.at(0);
    CHECK(judge(60, false) == "yes Notekey correct");
    CHECK(judge(72, true) == "yes Notekey correct (allOctValid)");
    CHECK(judge(72, false) == "no Notekey incorrect");
    CHECK(judge(61, true) == "no Notekey incorrect");
    CHECK(judge(-1, false) == "yes Anykey valid");
    CHECK(judge(60, true, 7) == "no MidiEvent not found");
}

TEST_CASE("markers stand at a key's height or rise from a note, and go by themselves") {
    WindowPractice practice("tunes/scale");
    const auto marker = [&](const char* name) { return practice.notation.object().child(name); };
    practice.notation.AddShowNoteHeight(67);
    practice.notation.initHitGO(practice.note(0));
    practice.at(0);
    // Key 67 is the fifth note of the scale from 60, so its head gives the height to compare with.
    CHECK(marker("NoteHeight")->transform.position().y ==
          doctest::Approx(practice.note(4).FindNoteHeadBounds().center.y).epsilon(0.02));
    const float start = marker("Hit")->transform.position().y;
    practice.pass(1);
    // The marker climbs one unit a second.
    CHECK(marker("Hit")->transform.position().y == doctest::Approx(start + 1));
    practice.pass(1.2);
    CHECK_FALSE((marker("Hit") || marker("NoteHeight")));
}
