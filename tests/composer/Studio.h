#pragma once

#include "creation/composer/board/KelvaroRhythmBoard.h"
#include "creation/composer/files/PerformFiles.h"
#include "engine/scene/World.h"
#include "tests/play.h"

/// A child at the band composer.
struct Studio : Play {
    explicit Studio(int framesPerSecond = 10)
        : Play({.width = 640, .height = 360, .drawsEveryFrame = false, .framesPerSecond = framesPerSecond}) {
        use(Hand::Touch);
        enter();
    }

    Kelvaro::Kelvaromal& stage() { return *engine::world().find<Kelvaro::Kelvaromal>(); }
    Kelvaro::KelvaroPerformPlayer& player() { return *stage().kelvaroPerform; }
    std::vector<Kelvaro::KelvaroSoundClipNote>& notesOf(int position) {
        return stage().characterAt(position)->kelvaroUserSoundClip.notes;
    }

    /// Until the loop runs; instruments load in real time.
    void enter() {
        open("KelvaroPerform");
        waitForLoop();
    }
    void waitForLoop() {
        for (int tries = 0; tries < 100 && !player().isRunning(); ++tries) wait(0.2);
    }
    /// One after the other, each when what the one before has opened stands still.
    void taps(std::initializer_list<std::string> things) {
        for (const std::string& thing : things) {
            tap(thing);
            wait(0.3);
        }
    }
    void clearStage() { taps({"newTune", "yes", "backdrops/done"}); }
    void playKey(const std::string& key, double seconds) {
        hold(1, key);
        wait(seconds);
        release(1);
    }
};
