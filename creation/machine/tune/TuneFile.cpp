#include "creation/machine/tune/TuneFile.h"

#include <algorithm>

#include "engine/midi/GeneralMidi.h"
#include "engine/midi/MidiFile.h"

namespace Kelvaro::Machine {

using namespace engine;

namespace {

constexpr int writtenVelocity = 60, octave = 12;

// Writing

MidiTrack conductorTrack(int timeSignature) {
    constexpr int microsecondsPerQuarter = 750'000, end = 1000;
    return {MidiEvent::timeSignature(0, timeSignature, 2), MidiEvent::keySignature(0, 0, 0),
            MidiEvent::tempoChange(0, microsecondsPerQuarter), MidiEvent::meta(end, MidiMeta::EndOfTrack)};
}

/// A rest or a clap, as the end of a note that never began: it sounds nothing, but the song lasts until
/// there. How fast that key comes up tells for how many eighths one is clapped, 0 for a rest.
MidiEvent unpitched(const Slot& slot, int index, int number) {
    MidiEvent mark = MidiEvent::noteOff(index * PPQN + PPQN / 2, number, 0);
    if (slot.isClapped()) mark.data2 = int(2 * slot.rhythm.noteLengthInRefToQuarterNote);
    return mark;
}

MidiTrack trackOf(const Channel& channel, int number, const Voicing& voicing) {
    const std::string instrument(GeneralMidi::programName(voicing.program));
    MidiTrack track{MidiEvent::meta(0, MidiMeta::InstrumentName, instrument)};
    for (int index = 0; index < slotCount; ++index) {
        const Slot& slot = channel[index];
        if (!slot.noteValueSet) {
            if (slot.hasBeats()) track.push_back(unpitched(slot, index, number));
            continue;
        }
        const int note = slot.semitones() + voicing.noteShift;
        const int length = int(slot.rhythm.noteLengthInRefToQuarterNote * PPQN);
        for (int beat = 0; beat < slot.rhythm.noteBeats; ++beat) {
            const int start = index * PPQN + beat * length;
            track.push_back(MidiEvent::noteOn(start, number, note, writtenVelocity));
            track.push_back(MidiEvent::noteOff(start + length, number, note));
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

int lowestNoteOf(const MidiTrack& track) {
    int lowest = 127;
    for (const MidiEvent& event : track)
        if (event.isNoteOn()) lowest = std::min(lowest, event.data1);
    return lowest;
}

/// In quarter notes; none for whatever else.
std::optional<double> lengthOfClap(const MidiEvent& event) {
    constexpr std::array eighths{1, 2, 4, 8};
    const bool isClap = event.isNoteOff() && event.data1 == 0 && std::ranges::count(eighths, event.data2);
    return isClap ? std::optional(event.data2 / 2.) : std::nullopt;
}

void takeNote(Channel& channel, int index, int note, int lowestNote) {
    constexpr std::array whiteKeyBelow{0, 0, 2, 2, 4, 5, 5, 7, 7, 9, 9, 11, 11};
    // B sharp is written as the C above the channel's octave, and mustn't come back an octave lower.
    const bool isBSharp = note == lowestNote - lowestNote % octave + octave;
    const int semitones = isBSharp ? octave : note % octave;
    channel.takePitch(index, whiteKeyBelow.at(semitones));
    if (whiteKeyBelow.at(semitones) != semitones) channel.takeSharp(index);
}

void readNotes(const MidiTrack& track, int ticksPerQuarter, const Tune& tune, Channel& channel) {
    const int lowestNote = lowestNoteOf(track);
    for (const MidiEvent& event : track) {
        const MidiEvent* end = event.isNoteOn() ? noteOffOf(track, event) : nullptr;
        std::optional<double> quarters = lengthOfClap(event);
        if (end) quarters = double(end->absoluteTime - event.absoluteTime) / ticksPerQuarter;
        if (!quarters || event.absoluteTime / ticksPerQuarter >= slotCount) continue;
        const int index = int(event.absoluteTime / ticksPerQuarter);
        if (!tune.isShown(index) || channel[channel.controllerOf(index)].hasBeats()) continue;
        channel.takeRhythm(index, rhythmNearest(*quarters, Channel::roomAt(index)));
        if (end) takeNote(channel, index, event.data1, lowestNote);
    }
}

void fillWithRests(const Tune& tune, Channel& channel) {
    for (int index = channel.length() - 1; index >= 0; --index)
        if (tune.isShown(index) && !channel[index].hasBeats() && !channel.isCovered(index))
            channel.takeRhythm(index, silence);
}

/// Older files don't tell a clap from a rest. A channel of nothing else was meant to be heard, though.
void readUnpitched(const MidiTrack& track, int ticksPerQuarter, const Tune& tune, Channel& channel) {
    for (const MidiEvent& event : track) {
        const std::int64_t index = event.absoluteTime / ticksPerQuarter;
        if (event.isNoteOff() && event.data1 == 0 && index < slotCount && tune.isShown(int(index)))
            channel.takeRhythm(int(index), quarterNote);
    }
}

const MidiEvent* firstOf(const MidiTrack& track, MidiMeta type) {
    const auto found = std::ranges::find_if(track, [&](const MidiEvent& event) { return event.is(type); });
    return found == track.end() ? nullptr : &*found;
}

}  // namespace

std::string writeTune(const Tune& tune, const std::array<Voicing, channelCount>& voicings) {
    MidiFile file{.ticksPerQuarter = PPQN, .tracks = {conductorTrack(tune.timeSignature)}};
    for (int i = 0; i < channelCount; ++i)
        file.tracks.push_back(trackOf(tune.channels[i], i + 1, voicings[i]));
    return file.write();
}

ReadTune importMidiEvents(std::string_view bytes, int firstChannel) {
    const MidiFile file = MidiFile::read(bytes);
    if (file.tracks.size() < 2) throw MidiError("it has no track beside the conductor's");
    ReadTune read;
    const MidiEvent* time = firstOf(file.tracks[0], MidiMeta::TimeSignature);
    if (time && time->numerator() == 3) read.tune.timeSignature = 3;
    const int count = std::min(int(file.tracks.size()) - 1, channelCount - firstChannel);
    for (int i = 0; i < count; ++i) {
        const MidiTrack& track = file.tracks[i + 1];
        Channel& channel = read.tune.channels.at(firstChannel + i);
        readNotes(track, file.ticksPerQuarter, read.tune, channel);
        if (!channel.length()) readUnpitched(track, file.ticksPerQuarter, read.tune, channel);
        fillWithRests(read.tune, channel);
        if (const MidiEvent* name = firstOf(track, MidiMeta::InstrumentName))
            read.programs.at(firstChannel + i) = GeneralMidi::findProgram(name->text);
    }
    if (!read.tune.hasBeats()) throw MidiError("it has no notes");
    return read;
}

}  // namespace Kelvaro::Machine
