/*
 * Turns a performance into the tracks of a MIDI file. `createMidiCollection` comes first, as it
 * makes track 0 with the tempo event that each of the three adding functions rewrites to suit its
 * own scale of ticks. Give each of these a collection of its own: they can share track numbers,
 * and the last one sets the tempo for all. Scenes should have been through `bringIntoRange`, since
 * beats and speed are divisors and the lists are indexed by position.
 */
#include "creation/composer/records/PerformMidi.h"

#include <algorithm>
#include <cmath>

#include "courses/musicians/GameHelper.h"
#include "creation/composer/records/ClipNotes.h"
#include "engine/core/EnumNames.h"

using namespace engine;

namespace Kelvaro::PerformMidi {

namespace {

using Instrument = KelvaroCharacterInstruments;

constexpr int sixteenth = PPQN / 4;
constexpr int drumChannel = percussionChannel + 1;  // as files count

// Replaces whatever the track held. Growing the list may move the tracks, so finish with one
// reference before beginning the next track. Skipped numbers become empty tracks.
MidiTrack& beginTrack(MidiFile& collection, int trackNr, std::string_view sound) {
    if (std::ssize(collection.tracks) <= trackNr) collection.tracks.resize(trackNr + 1);
    return collection.tracks[trackNr] = {MidiEvent::meta(0, MidiMeta::InstrumentName, std::string(sound))};
}

/// Has the song last as long as the loop does, whose seconds count at tempo 1.
void setTempo(MidiFile& collection, const KelvaroUserPerformScene& scene, double secondsPerQuarter) {
    // Only changes tempo events that are there. One second a quarter at speed 2 gives 500000
    // microseconds.
    for (MidiEvent& event : collection.tracks.at(0))
        if (event.is(MidiMeta::Tempo))
            event = MidiEvent::tempoChange(0, int(std::lrint(1e6 * secondsPerQuarter / scene.speed)));
}

/// What can't be heard isn't written.
void addNote(MidiTrack& track, int tick, int length, int channel, int note, int velocity) {
    // This also drops empty drum boxes, whose note is 0. A volume of 150 is written as velocity
    // 127.
    if (note <= 0 || note > 127 || velocity <= 0) return;
    track.push_back(MidiEvent::noteOn(tick, channel, note, std::min(velocity, 127)));
    track.push_back(MidiEvent::noteOff(tick + length, channel, note));
}

void addDrums(MidiTrack& track, const KelvaroUserPerformScene& scene, int boxTicks, int velocity) {
    const int beats = scene.rhythmBeats;
    for (int index = 0; index < std::ssize(scene.rhythmNotes); ++index) {
        // The row doesn't matter for the time. With 8 beats a page has 48 entries, so index 59 is
        // on the second page in column 3: box 1 * 8 + 3 = 11.
        const int box = index / (Perform::drumRows * beats) * beats + index % beats;
        addNote(track, box * boxTicks, sixteenth, drumChannel, scene.rhythmNotes[index], velocity);
    }
}

/// How a clip's notes are written.
struct Writing {
    int ticksPerSecond, length;
    std::optional<int> velocity;  // none: each note's own
};

void addMusician(MidiFile& collection, const KelvaroUserPerformScene& scene, int position,
                 const Writing& how) {
    const KelvaroUserSoundClip& clip = scene.clips[position];
    if (clip.notes.empty() || scene.charactersInOrder[position] == Perform::nobody) return;
    const auto instrument = Instrument(scene.characterInstruments[position]);
    const std::string_view sound =
        clip.clipInstrument.empty() ? EnumNames<Instrument>::of(instrument) : clip.clipInstrument;
    MidiTrack& track = beginTrack(collection, position + 1, sound);
    const int channel = isPercussion(instrument) ? drumChannel : position + 1;
    // Other programs don't go by the track's name.
    if (!isPercussion(instrument))
        track.push_back({.command = MidiCommand::ProgramChange,
                         .channel = channel,
                         .data1 = Util::GameHelper::InstrumentToProgramEnum(instrument)});
    // Only beginnings are written, all with the same length, whatever the clip's endings say.
    // Notes beyond the last page are left out: with 2 pages, those from 1600 on.
    for (const KelvaroSoundClipNote& note : clip.notes)
        if (note.on && note.m != 0 && note.t < scene.pages * pageLength)
            addNote(track, note.t * how.ticksPerSecond / 100, how.length, channel,
                    heardNote(instrument, note.m), how.velocity.value_or(note.v));
}

}  // namespace

MidiFile createMidiCollection() {
    return {PPQN,
            {{MidiEvent::timeSignature(0, 4, 2), MidiEvent::keySignature(0, 0, 0),
              MidiEvent::tempoChange(0, 750'000), MidiEvent::meta(1000, MidiMeta::EndOfTrack)}}};
}

void AddNotesToEventCollectionPercussion(MidiFile& collection, const KelvaroUserPerformScene& scene) {
    addDrums(beginTrack(collection, 1, "Drums"), scene, sixteenth, 90);
    // Four boxes make a quarter. With 8 boxes on a page of 8 seconds, that is 4 seconds.
    setTempo(collection, scene, 4. * Perform::pageSeconds / scene.rhythmBeats);
}

void AddNotesToEventCollectionCharacters(MidiFile& collection, const KelvaroUserPerformScene& scene) {
    // A quarter stands for one second here, so a note at 150 falls on one and a half quarters.
    for (int position = 0; position < std::ssize(scene.clips); ++position)
        addMusician(collection, scene, position, {PPQN, sixteenth});
    setTempo(collection, scene, 1);
}

void AddNotesToEventCollectionFromSong(MidiFile& collection, const KelvaroUserPerformScene& scene) {
    const int step = PPQN / (scene.seqBeats / 4);
    // Rounded down to a whole number. The tempo below is worked out from the rounded value, so the
    // song keeps its duration: with a `PPQN` of 480 and 8 boxes, `step` is 240, the factor 9, and
    // a quarter 480 / 900 seconds.
    const int tickFactor = 4 * step / 100;  // ticks for each hundredth
    const int clipCount = int(scene.clips.size());
    for (int position = 0; position < clipCount; ++position)
        addMusician(collection, scene, position, {100 * tickFactor, step, scene.characterVolume[position]});
    addDrums(beginTrack(collection, clipCount + 1, "Drums"), scene,
             pageLength / scene.rhythmBeats * tickFactor, scene.characterVolume[Perform::drumVolume]);
    setTempo(collection, scene, PPQN / (100. * tickFactor));
}

}  // namespace Kelvaro::PerformMidi
