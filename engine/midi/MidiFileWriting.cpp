/*
 * Turns a song in memory into the bytes of a MIDI file of format 1. `write()` joins a header chunk
 * and one chunk for each track. A track is first copied into order, then each event is written as
 * the time since the one before it, followed by its own bytes. A time or length that doesn't fit
 * throws, so no half-written song comes back.
 */
#include <algorithm>

#include "engine/midi/MidiFile.h"

namespace engine {

namespace {

/// The highest byte comes first.
std::string number(std::size_t value, int size) {
    // What doesn't fit into `size` bytes is cut off at the top. 480 in two bytes gives 0x01 0xE0.
    std::string bytes;
    while (size-- > 0) bytes += char(value >> 8 * size);
    return bytes;
}

/// Seven bits a byte; the eighth says that more follow.
std::string variableNumber(std::int64_t value) {
    // The format allows four bytes at most, and four times seven bits are 28.
    if (value < 0 || value >= 1 << 28) throw MidiError("a time or length can't be written");
    // The last byte is made first and has no eighth bit; higher groups go before it. 200 gives
    // 0x81 0x48.
    std::string bytes(1, char(value & 0x7F));
    while (value >>= 7) bytes.insert(bytes.begin(), char(value | 0x80));
    return bytes;
}

std::string chunk(const char* name, const std::string& content) {
    return name + number(content.size(), 4) + content;
}

std::string eventBytes(const MidiEvent& event) {
    if (isChannelCommand(event.command)) {
        // A byte beyond 127 would be read as the next command.
        const auto data = [](int value) { return char(std::clamp(value, 0, 127)); };
        // An event counts its channels from 1, the status byte from 0: channel 10 puts 9 into the
        // low bits.
        const int status = int(event.command) | (std::clamp(event.channel, 1, midiChannelCount) - 1);
        const std::string bytes{char(status), data(event.data1), data(event.data2)};
        return bytes.substr(0, std::size_t(1 + dataByteCount(event.command)));
    }
    std::string bytes(1, char(event.command));
    if (event.command == MidiCommand::Meta) bytes += char(event.metaType);
    return bytes + variableNumber(std::ssize(event.text)) + event.text;
}

MidiTrack inOrder(MidiTrack track) {
    // At the same time meta events come first, so that a name or tempo holds for the notes beside
    // it. Otherwise the order stays, as a note off and the next note on of a key need it.
    std::ranges::stable_sort(track, {}, [](const MidiEvent& event) {
        return std::pair(event.absoluteTime, event.command != MidiCommand::Meta);
    });
    // Taken before the old end marks go, so that a silence after the last note is kept. Then
    // exactly one mark closes the track.
    const std::int64_t end = track.empty() ? 0 : track.back().absoluteTime;
    std::erase_if(track, [](const MidiEvent& event) { return event.is(MidiMeta::EndOfTrack); });
    track.push_back(MidiEvent::meta(end, MidiMeta::EndOfTrack));
    return track;
}

std::string trackBytes(const MidiTrack& track) {
    std::string bytes;
    // Each track counts from 0 again.
    std::int64_t time = 0;
    for (const MidiEvent& event : inOrder(track)) {
        bytes += variableNumber(event.absoluteTime - time) + eventBytes(event);
        time = event.absoluteTime;
    }
    return bytes;
}

}  // namespace

std::string MidiFile::write() const {
    constexpr int format = 1;
    std::string bytes =
        chunk("MThd", number(format, 2) + number(tracks.size(), 2) + number(std::size_t(ticksPerQuarter), 2));
    for (const MidiTrack& track : tracks) bytes += chunk("MTrk", trackBytes(track));
    return bytes;
}

}  // namespace engine
