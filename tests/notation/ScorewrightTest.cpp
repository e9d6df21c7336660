/*
 * Shows two engraved files on two panels and lets a musician play the first. ScoreToSVG runs as a
 * coroutine: it logs the score it is given, has both files engraved in the background, and goes on
 * once both results are there. The score itself reaches only the log, as the pictures and the MIDI
 * come from the files named in the component's fields.
 */
#include "tests/notation/ScorewrightTest.h"

#include "engine/tasks/Tasks.h"
#include "notation/NotationHelper.h"
#include "notation/musicxml/MusicXmlWriter.h"
#include "tests/Stage.h"

using namespace engine;
using namespace Kelvaro::Notation;
namespace MusicXml = Kelvaro::MusicXml;

REGISTER(ScorewrightTest);

namespace {

MusicXml::Score scoreInGMajor(std::string_view steps, const std::string& type, int quarters) {
    // One division is a quarter, so a duration counts quarters: 1 for "quarter" and 2 for "half".
    // Type and duration must be passed to match.
    MusicXml::Measure measure{.Attributes = {{.Divisions = 1, .Key = {{1}}, .Clef = {2, "G"}}}};
    for (const char step : steps)
        measure.MeasureElements.push_back(
            {MusicXml::Note{.Type = type, .Duration = quarters, .Pitch = {{step, 0, 4}}}});
    return {.Parts = {{.Id = "1", .Measures = {measure}}}};
}

Task<Engraving> engraveTestFile(const std::string& file) {
    // The file is read while the lambda is being made, on the caller's side, and the lambda owns
    // the text. Only the engraving runs in the background.
    return inBackground([mei = testFile(file)] { return engrave({.score = mei, .wantsMidi = true}); });
}

NotationController* showOn(SceneObject& panel, const std::string& name, const Engraving& engraving) {
    auto* controller = NotationHelper::loadNotationLayoutPrefab(&panel).get<NotationController>();
    controller->setSvgFile(Kelvaro::TextAsset::of(name, engraving.svg));
    return controller;
}

}  // namespace

MusicXml::Score ScorewrightTest::DemoNotation() { return scoreInGMajor("CDEF", "quarter", 1); }
MusicXml::Score ScorewrightTest::SimpleNote() { return scoreInGMajor("G", "half", 2); }

Routine ScorewrightTest::ScoreToSVG(Score score) {
    co_await seconds(2);
    logInfo("Start: \n{0}\n End ", MusicXml::writeMusicXml(score));
    const Task<Engraving> first = engraveTestFile(meiTextAsset), second = engraveTestFile(meiTextAsset2);
    // Neither result may be read before its task has finished.
    co_await until([=] { return first.isFinished() && second.isFinished(); });
    notationController = showOn(*panel, meiTextAsset, first.result());
    notationController2 = showOn(*panel2, meiTextAsset2, second.result());

    Kelvaro::MidiSeqKaraokeScript& player = *characterScript->midiSeqKaraokeScript();
    notationController->midiSeqKaraokeScript = &player;
    notationController->mainMidiTrackNr = 1;
    notationController->state = Controller::State::PLAYING;
    // Connected before Initialize, so that the signal is caught even if it is sent during that
    // call.
    player.OnInitialized.connect(*this, [this] { Midi_PlayMidi(); });
    player.Initialize(first.result().midi);
}

void ScorewrightTest::Midi_PlayMidi() { characterScript->midiSeqKaraokeScript()->Play(); }
