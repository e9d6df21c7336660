/*
 * Times the engraving of 32 bars, the frame that builds the page and the drawing of it one by one,
 * and adds them up to the waits that it prints. The steps hand their work on through one string,
 * which the engraver fills and the music stand then shows, so their order counts. At the end a
 * song scrolls on the same stand while its frames are measured.
 */
#include "tests/bench/Notation.h"

#include <GLES3/gl3.h>

#include <thread>

#include "notation/musicxml/MusicXmlParser.h"
#include "notation/musicxml/MusicXmlWriter.h"
#include "tests/bench/Measure.h"
#include "tests/bench/Screens.h"
#include "tests/notation/MusicStand.h"

namespace {

using Kelvaro::Notation::engrave;

/// The first 32 bars of a song.
std::string scoreOf32Bars() {
    using namespace Kelvaro::MusicXml;
    Score score = *MusicXmlParser::GetScore(KELVARO_ASSETS "/../tests/notation/old-macdonald.xml");
    // The middle moves on as the bars grow: from 8 bars the copies are of those at 4, 4, 5, 5 and
    // so on. It needs one bar to begin with.
    auto& bars = score.Parts.at(0).Measures;
    while (bars.size() < 32) bars.push_back(Measure(bars[bars.size() / 2]));
    bars.resize(32);
    return writeMusicXml(score);
}

double millisecondsOf(const std::function<void()>& work) {
    const double start = clockMilliseconds(CLOCK_MONOTONIC);
    work();
    // OpenGL may only have queued the work, so the clock waits until it is done.
    glFinish();
    return clockMilliseconds(CLOCK_MONOTONIC) - start;
}

}  // namespace

void measureNotation() {
    constexpr double frame = 1 / 60.;
    Play play({.width = 1920, .height = 1080});
    MusicStand stand;
    auto& notation = stand.notation;
    play.wait(0.2);
    const std::string score = scoreOf32Bars();

    // Out of sight a frame waits for the workers, so the engraver is timed by itself.
    std::string page;
    const auto engraveIt = [&] { page = engrave({score}).svg; };
    const auto showIt = [&] {
        notation.setSvgFile(MusicStand::TextAsset::of("32 bars", page));
        play.engine().update(frame);
    };
    // The first engraving also pays for what the library does only once, and it fills the page
    // that the building needs.
    const double cold = millisecondsOf(engraveIt), building = millisecondsOf(showIt);
    const double drawing = millisecondsOf([&] { play.engine().draw(); });
    print("an engraved page of 32 bars, until it is on the screen", building + drawing, "ms", 50);
    print("the same, engraved first with the library just loaded", cold + building + drawing, "ms", 300);
    print("the same, engraved first a second time", millisecondsOf(engraveIt) + building + drawing, "ms",
          300);
    print("the frame that builds it, without drawing", building, "ms", 16);

    stand.put("songs/old-macdonald");
    stand.player.Play();
    const FrameTimes scrolling = measureFrames(play);
    print("a song scrolls, a frame without drawing", scrolling.processor, "ms", 1);
    print("a song scrolls at 1920 x 1080, the whole frame", scrolling.whole, "ms", 16);
}
