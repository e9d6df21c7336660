#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "creation/machine/tune/Tune.h"

// A tune as a Standard MIDI File: the conductor's track, then one for each channel.
namespace Kelvaro::Machine {

constexpr int PPQN = 480;

/// What a channel is played on.
struct Voicing {
    int program = 0;
    int noteShift = 60;  // the MIDI note of its C
};

using Voicings = std::array<Voicing, channelCount>;

/// Usually as the files have it that are kept.
struct Writing {
    std::optional<int> tempo;  // as the slider has it; none: the file doesn't tell
    int velocity = 60;
    bool closesPages = false;  // in 3/4 time a page isn't followed by the rest of its sixteen quarter notes
    bool hasClaps = false;     // as notes of the percussion
};

std::string writeTune(const Tune& tune, const Voicings& voicings, const Writing& how = {});

struct ReadTune {
    Tune tune;
    std::array<std::optional<int>, channelCount> programs;  // where a track names its instrument
    std::optional<int> tempo;

    bool operator==(const ReadTune&) const = default;
};

/// The first track after the conductor's goes to `firstChannel`. What has no room in the grid is left out:
/// further tracks, later notes, and those that sound while another does. Throws an `engine::MidiError`
/// where the bytes are no song, or nothing of it is left.
ReadTune readTune(std::string_view bytes, int firstChannel = 0, const Voicings& voicings = {});
/// The same as a song that is opened: with rests in its gaps.
ReadTune importMidiEvents(std::string_view bytes, int firstChannel = 0, const Voicings& voicings = {});

}  // namespace Kelvaro::Machine
