#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/midi/ShortMessage.h"

namespace engine {

enum class MidiMeta : std::uint8_t {
    SequenceNumber = 0x00,
    Text = 0x01,
    Copyright = 0x02,
    TrackName = 0x03,
    InstrumentName = 0x04,
    Lyric = 0x05,
    Marker = 0x06,
    CuePoint = 0x07,
    ProgramName = 0x08,
    DeviceName = 0x09,
    EndOfTrack = 0x2F,
    Tempo = 0x51,
    TimeSignature = 0x58,
    KeySignature = 0x59,
};

/// One thing that happens in a track of a song.
struct MidiEvent {
    std::int64_t absoluteTime = 0;  // ticks from the song's start
    int deltaTime = 0;              // ticks since the track's event before
    MidiCommand command = MidiCommand::Meta;
    int channel = 1;  // 1 to 16 as musicians count, where ports count from 0
    int data1 = 0;    // note, controller or program
    int data2 = 0;    // velocity or value
    MidiMeta metaType = MidiMeta::Text;
    std::string text;       // of a text event; the raw bytes of any other meta or system event
    int noteOffIndex = -1;  // of a note on: where in its track the event stands that ends it, if any

    static MidiEvent noteOn(std::int64_t time, int channel, int note, int velocity);
    static MidiEvent noteOff(std::int64_t time, int channel, int note);
    static MidiEvent meta(std::int64_t time, MidiMeta type, std::string text = {});
    static MidiEvent tempoChange(std::int64_t time, int microsecondsPerQuarter);
    /// The denominator is 2 to the power of `denominatorExponent`.
    static MidiEvent timeSignature(std::int64_t time, int numerator, int denominatorExponent);
    static MidiEvent keySignature(std::int64_t time, int sharpsFlats, int majorMinor);

    /// As it goes through a port.
    ShortMessage message() const { return {command, channel - 1, data1, data2}; }
    /// With a velocity of 0 it is a note off, though its command stays as the file has it.
    bool isNoteOn() const { return message().isNoteOn(); }
    bool isNoteOff() const { return message().isNoteOff(); }
    bool is(MidiMeta type) const { return command == MidiCommand::Meta && metaType == type; }
    /// A name, lyric, marker or other meta event with words in `text`.
    bool isText() const {
        return command == MidiCommand::Meta && metaType >= MidiMeta::Text && metaType <= MidiMeta::DeviceName;
    }

    // Of a tempo event.
    int microsecondsPerQuarter() const { return byte(0) << 16 | byte(1) << 8 | byte(2); }
    /// Quarter notes a minute.
    double tempo() const { return 60'000'000. / microsecondsPerQuarter(); }

    // Of a time signature.
    int numerator() const { return byte(0); }
    int denominatorExponent() const { return byte(1); }

    // Of a key signature: sharps, or flats below 0; and 1 for a minor key.
    int sharpsFlats() const { return std::int8_t(byte(0)); }
    int majorMinor() const { return byte(1); }

    bool operator==(const MidiEvent&) const = default;

private:
    int byte(std::size_t index) const { return index < text.size() ? std::uint8_t(text[index]) : 0; }
};

/// Events in the order of their time.
using MidiTrack = std::vector<MidiEvent>;

/// The event of `track` that ends the note, or none.
inline const MidiEvent* noteOffOf(const MidiTrack& track, const MidiEvent& noteOn) {
    return noteOn.noteOffIndex < 0 ? nullptr : &track[std::size_t(noteOn.noteOffIndex)];
}

}  // namespace engine
