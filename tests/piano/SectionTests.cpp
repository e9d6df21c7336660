/*
 * Runs tables of cases through the cutting of a song into sections and through the choice of a
 * tempo, and compares each result with a value worked out beforehand. The sections need a song
 * loaded on a stage, the tempo just a level filled in by hand. CHECK goes on after a failure, so
 * one wrong row doesn't hide the next.
 */
#include "skillgames/piano/MidiSections.h"
#include "skillgames/piano/UserTempo.h"
#include "tests/Stage.h"

using namespace Kelvaro;
using namespace Kelvaro::SkillGame;

TEST_CASE("a piece is cut into sections from the level's first bar to its last") {
    Stage stage(R"([{"name": "Player", "MidiSeqKaraokeScript": {"midiOut": false}}])");
    auto& song = stage.the<MidiSeqKaraokeScript>();
    song.Initialize(engine::MidiSong::load("songs/piano/little-lamb.mid.bytes"));  // ten bars
    // Bars count from 0 and last 1920 ticks in this song. The first row begins at bar 1, and its
    // last section has one bar left. The second stops before bar 5, at 5 * 1920 = 9600. The fourth
    // begins at 1920 + 1440 = 3360.
    const std::pair<MidiSectionsInfo, std::string> cases[]{
        {{2, 1, 0, 0}, "1-2 3-4 5-6 7-8 9-9 from 1920 to 19200"},
        {{2, 2, 5, 0}, "2-3 4-4 from 3840 to 9600"},
        {{4, 0, 0, 1440}, "0-4 4-9 8-9 from 1440 to 19200"},
        {{2, 1, 0, 1440}, "1-3 3-5 5-7 7-9 from 3360 to 18720"},
    };
    for (const auto& [sections, wanted] : cases) {
        std::string found;
        const int count = sections.totalSections(song);
        for (int nr = 0; nr < count; ++nr)
            found +=
                fmt::format("{}-{} ", sections.section(song, nr).barBegin, sections.section(song, nr).barEnd);
        found += fmt::format("from {} to {}", sections.section(song, 0).ticksBegin,
                             sections.section(song, count - 1).ticksEnd);
        CHECK(found == wanted);
    }
}

TEST_CASE("the player's difficulty picks the tempo") {
    // In the first two rows, easy and advanced are 85 and 115 percent of the tempo, cut to whole
    // numbers: 90 gives 76.5, so 76. In the third they are the ends of the range.
    const int cases[][6]{// tempo, its range, and what the three difficulties get
                         {90, -1, 0, 76, 90, 103},
                         {100, 100, 100, 85, 100, 115},
                         {100, 60, 140, 60, 100, 140}};
    for (const auto& [tempo, slowest, fastest, easy, medium, advanced] : cases) {
        KelvaroLevelSO level;
        level.tempo = tempo;
        level.tempoMin = slowest;
        level.tempoMax = fastest;
        CHECK(FindUserTempoFromLevel(&level, easyPlayer) == easy);
        CHECK(FindUserTempoFromLevel(&level, mediumPlayer) == medium);
        CHECK(FindUserTempoFromLevel(&level, advancedPlayer) == advanced);
    }
    CHECK(FindUserTempoFromLevel(nullptr, easyPlayer) == 60);
}
