#pragma once

#include "tests/Stage.h"
#include "tests/notation/MusicStand.h"

/// A music stand on a stage. Nothing is drawn unless it is asked for, so that time is cheap.
struct Practice : Stage, MusicStand {
    explicit Practice(const std::string& view = "ScrollingNotation")
        : Stage("[]", 640, 360), MusicStand(view) {}

    void pass(double duration, double framesPerSecond = 30) {
        for (long frame = std::lround(duration * framesPerSecond); frame > 0; --frame)
            engine.update(1 / framesPerSecond);
    }
    void show(const std::string& tune) {
        put(tune);
        finishLoading();
    }
    void showPage(const std::string& svg) {
        notation.setSvgFile(TextAsset::of("page.svg", svg));
        finishLoading();
    }
    void showScore(const std::string& score) {
        notation.setXmlFile(TextAsset::of("score.xml", score));
        finishLoading();
    }
    void finishLoading() {
        do engine.update(1 / 30.);
        while (notation.isLoading());
    }
    /// What the first glyph of a note or a rest is drawn in.
    static engine::Color inkOf(const engine::Component& event) {
        return event.object().getBelow<engine::Drawable>()->color;
    }
};

/// One part in which a quarter note has two divisions.
inline std::string scoreOf(const std::string& measures) {
    return R"(<?xml version="1.0"?><score-partwise version="3.1"><part-list><score-part id="P1"><part-name/></score-part>
              </part-list><part id="P1">)" +
           measures + "</part></score-partwise>";
}
