/*
 * Feeds hand-made MIDI bytes to the reader and compares the events, lengths and error texts that
 * come out, then writes events back into bytes and looks up instrument names. The helpers turn
 * hexadecimal text into bytes and wrap them in chunks, which the tests join with + into a whole
 * file. The last two tests read songs that come with the program instead.
 */
#include "engine/midi/MidiFile.h"

#include <set>
#include <span>
#include <sstream>

#include "engine/midi/GeneralMidi.h"
#include "engine/midi/MidiSong.h"
#include "tests/Stage.h"

using namespace engine;

namespace {

std::string fromHex(const std::string& hex) {
    std::string bytes;
    std::istringstream words(hex);
    for (int byte; words >> std::hex >> byte;) bytes += char(byte);
    return bytes;
}

// The default is format 1, one track and 0x01E0 = 480 ticks to a quarter note, two bytes each with
// the high one first.
std::string header(const std::string& formatCountAndDivision = "00 01  00 01  01 E0") {
    return "MThd" + fromHex("00 00 00 06 " + formatCountAndDivision);
}

// The length has one byte behind three zeros, so the events may take up 255 bytes at most. No end
// of track is added here.
std::string track(const std::string& hex) {
    const std::string events = fromHex(hex);
    return "MTrk" + fromHex("00 00 00") + char(events.size()) + events;
}

int noteCount(const MidiTrack& events) { return int(std::ranges::count_if(events, &MidiEvent::isNoteOn)); }

int noteCount(const MidiFile& song) {
    int count = 0;
    for (const MidiTrack& events : song.tracks) count += noteCount(events);
    return count;
}

class SongHolder : public Component {
public:
    std::shared_ptr<MidiSong> song;
    FIELDS(song)
};
REGISTER(SongHolder);

}  // namespace

TEST_CASE("a MIDI file is read into events with their times, and notes know their ends") {
    // Times come in groups of seven bits: 83 60 is 3 * 128 + 96 = 480 ticks. The event there has
    // no status byte and takes over 92, and so does "10 3C 00", although two meta events stand in
    // between.
    const MidiFile song = MidiFile::read(header() + track(R"(
        00 FF 58 04 06 03 18 08    00 FF 59 02 FE 01    00 F0 02 7E F7    00 C2 28
        00 92 3C 40    83 60 3C 50
        00 FF 05 02 6C 61    00 FF 51 03 0F 42 40
        10 3C 00    10 91 3C 40    10 82 3C 00    83 30 FF 2F 00)"));
    CHECK(song.ticksPerQuarter == 480);
    const MidiTrack& events = song.tracks.at(0);
    REQUIRE(events.size() == 12);
    CHECK(events[0].numerator() == 6);
    CHECK(events[0].denominatorExponent() == 3);
    CHECK(events[1].sharpsFlats() == -2);
    CHECK(events[1].majorMinor() == 1);
    CHECK(events[3].message() == ShortMessage{MidiCommand::ProgramChange, 2, 40});
    // Events count channels from 1, short messages from 0: status 92 is channel 3 here but 2 in
    // the message above.
    CHECK(events[5].channel == 3);
    CHECK(events[5].absoluteTime == 480);
    CHECK(events[6].isText());
    CHECK(events[6].text == "la");
    CHECK(events[7].tempo() == 60);
    CHECK(events[8].isNoteOff());
    CHECK(events[8].deltaTime == 16);
    // Two notes on one key overlap, and the first to start is the first to end. Event 8 is a note
    // on with velocity 0, which counts as a note off.
    CHECK(events[4].noteOffIndex == 8);
    CHECK(events[5].noteOffIndex == 10);
    CHECK_FALSE(noteOffOf(events, events[9]));  // on another channel
    // The first 480 ticks run at the default 120 quarters a minute and take 0.5 seconds; after the
    // tempo event the other 480 take one second.
    CHECK(song.seconds() == doctest::Approx(0.5 + 1));
}

TEST_CASE("a broken MIDI file gives what is there") {
    // A note on, and its note off 0x60 = 96 ticks later. Without a tempo that lasts 96 / 480 * 0.5
    // = 0.1 seconds.
    const std::string note = "00 90 3C 40  60 80 3C 00  ";
    const struct {
        const char* what;
        std::string bytes;
        int notes;
    } cases[] = {
        {"no tempo, no end", header() + track(note), 1},
        {"more tracks promised than there are", header("00 01  FF FF  01 E0") + track(note), 1},
        {"a track longer than the file", header() + "MTrk" + fromHex("FF FF FF FF " + note), 1},
        {"a text longer than its track", header() + track(note + "00 FF 01 FF FF FF 7F 61") + track(note), 2},
        {"a time that doesn't end", header() + track(note + "FF FF FF FF FF 00" + " 90 3C 40"), 1},
        {"data before any command", header() + track("00 3C 40") + track(note), 1},
        {"a command where data belongs", header() + track(note + "00 90 3C 90 3C 40"), 1},
        {"an unknown chunk", header() + "Junk" + fromHex("00 00 00 01 00") + track(note), 1},
        {"a tempo of nothing, a bar of no beats",
         header() + track("00 FF 51 03 00 00 00  00 FF 58 04 00 02 18 08  00 FF 58 04 04 FF 18 08 " + note),
         1},
    };
    for (const auto& broken : cases) {
        INFO(std::string(broken.what));
        const MidiFile song = MidiFile::read(broken.bytes);
        CHECK(noteCount(song) == broken.notes);
        CHECK(song.seconds() == doctest::Approx(0.1));
        // The note on, the note off and an end of track, which the reader adds where it is absent.
        // So a half-read event, a tempo of 0 or an impossible bar leaves nothing behind.
        CHECK(song.tracks.back().size() == 3);
        CHECK(song.tracks.front().back().is(MidiMeta::EndOfTrack));
    }
}

TEST_CASE("what can't be played as a song is an error") {
    // The two long songs differ: one has 268435455 ticks but, at a microsecond a quarter, lasts
    // about 0.56 seconds; the other has 1048576 ticks and lasts about ten hours.
    const std::pair<std::string, const char*> cases[] = {
        {"", "it is no MIDI file"},
        {"<html>not found</html>", "it is no MIDI file"},
        {header().substr(0, 11), "it is cut short"},
        {header("00 02  00 01  01 E0"), "it holds a collection of songs, not one"},
        {header("00 01  00 01  00 00"), "its time isn't counted in quarter notes"},
        {header("00 01  00 01  E7 28"), "its time isn't counted in quarter notes"},
        {header() + track("00 FF 51 03 00 00 01  FF FF FF 7F FF 2F 00"), "it is too long"},
        {header() + track("00 FF 51 03 FF FF FF  C0 80 00 FF 2F 00"), "it is too long"},
    };
    for (const auto& wrong : cases)
        CHECK_THROWS_WITH_AS(MidiFile::read(wrong.first), wrong.second, MidiError);
}

TEST_CASE("a song is written by time, meta events first, each event with its status") {
    MidiFile song;
    // The second track is out of order. Writing sorts it by time, puts the name before the note of
    // the same tick and moves the end from tick 0 behind the last event, at 240. Velocity 150
    // becomes 127, the most that seven bits hold, and the empty track still gets an end.
    song.tracks = {
        {MidiEvent::timeSignature(0, 3, 2), MidiEvent::keySignature(0, 0, 0),
         MidiEvent::tempoChange(0, 750'000), MidiEvent::meta(1000, MidiMeta::EndOfTrack)},
        {MidiEvent::meta(0, MidiMeta::EndOfTrack), MidiEvent::noteOff(240, 10, 38),
         MidiEvent::noteOn(0, 10, 36, 150), MidiEvent::noteOff(120, 10, 36),
         MidiEvent::noteOn(120, 10, 38, 90), MidiEvent::meta(0, MidiMeta::InstrumentName, "Drums")},
        {}};
    CHECK(song.write() ==
          header("00 01  00 03  01 E0") +
              track("00 FF 58 04 03 02 18 08  00 FF 59 02 00 00  00 FF 51 03 0B 71 B0  87 68 FF 2F 00") +
              track("00 FF 04 05 44 72 75 6D 73  00 99 24 7F  78 89 24 00  00 99 26 5A  78 89 26 00  00 FF "
                    "2F 00") +
              track("00 FF 2F 00"));
}

TEST_CASE("programs are found by their exact names, and each has one name") {
    using namespace GeneralMidi;
    // An empty optional means an unknown name, whereas "None" is known and gives noProgram.
    // Several names may lead to one number: "SteelDrums" finds 114, whose own name is "Drums".
    const std::pair<const char*, std::optional<int>> cases[] = {
        {"Violin", 40},      {"Gunshot", 127}, {"SteelDrums", 114}, {"AcousticPiano", 0}, {"Percussion", 128},
        {"None", noProgram}, {"73", 73},       {"violin", {}},      {"7a", {}},           {"", {}}};
    for (const auto& known : cases) CHECK_MESSAGE(findProgram(known.first) == known.second, known.first);
    for (int program = 0; program <= percussionKit; ++program)
        CHECK(findProgram(programName(program)) == program);
    CHECK(programName(0) == "AcousticGrandPiano");
    CHECK(programName(114) == "Drums");
    CHECK(programName(128) == "Standard");
    CHECK(programName(129).empty());
}

TEST_CASE("a field names a packaged song, and cut short at any byte it gives no more than was there") {
    Stage stage(R"([{"name": "a", "SongHolder": {"song": "songs/happy-birthday.mid.bytes"}}])");
    const MidiSong& song = *stage.the<SongHolder>().song;
    CHECK(song.name() == "happy-birthday");
    CHECK_THROWS(stage.open(R"([{"name": "a", "SongHolder": {"song": "songs/none.mid.bytes"}}])"));

    const std::string bytes = song.bytes();
    int notes = 0;
    // Starts right behind the 14 bytes of the header, as a shorter file is refused. One more byte
    // completes one note at most and mustn't lose an earlier one.
    for (std::size_t length = header().size(); length <= bytes.size(); ++length) {
        const int more = noteCount(MidiFile::read(bytes.substr(0, length))) - notes;
        REQUIRE((more == 0 || more == 1));
        notes += more;
    }
    CHECK(notes > 25);
}

TEST_CASE("every packaged song is built as players and musicians expect it") {
    Stage stage;
    int songs = 0;
    for (const auto& file : std::filesystem::directory_iterator(assets().folder() / "songs")) {
        if (file.path().extension() != ".bytes") continue;
        const std::string path = "songs/" + file.path().filename().string();
        INFO(path);
        const MidiFile song = MidiFile::read(MidiSong::load(path)->bytes());
        CHECK(song.ticksPerQuarter == 480);
        REQUIRE(song.tracks.size() >= 4);
        CHECK(noteCount(song.tracks[0]) == 0);
        for (const MidiTrack& events : std::span(song.tracks).subspan(1)) {
            CHECK(noteCount(events) > 10);
            CHECK(events[0].is(MidiMeta::InstrumentName));
            CHECK(GeneralMidi::findProgram(events[0].text));
            // Filled for the whole track before the lyrics are checked, because a lyric may stand
            // in the list before the note that starts at the same time.
            std::set<std::int64_t> starts;
            for (const MidiEvent& event : events) {
                if (!event.isNoteOn()) continue;
                REQUIRE(noteOffOf(events, event));
                starts.insert(event.absoluteTime);
            }
            for (const MidiEvent& event : events)
                if (event.is(MidiMeta::Lyric))
                    CHECK((event.absoluteTime > 0 && starts.contains(event.absoluteTime)));
        }
        ++songs;
    }
    CHECK(songs > 0);
}
