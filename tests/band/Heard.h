/*
 * Listens to the MIDI output and keeps a record of the notes that begin, with their times, and of
 * those still sounding. A test plays something, then reads the notes, their programs or what is
 * held.
 */
#pragma once

#include <set>
#include <vector>

#include "engine/midi/Midi.h"

/// The notes that go to the output from now on.
struct Heard {
    struct Note {
        int note, velocity, channel;
        double at;         // on the audio clock
        double until = 0;  // likewise, once it has ended
    };

    std::vector<Note> notes;
    std::set<std::pair<int, int>> held;  // channel and note

    Heard() {
        listener_ = engine::midi().out.onMessage.connect([this](engine::ShortMessage message) {
            // A note-off counts only for a note that is held, so a repeated one leaves the end
            // time alone.
            if (message.isNoteOff() && held.erase({message.channel, message.data1}) > 0)
                for (Note& note : notes)
                    if (note.note == message.data1 && note.channel == message.channel && note.until == 0)
                        note.until = engine::midi().out.messageHeardAt();
            if (!message.isNoteOn()) return;
            held.emplace(message.channel, message.data1);
            notes.push_back(
                {message.data1, message.data2, message.channel, engine::midi().out.messageHeardAt()});
        });
    }
    ~Heard() { engine::midi().out.onMessage.disconnect(listener_); }

    /// Since the last call.
    std::vector<int> take() {
        // Empties the record but not the held notes; one taken while it sounds gets no end time.
        std::vector<int> numbers;
        for (const Note& note : std::exchange(notes, {})) numbers.push_back(note.note);
        return numbers;
    }
    std::set<int> programs() const {
        std::set<int> all;
        // Asks for the channel's program now, not when the note was played.
        for (const Note& note : notes) all.insert(engine::midi().out.programOf(note.channel));
        return all;
    }

private:
    int listener_;
};

using Notes = std::vector<int>;
