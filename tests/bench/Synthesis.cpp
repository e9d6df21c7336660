#include "tests/bench/Synthesis.h"

#include "engine/midi/MidiSong.h"
#include "tests/bench/Measure.h"
#include "tests/engine/SongFeeder.h"
#include "tests/play.h"

using namespace engine;

namespace {

constexpr int seconds = 20;

/// Sixteen notes at every moment, each a quarter long, while those before them die away.
MidiFile busySong() {
    constexpr int programs[] = {0, 12, 24, 32, 40, 56, 71, 73};
    MidiFile song;
    const int quarter = song.ticksPerQuarter;
    for (int channel = 1; int program : programs) {
        MidiTrack& track = song.tracks.emplace_back();
        track.push_back({.command = MidiCommand::ProgramChange, .channel = channel, .data1 = program});
        for (int beat = 0; beat < 2 * seconds; ++beat)
            for (int note : {52 + channel + beat % 5, 64 + channel + beat % 7}) {
                track.push_back(MidiEvent::noteOn(beat * quarter, channel, note, 90));
                track.push_back(MidiEvent::noteOff((beat + 1) * quarter, channel, note));
            }
        ++channel;
    }
    return song;
}

/// Of the processor, from the sending of the messages to the mixer's samples.
double millisecondsASecond(const MidiFile& song) {
    SongFeeder feeder(song);
    tasks().finish();
    const double before = clockMilliseconds(CLOCK_THREAD_CPUTIME_ID);
    for (int frame = 0; frame < 60 * seconds; ++frame) {
        feeder.feed();
        audio().beginFrame(1 / 60.);
    }
    const double used = clockMilliseconds(CLOCK_THREAD_CPUTIME_ID) - before;
    midi().out.allSoundOff();
    return used / seconds;
}

}  // namespace

void measureSynthesis() {
    const Play play;
    audio().beginFrame(120);  // out of sight all sound is kept, and the room for that is made now
    const MidiFile band = MidiFile::read(MidiSong::load("songs/this-old-man.mid.bytes")->bytes());
    print("a second of a song for six instruments", millisecondsASecond(band), "ms", 15);
    print("a second of a busy song, 16 notes at all times", millisecondsASecond(busySong()), "ms", 15);
}
