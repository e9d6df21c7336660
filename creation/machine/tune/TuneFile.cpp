#include "creation/machine/tune/TuneFile.h"

#include <algorithm>
#include <cmath>

#include "engine/midi/GeneralMidi.h"
#include "engine/midi/MidiFile.h"

namespace Kelvaro::Machine {

using namespace engine;

namespace {

constexpr int octave = 12;
// At this tempo of the slider a quarter note lasts so long. Older files all say so, however fast they were.
constexpr int usualTempo = 60, usualMicrosecondsPerQuarter = 750'000;

// Writing

int microsecondsPerQuarter(std::optional<int> tempo) {
    constexpr int said = 1;  // tells it from what older files say
    return tempo ? usualMicrosecondsPerQuarter * usualTempo / *tempo | said : usualMicrosecondsPerQuarter;
}

MidiTrack conductorTrack(int timeSignature, std::optional<int> tempo) {
    constexpr int end = 1000;
    return {MidiEvent::timeSignature(0, timeSignature, 2), MidiEvent::keySignature(0, 0, 0),
            MidiEvent::tempoChange(0, microsecondsPerQuarter(tempo)),
            MidiEvent::meta(end, MidiMeta::EndOfTrack)};
}

/// A rest or a clap, as the end of a note that never began: it sounds nothing, but the song lasts until
/// there. How fast that key comes up tells for how many eighths one is clapped, 0 for a rest.
MidiEvent unpitched(const Slot& slot, int start, int number) {
    MidiEvent mark = MidiEvent::noteOff(start + PPQN / 2, number, 0);
    if (slot.isClapped()) mark.data2 = int(2 * slot.rhythm.noteLengthInRefToQuarterNote);
    return mark;
}

MidiTrack trackOf(const Tune& tune, int number, const Voicing& voicing, const Writing& how) {
    constexpr int percussion = percussionChannel + 1, handClap = 39;
    const std::string instrument(GeneralMidi::programName(voicing.program));
    MidiTrack track{MidiEvent::meta(0, MidiMeta::InstrumentName, instrument)};
    for (int index = 0; index < slotCount; ++index) {
        const Slot& slot = tune.channels[number - 1][index];
        const int slotStart = PPQN * (how.closesPages ? tune.quartersBefore(index) : index);
        const bool claps = how.hasClaps && slot.isClapped();
        if (!slot.noteValueSet && !claps) {
            if (slot.hasBeats()) track.push_back(unpitched(slot, slotStart, number));
            continue;
        }
        const int note = claps ? handClap : slot.semitones() + voicing.noteShift;
        const int channel = claps ? percussion : number;
        const int length = int(slot.rhythm.noteLengthInRefToQuarterNote * PPQN);
        for (int beat = 0; beat < slot.rhythm.noteBeats; ++beat) {
            const int start = slotStart + beat * length;
            track.push_back(MidiEvent::noteOn(start, channel, note, how.velocity));
            track.push_back(MidiEvent::noteOff(start + length, channel, note));
        }
    }
    return track;
}

// Reading

Rhythm rhythmNearest(double quarters, int room) {
    if (quarters <= 0.5) return twoEighths;
    if (quarters > 2 && room >= wholeNote.width()) return wholeNote;
    return quarters > 1.5 && room >= halfNote.width() ? halfNote : quarterNote;
}

/// The C from which a track's notes count. Where all are the C above the instrument's octave, they were
/// written as B sharps.
int lowestCOf(const MidiTrack& track, const Voicing& voicing) {
    int lowest = 127, highest = 0;
    for (const MidiEvent& event : track) {
        if (!event.isNoteOn()) continue;
        lowest = std::min(lowest, event.data1);
        highest = std::max(highest, event.data1);
    }
    const bool areBSharps = lowest == highest && lowest == voicing.noteShift + octave;
    return areBSharps ? voicing.noteShift : lowest - lowest % octave;
}

/// In quarter notes; none for whatever else.
std::optional<double> lengthOfClap(const MidiEvent& event) {
    constexpr std::array eighths{1, 2, 4, 8};
    const bool isClap = event.isNoteOff() && event.data1 == 0 && std::ranges::count(eighths, event.data2);
    return isClap ? std::optional(event.data2 / 2.) : std::nullopt;
}

void takeNote(Channel& channel, int index, int note, int lowestC) {
    constexpr std::array whiteKeyBelow{0, 0, 2, 2, 4, 5, 5, 7, 7, 9, 9, 11, 11};
    // B sharp is written as the C above the channel's octave, and mustn't come back an octave lower.
    const bool isBSharp = note == lowestC + octave;
    const int semitones = isBSharp ? octave : note % octave;
    channel.takePitch(index, whiteKeyBelow.at(semitones));
    if (whiteKeyBelow.at(semitones) != semitones) channel.takeSharp(index);
}

/// In 3/4 time a long note could once reach over the bar line, and does so in files from then.
int roomFor(const Tune& tune, int index) {
    return std::max(Channel::roomAt(index, tune.timeSignature),
                    std::min(Channel::roomAt(index, 4), halfNote.width()));
}

void readNotes(const MidiTrack& track, int ticksPerQuarter, const Tune& tune, int lowestC, Channel& channel) {
    for (const MidiEvent& event : track) {
        const MidiEvent* end = event.isNoteOn() ? noteOffOf(track, event) : nullptr;
        std::optional<double> quarters = lengthOfClap(event);
        if (end) quarters = double(end->absoluteTime - event.absoluteTime) / ticksPerQuarter;
        if (!quarters || event.absoluteTime / ticksPerQuarter >= slotCount) continue;
        const int index = int(event.absoluteTime / ticksPerQuarter);
        if (!tune.isShown(index) || channel[channel.controllerOf(index)].hasBeats()) continue;
        channel.setRhythm(index, rhythmNearest(*quarters, roomFor(tune, index)));
        if (end) takeNote(channel, index, event.data1, lowestC);
    }
}

void fillWithRests(const Tune& tune, Channel& channel) {
    for (int index = channel.length() - 1; index >= 0; --index)
        if (tune.isShown(index) && !channel[index].hasBeats() && !channel.isCovered(index))
            channel.takeRhythm(index, silence);
}

/// What is marked and has no length. It is a rest; but older files didn't tell a clap from one, and a channel
/// of nothing else was meant to be heard.
void readMarks(const MidiTrack& track, int ticksPerQuarter, const Tune& tune, Rhythm meaning,
               Channel& channel) {
    for (const MidiEvent& event : track) {
        const std::int64_t index = event.absoluteTime / ticksPerQuarter;
        if (!event.isNoteOff() || event.data1 != 0 || event.data2 != 0) continue;
        if (index >= slotCount || !tune.isShown(int(index))) continue;
        if (!channel[channel.controllerOf(int(index))].hasBeats()) channel.setRhythm(int(index), meaning);
    }
}

const MidiEvent* firstOf(const MidiTrack& track, MidiMeta type) {
    const auto found = std::ranges::find_if(track, [&](const MidiEvent& event) { return event.is(type); });
    return found == track.end() ? nullptr : &*found;
}

}  // namespace

std::string writeTune(const Tune& tune, const Voicings& voicings, const Writing& how) {
    MidiFile file{.ticksPerQuarter = PPQN, .tracks = {conductorTrack(tune.timeSignature, how.tempo)}};
    for (int i = 0; i < channelCount; ++i) file.tracks.push_back(trackOf(tune, i + 1, voicings[i], how));
    return file.write();
}

ReadTune readTune(std::string_view bytes, int firstChannel, const Voicings& voicings) {
    const MidiFile file = MidiFile::read(bytes);
    if (file.tracks.size() < 2) throw MidiError("it has no track beside the conductor's");
    ReadTune read;
    const MidiEvent* time = firstOf(file.tracks[0], MidiMeta::TimeSignature);
    if (time && time->numerator() == 3) read.tune.timeSignature = 3;
    const MidiEvent* tempo = firstOf(file.tracks[0], MidiMeta::Tempo);
    const int length = tempo ? tempo->microsecondsPerQuarter() : 0;
    if (length > 0 && length != usualMicrosecondsPerQuarter)
        read.tempo = int(std::lrint(double(usualTempo) * usualMicrosecondsPerQuarter / length));
    const int count = std::min(int(file.tracks.size()) - 1, channelCount - firstChannel);
    for (int i = 0; i < count; ++i) {
        const MidiTrack& track = file.tracks[i + 1];
        Channel& channel = read.tune.channels.at(firstChannel + i);
        const int lowestC = lowestCOf(track, voicings.at(firstChannel + i));
        readNotes(track, file.ticksPerQuarter, read.tune, lowestC, channel);
        if (read.tempo || !channel.length())
            readMarks(track, file.ticksPerQuarter, read.tune, read.tempo ? silence : quarterNote, channel);
        if (const MidiEvent* name = firstOf(track, MidiMeta::InstrumentName))
            read.programs.at(firstChannel + i) = GeneralMidi::findProgram(name->text);
    }
    if (!read.tune.hasBeats()) throw MidiError("it has no notes");
    return read;
}

ReadTune importMidiEvents(std::string_view bytes, int firstChannel, const Voicings& voicings) {
    ReadTune read = readTune(bytes, firstChannel, voicings);
    for (Channel& channel : read.tune.channels) fillWithRests(read.tune, channel);
    return read;
}

}  // namespace Kelvaro::Machine
