/*
 * Checks the grid on which tunes are laid out, and a tune's way into a MIDI file and back. Small
 * cases fix the rules for one channel: where a dropped rhythm lands, what it pushes out, and when
 * a pitch or a sharp holds. Others write a tune with writeTune, read it with importMidiEvents, and
 * compare slots or raw bytes. Random tunes go the same way but are compared by when their notes
 * begin and end, because gaps come back as rests and the slots then differ.
 */
#include <doctest/doctest.h>

#include <cmath>
#include <random>

#include "creation/machine/MachineNotation.h"
#include "creation/machine/tune/TuneFile.h"
#include "engine/midi/MidiFile.h"

using namespace engine;
using namespace Kelvaro;
using namespace Kelvaro::Machine;

namespace {

// takeRhythm may begin the note on an earlier slot, and returns that slot. Pitch and sharp have to
// go there, in this order, since a new pitch takes a sharp away.
void put(Channel& channel, int index, Rhythm rhythm, int noteValue, bool isSharp = false) {
    index = channel.takeRhythm(index, rhythm);
    channel.takePitch(index, noteValue);
    if (isSharp) channel.takeSharp(index);
}

constexpr Voicings voicings{{{0, 60}, {12, 60}, {42, 48}, {73, 72}}};

/// Begin and end in milliseconds, key and channel of each note.
std::vector<std::array<long, 4>> notesIn(const std::string& bytes) {
    std::vector<std::array<long, 4>> notes;
    const MidiFile file = MidiFile::read(bytes);
    // Counts on the tempo being the third event of the first track. With 750,000 microseconds and
    // 480 ticks to a quarter, a tick lasts 1.5625 ms.
    const double msPerTick = file.tracks[0].at(2).microsecondsPerQuarter() / 1000. / file.ticksPerQuarter;
    for (const MidiTrack& track : file.tracks)
        for (const MidiEvent& event : track)
            if (event.isNoteOn())
                notes.push_back({std::lround(double(event.absoluteTime) * msPerTick),
                                 std::lround(double(noteOffOf(track, event)->absoluteTime) * msPerTick),
                                 event.data1, event.channel});
    return notes;
}

/// As children make them: whatever comes to hand lands anywhere.
Tune randomTune(std::mt19937& chance) {
    const auto below = [&](int count) { return int(chance() % unsigned(count)); };
    // The whole note has to stay last: the draw below takes the first timeSignature + 1 of these,
    // so in 3/4 time it is left out, as it wouldn't fit a bar.
    const Rhythm rhythms[]{twoEighths, quarterNote, halfNote, silence, wholeNote};
    Tune tune{.timeSignature = 3 + below(2)};
    for (int drops = 1 + below(60); drops > 0;) {
        const int index = below(slotCount);
        // A hidden slot doesn't count as a drop; another index is drawn instead.
        if (!tune.isShown(index)) continue;
        --drops;
        Channel& channel = tune.channels[below(channelCount)];
        channel.takeRhythm(index, rhythms[below(tune.timeSignature + 1)], tune.timeSignature);
        if (below(2)) channel.takePitch(index, std::array{0, 2, 4, 5, 7, 9, 11}[below(7)]);
        if (below(4) == 0) channel.takeSharp(index);
    }
    // An empty tune can't be read back, import throws on it, so the first slot gets a pitch.
    tune.channels[0].takePitch(0, 0);
    return tune;
}

}  // namespace

TEST_CASE("any tune sounds the same when it is played, and when it is loaded again") {
    constexpr int tempo = 41;
    constexpr Writing heard{.tempo = tempo, .closesPages = true, .hasClaps = true};
    // The seed is fixed, so each run tries the same 300 tunes and a failure can be repeated.
    std::mt19937 chance(1);
    for (int i = 0; i < 300; ++i) {
        const Tune tune = randomTune(chance);
        const ReadTune read = importMidiEvents(writeTune(tune, voicings, {.tempo = tempo}), 0, voicings);
        REQUIRE(read.tempo == tempo);
        // Both tunes are written in the same manner, with pages closed and claps sounding, so a
        // difference can only come from the way through the file.
        REQUIRE(notesIn(writeTune(read.tune, voicings, heard)) == notesIn(writeTune(tune, voicings, heard)));
        for (int channel = 0; channel < channelCount; ++channel) {
            int eighths = 0;
            for (const LearningCardNote& note : learningCardNotes(tune, channel)) {
                // Counted in eighths, a 4/4 bar has 8. A quarter that begins at 6 ends within bar
                // 0, as (6 + 2 - 1) / 8 is 0; a half note there would give 9 / 8 = 1 and fail.
                const int bar = 2 * tune.timeSignature, length = 8 / int(note.noteSize);
                REQUIRE(eighths / bar == (eighths + length - 1) / bar);  // none goes over a bar line
                eighths += length;
            }
        }
    }
}

TEST_CASE("in 3/4 time a bar is a group, and no silence comes between two pages") {
    Tune waltz{.timeSignature = 3};
    Channel& channel = waltz.channels[0];
    // Slot 3 opens the second group of three, so the half note stays there; in groups of four it
    // would begin at 2. Slot 8 closes its group, so that one moves back to 7.
    CHECK(channel.takeRhythm(3, halfNote, 3) == 3);
    CHECK(channel.takeRhythm(8, halfNote, 3) == 7);
    channel.takePitch(3, 0);
    channel.takePitch(slotsPerPage, 4);
    // A quarter lasts 750 ms here. The second page begins after 16 quarters while the hidden slots
    // of the first still take up time, and after 12 once pages are closed.
    CHECK(notesIn(writeTune(waltz, voicings)).back()[0] == 16 * 750);
    CHECK(notesIn(writeTune(waltz, voicings, {.closesPages = true})).back()[0] == 12 * 750);
}

TEST_CASE("long notes stay within their group of four, and give way to what is dropped on them") {
    Channel channel;
    // doctest runs the case from its top for each subcase, so each finds this half note anew on
    // slots 1 and 2.
    put(channel, 1, halfNote, 4);
    CHECK(channel.controllerOf(2) == 1);

    SUBCASE("a rhythm on a covered slot goes to the note's start, which keeps its pitch") {
        CHECK(channel.takeRhythm(2, twoEighths) == 1);
        CHECK(channel[1] == Slot{twoEighths, true, 4});
        CHECK_FALSE(channel.isCovered(2));
    }
    SUBCASE("a half note on the last slot begins earlier, and takes the place of the one that was there") {
        // The half note needs slots 2 and 3. Slot 2 belonged to the note on 1, which therefore
        // goes as a whole, and slot 4 in the next group stays free.
        CHECK(channel.takeRhythm(3, halfNote) == 2);
        CHECK(channel[1] == Slot{});
        CHECK(channel.controllerOf(3) == 2);
        CHECK_FALSE(channel.isCovered(4));
    }
    SUBCASE("a whole note empties its group") {
        CHECK(channel.takeRhythm(3, wholeNote) == 0);
        CHECK(channel[1] == Slot{});
        CHECK(channel.length() == 4);
    }
    SUBCASE("the eraser frees what was covered") {
        // Slot 2 is merely covered. Clearing it takes away the note that begins on 1, and nothing
        // is left.
        channel.clear(2);
        CHECK(channel == Channel());
    }
}

TEST_CASE("a sharp needs a pitch, a new colour takes it away, and a rest has neither") {
    Channel channel;
    channel.takeSharp(0);
    CHECK(channel[0] == Slot{});
    // Where a sharp does nothing on an empty slot, a pitch makes a quarter note.
    channel.takePitch(1, 4);
    CHECK(channel[1] == Slot{quarterNote, true, 4});
    put(channel, 0, quarterNote, 5, true);
    CHECK(channel[0].semitones() == 6);
    channel.takePitch(0, 7);
    // 7 and not 8: the sharp of the note before is not carried over.
    CHECK(channel[0].semitones() == 7);
    channel.takeRhythm(0, silence);
    CHECK(channel[0] == Slot{silence});
}

TEST_CASE("a song of one note is written byte for byte as stored songs are") {
    using namespace std::string_literals;
    Tune tune;
    put(tune.channels[0], 0, quarterNote, 0);
    // The s suffix keeps the zero bytes, at the first of which a plain C string would end. The
    // instrument's name needs a literal of its own, because A and c are hex digits and \x12 would
    // swallow them.
    const std::string expected =
        "MThd\0\0\0\6\0\1\0\5\x01\xE0"
        "MTrk\0\0\0\x1A\0\xFF\x58\4\4\2\x18\x08\0\xFF\x59\2\0\0\0\xFF\x51\3\x0B\x71\xB0\x87\x68\xFF\x2F\0"
        "MTrk\0\0\0\x23\0\xFF\4\x12"
        "AcousticGrandPiano\0\x90\x3C\x3C\x83\x60\x80\x3C\0\0\xFF\x2F\0"s;
    // Just the beginning is compared; what follows the first channel's track is left open.
    CHECK(writeTune(tune, {}).substr(0, expected.size()) == expected);
}

TEST_CASE("a tune comes back from its file as it was, claps too, with rests in its gaps") {
    Tune tune{.timeSignature = 3};
    put(tune.channels[0], 0, quarterNote, 2);
    put(tune.channels[0], 1, quarterNote, 11, true);
    put(tune.channels[1], 16 + 5, twoEighths, 5, true);
    put(tune.channels[2], 0, halfNote, 9);
    put(tune.channels[3], 0, quarterNote, 4);
    tune.channels[3].takeRhythm(1, twoEighths);
    tune.channels[3].takeRhythm(2, silence);
    tune.channels[3].takeRhythm(4, halfNote);
    tune.channels[3].takeRhythm(9, halfNote);

    // The file is written before the rests are put into the tune below, so the rests in what is
    // read can only come from the reader.
    const ReadTune read = importMidiEvents(writeTune(tune, voicings));
    for (int index = 0; index < 16 + 5; ++index)
        if (tune.isShown(index)) tune.channels[1].takeRhythm(index, silence);
    // The half notes on 4 and 9 cover 5 and 10, which leaves these four slots as gaps. After the
    // last note no rests are expected.
    for (int index : {3, 6, 7, 8}) tune.channels[3].takeRhythm(index, silence);
    CHECK(read.tune == tune);
    CHECK(read.programs[2] == 42);
}

TEST_CASE("in an older file, which doesn't tell claps from rests, a channel of nothing else is clapped") {
    // Note-offs without a note-on. At 480 ticks to a quarter, 240 lies in slot 0 and 1680, three
    // and a half quarters, in slot 3.
    const MidiTrack track{MidiEvent::noteOff(240, 1, 0), MidiEvent::noteOff(3 * 480 + 240, 1, 0)};
    const Channel channel = importMidiEvents(MidiFile{480, {{}, track}}.write()).tune.channels[0];
    CHECK(channel[0].isClapped());
    CHECK(channel[3].isClapped());
    CHECK(channel[1] == Slot{silence});
}

TEST_CASE("of another program's song the grid takes what it has room for") {
    // With 96 ticks to a quarter: two notes at once, then one of six quarters from slot 3, then
    // one that begins 64 quarters in.
    const MidiTrack track{MidiEvent::noteOn(0, 1, 61, 90),       MidiEvent::noteOn(0, 1, 65, 90),
                          MidiEvent::noteOff(96, 1, 61),         MidiEvent::noteOff(96, 1, 65),
                          MidiEvent::noteOn(3 * 96, 1, 67, 90),  MidiEvent::noteOff(9 * 96, 1, 67),
                          MidiEvent::noteOn(64 * 96, 1, 60, 90), MidiEvent::noteOff(65 * 96, 1, 60)};
    // The 2 is the channel where filling begins, so channel 1 stays empty. Of the two notes at
    // once 61 is kept, as pitch 0 with a sharp; the long one shrinks to a quarter, and the last
    // one finds no slot, which leaves a length of 4.
    const Tune tune = importMidiEvents(MidiFile{96, {{}, track, track, track}}.write(), 2).tune;
    CHECK(tune.channels[1].length() == 0);
    CHECK(tune.channels[2][0] == Slot{quarterNote, true, 0, 1});
    CHECK(tune.channels[2][3] == Slot{quarterNote, true, 7});
    CHECK(tune.channels[3].length() == 4);

    CHECK_THROWS_AS(importMidiEvents("no song"), MidiError);
    CHECK_THROWS_AS(importMidiEvents(writeTune({}, {})), MidiError);
}

TEST_CASE("a channel is written down in whole bars") {
    using Note = LearningCardNote;
    Tune tune;
    put(tune.channels[1], 0, twoEighths, 5, true);
    put(tune.channels[1], 1, halfNote, 7);
    tune.channels[1].takeRhythm(3, silence);
    put(tune.channels[1], 4, quarterNote, 0);

    // Two eighths, a half note, a rest, a quarter and three rests that fill the second bar make 8
    // notes, or 16 eighths.
    const std::vector<Note> notes = learningCardNotes(tune, 1);
    REQUIRE(notes.size() == 8);
    CHECK(notes[0].beamType == Note::BeamType::Beam_Start);
    CHECK(notes[1].beamType == Note::BeamType::Beam_End);
    CHECK(notes[1].midiNote() == 66);
    CHECK(notes[2].noteSize == Note::NoteSize::Half);
    CHECK(notes[3].IsRest());
    CHECK(notes[7].IsRest());
}
