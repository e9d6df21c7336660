#pragma once

#include <cmath>
#include <cstdio>
#include <filesystem>
#include <string>
#include <vector>

/// A MIDI file as midicsv reads it, which knows nothing of our own writer.
struct MidiCsv {
    struct Note {
        int track, tick, channel, note, velocity;  // tracks count from 1, channels from 0
        bool operator==(const Note&) const = default;
    };

    /// From the song's start, at the tempo with which it begins.
    long milliseconds(const Note& note) const { return std::lround(note.tick * quarter / 480 / 1000); }

    std::string text;
    double quarter = 500'000;  // microseconds
    std::vector<Note> notes;   // where they begin
    bool isRead = false;

    explicit MidiCsv(const std::filesystem::path& file) {
        FILE* lines = popen(("midicsv '" + file.string() + "'").c_str(), "r");
        for (char line[512]; std::fgets(line, sizeof line, lines);) {
            text += line;
            std::sscanf(line, "1, 0, Tempo, %lf", &quarter);
            Note on;
            if (std::sscanf(line, "%d, %d, Note_on_c, %d, %d, %d", &on.track, &on.tick, &on.channel, &on.note,
                            &on.velocity) == 5)
                notes.push_back(on);
        }
        isRead = pclose(lines) == 0;
    }
};
