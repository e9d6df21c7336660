/*
 * Checks how MIDI data becomes a song and how a player then answers for it: bars and times,
 * lyrics, conversions between ticks and seconds, and questions about tracks. The song tests send
 * their events through the file writer and reader first, so they judge what survives in a real
 * file. Positions are in ticks, 480 to the quarter note, which lets the expected numbers be worked
 * out by hand. The player's subcases share one setup of four tracks, which doctest runs anew for
 * each of them.
 */
#include "instruments/songs/Song.h"

#include "engine/midi/GeneralMidi.h"
#include "tests/instruments/Bandstand.h"

using namespace engine;
using namespace Kelvaro;
using doctest::Approx;

namespace {

// The second track holds nothing but its end, so endTicks gives the song its length without a
// note. A later note of the conductor still makes it longer.
Song songOf(const MidiTrack& conductor, int endTicks) {
    return Song(MidiFile::read(
        MidiFile{480, {conductor, {MidiEvent::meta(endTicks, MidiMeta::EndOfTrack)}}}.write()));
}

template <class Item, class Field>
std::vector<Field> each(const std::vector<Item>& items, Field Item::*field) {
    std::vector<Field> values;
    for (const Item& item : items) values.push_back(item.*field);
    return values;
}

template <class Text>
std::string joined(const std::vector<Text>& texts) {
    std::string all;
    for (const Text& text : texts) all += text.text + "|";
    return all;
}

}  // namespace

TEST_CASE("a song's bars and times follow its tempos and time signatures") {
    // A pick-up of one beat, a bar of 4/4, and at half the tempo two and a half of 6/8.
    const Song song =
        songOf({MidiEvent::timeSignature(480, 4, 2), MidiEvent::timeSignature(0, 3, 2),
                MidiEvent::timeSignature(2400, 6, 3), MidiEvent::tempoChange(2400, 1'000'000),
                MidiEvent::keySignature(2400, -2, 1), MidiEvent::meta(99'999, MidiMeta::Marker)},
               6000);
    CHECK(song.totalTicks == 6000);
    // The 3/4 bar begun at 0 is cut short by the signature at 480, although that one is listed
    // first. From 2400 on a 6/8 bar has 6 * 240 = 1440 ticks, and the last gets only the 720 that
    // are left before 6000.
    CHECK(each(song.bars, &Bar::ticks) == std::vector<double>{0, 480, 2400, 3840, 5280});
    CHECK(each(song.bars, &Bar::time) == std::vector<double>{0, 0.5, 2.5, 5.5, 8.5});
    CHECK(each(song.bars, &Bar::tempo) == std::vector<float>{120, 120, 60, 60, 60});
    CHECK(each(song.bars, &Bar::sharpsFlats) == std::vector{0, 0, -2, -2, -2});
    CHECK(song.bars.back().timeEnd() == 10);
    CHECK((song.bars[1].ContainsTicks(480) && song.bars[1].ContainsTime(2.4)));
    // A bar owns its first tick but not its end, so no moment belongs to two bars.
    CHECK_FALSE((song.bars[1].ContainsTicks(2400) || song.bars[1].ContainsTime(2.5)));
    CHECK(song.beats.size() == 1 + 4 + 6 + 6 + 3);
    // 1.5 s after the tempo change at 2.5 s make 720 ticks at tempo 60, and 2400 + 720 = 3120.
    CHECK(song.ticksAt(4) == 3120);
    CHECK(song.barLineAfter(3) == 5280);
    CHECK(song.barLineAfter(4) == never);

    CHECK(songOf({}, 1920).bars.size() == 1);
    CHECK(songOf({}, 0).bars.size() == 1);
    CHECK(songOf({MidiEvent::noteOn(0, 1, 60, 90), MidiEvent::noteOff(960, 1, 60)}, 0).totalTicks == 960);
}

TEST_CASE("lyrics are parted into words, sentences and verses") {
    // A slash anywhere in a piece starts a sentence with it, and a backslash starts a verse as
    // well. What comes before the first of them is in no sentence, so "oh " is kept as a word
    // only. Brackets other than [NL] are dropped if closed and kept if open, and a forced new line
    // and an [NL] at the same place make one break, not two.
    const struct {
        std::vector<std::string> written;
        LyricOptions options;
        std::string words, sentences, verses;
    } cases[]{
        {{"oh ", "lo/", "la"}, {}, "oh |lo|la|", "lola|", ""},
        {{"\\a", "b", "/c", "\\d"}, {}, "a|b|c|d|", "ab|c|d|", "abc|d|"},
        {{"/a[NL]", "  b[NL] ", "c[x]", "[open"}, {}, "a|  b |c|[open|", "a\nb\nc[open|", ""},
        {{"/yes,", " no"}, {.forceCommaNewLine = true}, "yes.| no|", "yes.\nno|", ""},
        {{"/yes,", "no"}, {.forceSentences = true, .forceCommaNewLine = true}, "yes.|no|", "yes.\n|no|", ""},
        {{"/hi!", "you?[NL]"}, {.forceSentenceNewLine = true}, "hi!|you?|", "hi!\nyou?\n|", ""},
    };
    for (const auto& example : cases) {
        Lyrics lyrics;
        for (const std::string& text : example.written) lyrics.add({.text = text}, example.options);
        CHECK(joined(lyrics.words) == example.words);
        CHECK(joined(lyrics.sentences) == example.sentences);
        CHECK(joined(lyrics.verses) == example.verses);
    }
}

TEST_CASE("lyrics are read in the writing of the program that made them") {
    MidiTrack sung;
    // Each text is decoded by itself: E6 and 92 are Windows-1252, C3 B8 is ø in UTF-8, and 81 fits
    // neither and becomes U+FFFD. The literal ends before the d because d is a hex digit and would
    // join the escape.
    for (const char* text : {"/n\xE6r", "det\x92s",
                             "s\xC3\xB8"
                             "d",
                             "\x81"})
        sung.push_back(MidiEvent::meta(480 * (1 + std::ssize(sung)), MidiMeta::Lyric, text));
    Song song(MidiFile::read(MidiFile{480, {sung}}.write()));
    song.readLyrics(0, {});
    CHECK(joined(song.lyrics.words) == "nær|det’s|sød|\xEF\xBF\xBD|");
}

TEST_CASE("ticks, seconds, beats and bars convert at the present tempo and time signature") {
    const SongPosition position{{.tempo = 60, .timeSignatureNumerator = 6, .timeSignatureDenominator = 8},
                                480};
    CHECK(position.TicksToTime(720) == Approx(1.5));
    CHECK(position.TimeToTicks(1, 120) == Approx(960));
    // A tempo of 0 must still give a finite time; 60'000 s is what one beat takes at a tempo of
    // 0.001.
    CHECK(position.TicksToTime(480, 0) == Approx(60'000));
    // Beats are eighths here, so 0.5 s is one whole beat and the count is already at the second.
    CHECK(position.TimeToBeatCount(0.5) == 2);
    CHECK(position.TicksToBarNr(1200) == 1);
    CHECK(position.TicksToBarNr0(1439) == 0);
    CHECK(position.TicksToBarNr0(1440) == 1);
    CHECK(position.BarToTicksNr0(2) == 2880);
    CHECK(position.BarToBeatCount(2) == 12);
    CHECK(position.tempoTicks() == 1'000'000);
}

TEST_CASE("a song player tells what is in its tracks") {
    Bandstand band;
    auto& player = band.player;
    MidiFile song = scaleSong();
    song.tracks.push_back({MidiEvent::meta(0, MidiMeta::InstrumentName, "Orchestral Kit")});
    song.tracks.push_back(
        {MidiEvent::meta(0, MidiMeta::InstrumentName, "violin"), MidiEvent::noteOn(0, 1, 50, 0)});
    band.load(song);

    SUBCASE("instruments") {
        CHECK(player.instrumentTrack == std::vector{0, 16, GeneralMidi::percussionKit, 0});
        CHECK(player.FindMidiTrackForInstrumentName("DrawbarOrgan", 0, false) == 1);
        CHECK(player.FindMidiTrackForInstrumentName("DrawbarOrgan", 2, false) == -1);
        CHECK(player.FindMidiTrackForInstrumentName("Standard", 0, false) == -1);  // next to no events
        player.SetInstrument(GeneralMidi::noProgram, 1);
        CHECK(player.FindMidiTrackForInstrumentName("Kazoo", 0, false) == -1);
        CHECK(player.FindMidiTrackForInstrumentName("Kazoo", 0, true) == 1);
        CHECK_THROWS(player.SetInstrument(0, 4));
        player.setInstrumentByTrackName = false;
        // Stop sets the instruments anew, so with the names switched off the organ and the kit are
        // gone too.
        player.Stop();
        CHECK(player.instrumentTrack == std::vector{0, 0, 0, 0});
    }
    SUBCASE("notes") {
        using Counts = std::map<int, int>;
        CHECK(player.FindUsedNotesForTrack(1, 480, 1440) == Counts{{62, 1}, {64, 1}});
        // An end that lies before the start means that the search goes on to the end of the track.
        CHECK(player.FindUsedNotesForTrack(1, 2880, 50) == Counts{{71, 1}, {72, 1}});
        // By the MIDI standard a note-on with velocity 0 is a note-off, so this track has no
        // notes.
        CHECK(player.FindNoteRangeForTrack(3).IsEmpty());
        player.startBar = player.endBar = 1;
        CHECK(player.FindNoteRangeForTrackByBarSelection(1).ToString() == "[60 - 72]");
        player.useBarSelection = true;
        CHECK(player.FindNoteRangeForTrackByBarSelection(1).ToString() == "[67 - 72]");

        const auto sounding = player.FindMidiOnEventsBetweenTick(1, 480, -1);
        REQUIRE(sounding.size() == 1);
        CHECK(player.GetMidiEventForTrack(1, player.FindMidiEventIndexInTrack(sounding[0], 1))->data1 == 62);
        CHECK(player.FindMidiOnEventsBetweenTick(1, 480, 960).empty());
        CHECK_FALSE(player.GetMidiEventForTrack(4, 0));
    }
    SUBCASE("which are muted") {
        // Numbers without a track, such as 7 and -1, are passed over. The choice outlasts a jump
        // and a stop, and only loading a song clears it.
        player.UnMuteOnlyTracks({2, 7, -1}, true);
        CHECK(player.muteTrack == std::vector{true, true, false, true});
        player.SetBarFromTicks(480, false, false);
        CHECK(player.muteTrack == std::vector{true, true, false, true});
        player.Stop();
        CHECK(player.muteTrack == std::vector{true, true, false, true});
        band.load(song);
        CHECK(player.muteTrack == std::vector{false, false, false, false});
    }
    SUBCASE("and makes them longer") {
        CHECK_FALSE(player.KelvaroIncreaseTotalTime(-1));
        CHECK_FALSE(player.KelvaroIncreaseTotalTime(0));
        CHECK(player.KelvaroIncreaseTotalTime(2));
        CHECK(player.duration() == 6);
        CHECK(player.barCount() == 3);
        CHECK(player.state() == MidiSeqStates::Finished);
    }
}
