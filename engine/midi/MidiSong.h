#pragma once

#include <memory>
#include <string>

namespace engine {

/// A packaged song, such as "songs/twinkle-twinkle.mid.bytes", for the fields of scenes and content.
/// It is only bytes: each player reads a `MidiFile` of its own from them, which it may change.
class MidiSong {
public:
    /// None, and a line in the log, where there is no such file.
    static std::shared_ptr<MidiSong> load(const std::string& path);

    const std::string& path() const { return path_; }
    /// The file's name without folder and endings.
    std::string name() const;
    /// Read when they are asked for: a course names many songs, and plays few.
    std::string bytes() const;

private:
    explicit MidiSong(std::string path) : path_(std::move(path)) {}

    std::string path_;
};

}  // namespace engine
