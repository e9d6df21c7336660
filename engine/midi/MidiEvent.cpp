/*
 * Builds single events with their absolute time set, leaving the delta time and the link to a note
 * off at their defaults. Tempo and signatures go through `meta` as raw bytes in `text`, laid out
 * as the getters of `MidiEvent` read them.
 */
#include "engine/midi/MidiEvent.h"

namespace engine {

MidiEvent MidiEvent::noteOn(std::int64_t time, int channel, int note, int velocity) {
    return {.absoluteTime = time,
            .command = MidiCommand::NoteOn,
            .channel = channel,
            .data1 = note,
            .data2 = velocity};
}

MidiEvent MidiEvent::noteOff(std::int64_t time, int channel, int note) {
    return {.absoluteTime = time, .command = MidiCommand::NoteOff, .channel = channel, .data1 = note};
}

MidiEvent MidiEvent::meta(std::int64_t time, MidiMeta type, std::string text) {
    return {.absoluteTime = time, .metaType = type, .text = std::move(text)};
}

MidiEvent MidiEvent::tempoChange(std::int64_t time, int microsecondsPerQuarter) {
    const int value = microsecondsPerQuarter;
    // Highest byte first: 500000, which is 0x07A120, becomes 07 A1 20.
    return meta(time, MidiMeta::Tempo, {char(value >> 16), char(value >> 8), char(value)});
}

MidiEvent MidiEvent::timeSignature(std::int64_t time, int numerator, int denominatorExponent) {
    constexpr char clocksPerClick = 24, thirtySecondsPerQuarter = 8;
    // 6/8 is stored as 6 and 3, since 8 is 2 to the power of 3.
    return meta(time, MidiMeta::TimeSignature,
                {char(numerator), char(denominatorExponent), clocksPerClick, thirtySecondsPerQuarter});
}

MidiEvent MidiEvent::keySignature(std::int64_t time, int sharpsFlats, int majorMinor) {
    // Two flats, -2, become the byte 0xFE, which `sharpsFlats` turns back into -2.
    return meta(time, MidiMeta::KeySignature, {char(sharpsFlats), char(majorMinor)});
}

}  // namespace engine
