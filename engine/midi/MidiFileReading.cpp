#include <algorithm>
#include <deque>
#include <map>

#include "engine/midi/MidiFile.h"

namespace engine {

namespace {

// Whoever plays a song walks through all its milliseconds, beats and tracks as it is loaded.
constexpr double mostSeconds = 2 * 3600;
constexpr std::int64_t mostQuarters = 50'000;
constexpr std::size_t mostTracks = 256;

/// What is left to be read. Asking for more than there is throws.
class Bytes {
public:
    explicit Bytes(std::string_view bytes) : left_(bytes) {}

    std::size_t left() const { return left_.size(); }
    int peek() const { return std::uint8_t(Bytes(*this).take(1)[0]); }

    std::string_view take(std::size_t count) {
        if (count > left()) throw MidiError("it is cut short");
        const std::string_view taken = left_.substr(0, count);
        left_.remove_prefix(count);
        return taken;
    }
    /// The highest byte comes first.
    std::uint32_t number(std::size_t size) {
        std::uint32_t value = 0;
        for (char byte : take(size)) value = value << 8 | std::uint8_t(byte);
        return value;
    }
    /// Seven bits a byte; the eighth says that more follow.
    std::uint32_t variableNumber() {
        std::uint32_t value = 0;
        for (int i = 0; i < 4; ++i) {
            const std::uint32_t byte = number(1);
            value = value << 7 | (byte & 0x7F);
            if (byte < 0x80) return value;
        }
        throw MidiError("a number doesn't end");
    }
    int dataByte() {
        if (peek() >= 0x80) throw MidiError("a command lacks its data");
        return int(number(1));
    }
    /// A length and that many bytes, or as many as there are.
    Bytes chunk() {
        const std::size_t length = number(4);
        return Bytes(take(std::min(length, left())));
    }

private:
    std::string_view left_;
};

/// `runningStatus` is that of the last event for a channel, which the next ones may leave out.
MidiEvent readEvent(Bytes& bytes, int& runningStatus) {
    MidiEvent event;
    const int status = bytes.peek() >= 0x80 ? int(bytes.number(1)) : runningStatus;
    event.command = MidiCommand(status < 0xF0 ? status & 0xF0 : status);
    if (isChannelCommand(event.command)) {
        runningStatus = status;
        event.channel = (status & 0x0F) + 1;
        event.data1 = bytes.dataByte();
        if (dataByteCount(event.command) == 2) event.data2 = bytes.dataByte();
        return event;
    }
    if (event.command == MidiCommand::Meta)
        event.metaType = MidiMeta(bytes.number(1));
    else if (event.command != MidiCommand::SystemExclusive && event.command != MidiCommand::Escape)
        throw MidiError("there is no such command");
    event.text = bytes.take(bytes.variableNumber());
    return event;
}

bool canBePlayed(const MidiEvent& event) {
    constexpr int sixtyFourths = 6;
    if (event.is(MidiMeta::Tempo)) return event.text.size() == 3 && event.microsecondsPerQuarter() > 0;
    if (event.is(MidiMeta::TimeSignature))
        return event.text.size() >= 2 && event.numerator() > 0 && event.denominatorExponent() <= sixtyFourths;
    return true;
}

/// Where a key is struck again before it was let go, the first note off ends the first note.
void linkNotes(MidiTrack& track) {
    std::map<std::pair<int, int>, std::deque<MidiEvent*>> sounding;  // by channel and note
    for (std::size_t i = 0; i < track.size(); ++i) {
        MidiEvent& event = track[i];
        if (!event.isNoteOn() && !event.isNoteOff()) continue;
        auto& notes = sounding[{event.channel, event.data1}];
        if (event.isNoteOn()) {
            notes.push_back(&event);
        } else if (!notes.empty()) {
            notes.front()->noteOffIndex = int(i);
            notes.pop_front();
        }
    }
}

MidiTrack readTrack(Bytes bytes) {
    MidiTrack track;
    const auto lastTime = [&] { return track.empty() ? 0 : track.back().absoluteTime; };
    std::int64_t time = 0;
    int runningStatus = 0;
    try {
        while (track.empty() || !track.back().is(MidiMeta::EndOfTrack)) {
            time += bytes.variableNumber();
            MidiEvent event = readEvent(bytes, runningStatus);
            event.absoluteTime = time;
            event.deltaTime = int(time - lastTime());
            if (canBePlayed(event)) track.push_back(std::move(event));
        }
    } catch (const MidiError&) {
        track.push_back(MidiEvent::meta(lastTime(), MidiMeta::EndOfTrack));
    }
    linkNotes(track);
    return track;
}

/// Gives the ticks of a quarter note.
int readHeader(Bytes& bytes) {
    if (bytes.left() < 4 || bytes.take(4) != "MThd") throw MidiError("it is no MIDI file");
    Bytes header = bytes.chunk();
    if (header.number(2) > 1) throw MidiError("it holds a collection of songs, not one");
    header.number(2);  // the count of tracks: those that are there count
    const std::uint32_t division = header.number(2);
    if (division == 0 || division >= 0x8000) throw MidiError("its time isn't counted in quarter notes");
    return int(division);
}

void checkSize(const MidiFile& file) {
    const auto isTooLong = [&](const MidiTrack& track) {
        return track.back().absoluteTime > mostQuarters * file.ticksPerQuarter;
    };
    if (file.tracks.size() > mostTracks) throw MidiError("it has too many tracks");
    if (std::ranges::any_of(file.tracks, isTooLong) || file.seconds() > mostSeconds)
        throw MidiError("it is too long");
}

}  // namespace

MidiFile MidiFile::read(std::string_view all) {
    constexpr std::size_t nameAndLength = 8;
    Bytes bytes(all);
    MidiFile file{.ticksPerQuarter = readHeader(bytes)};
    while (bytes.left() >= nameAndLength) {
        const bool isTrack = bytes.take(4) == "MTrk";
        const Bytes chunk = bytes.chunk();
        if (isTrack) file.tracks.push_back(readTrack(chunk));
    }
    checkSize(file);
    return file;
}

}  // namespace engine
