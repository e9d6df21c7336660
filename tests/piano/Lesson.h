/*
 * Runs one level of the piano game with a simulated child at the keys and gives tests short ways
 * to play, strike and read the results. The constructor empties the log, opens the level and tells
 * the child its tempo; the destructor then checks that nothing logged since was an error. A test
 * that provokes an error on purpose must therefore take the log lines itself. Further levels run
 * in the same world through goOnTo().
 */
#pragma once

#include <doctest/doctest.h>

#include "engine/core/Log.h"
#include "skillgames/piano/UserTempo.h"
#include "tests/piano/PianoChild.h"

/// A child at one level of the piano game. No error may be logged meanwhile.
struct Lesson : Play {
    struct Setting {
        int difficulty = Kelvaro::SkillGame::mediumPlayer;
        int framesPerSecond = 30;
        std::function<void(Kelvaro::KelvaroLevelSO&)> change;
    };

    const int frames;
    PianoChild child{*this};

    explicit Lesson(const std::string& level) : Lesson(level, Setting()) {}
    Lesson(const std::string& level, const Setting& setting)
        : Play({.width = 640,
                .height = 360,
                .drawsEveryFrame = false,
                .framesPerSecond = setting.framesPerSecond}),
          frames(setting.framesPerSecond) {
        engine::takeLogLines();
        wait(0.5);
        begin(level, setting);
    }
    ~Lesson() {
        for (const auto& line : engine::takeLogLines())
            CHECK_MESSAGE(line.level < engine::LogLevel::Error, line.text);
    }

    /// As the next node of the course, at the same frame rate.
    void goOnTo(const std::string& level, const Setting& setting) {
        Kelvaro::GameManagerScript& game = *Kelvaro::GameManagerScript::instance;
        // Stars are saved by level number, so the next number keeps the new result apart from the
        // last one.
        game.selectLevel(game.selectedLevelNr + 1);
        // Drops what the child heard and planned, but its manner, keys, hands and lateness stay as
        // the test set them.
        child.forget();
        begin(level, setting);
    }

    bool playFor(double seconds) { return child.play(seconds, frames); }
    /// The stars in the player's record afterwards.
    int playToTheEnd() {
        REQUIRE(playFor(90));
        return savedStars();
    }
    static int savedStars() {
        return Kelvaro::UserManagerScript::instance->pdata().GetLevelGroupSavedStars(
            "Piano", Kelvaro::GameManagerScript::instance->selectedLevelNr);
    }
    static Kelvaro::SkillGame::SkillGameManagerPiano& game() {
        return *engine::world().find<Kelvaro::SkillGame::SkillGameManagerPiano>();
    }
    static int faults() { return game()._wrongNoteCount + game()._missedNoteCount; }
    /// On the MIDI keyboard.
    void strike(int note) {
        // In MIDI a note-on with velocity 0 lets the key go. With both waits a strike lasts 0.2
        // seconds.
        for (const std::uint8_t velocity : {90, 0}) {
            PianoChild::piano().get<engine::MidiIn>()->receive(
                std::array<std::uint8_t, 3>{0x90, std::uint8_t(note), velocity});
            wait(0.1);
        }
    }
    static std::vector<int> litKeys() {
        std::vector<int> lit;
        for (int note = 60; note <= 72; ++note)
            if (PianoChild::piano().GetPianoKeyScriptByPitch(note)->highlighted()) lit.push_back(note);
        return lit;
    }

private:
    void begin(const std::string& level, const Setting& setting) {
        // The change is made to the level before its scene opens, and the tempo below is read
        // after it: a tempo of 88 becomes 74, 88 or 101 for the three difficulties, which must be
        // 0 to 2.
        openPianoLevel(*this, level, setting.difficulty, setting.change);
        const double factors[]{0.85, 1, 1.15};
        child.tempo =
            int(Kelvaro::GameManagerScript::instance->kelvaroLevel->tempo * factors[setting.difficulty]);
    }
};
