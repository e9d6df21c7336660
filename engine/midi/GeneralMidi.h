#pragma once

#include <limits>
#include <optional>
#include <string_view>

/// The instruments that all synthesizers agree on: programs 0 to 127, and the drums.
namespace engine::GeneralMidi {

constexpr int percussionKit = 128;
constexpr int noProgram = std::numeric_limits<int>::max();

/// By its exact name ("AcousticGrandPiano", "Standard", "None") or its number in digits.
std::optional<int> findProgram(std::string_view name, bool ignoresCase = false);
/// Empty for a number that is no program. Of those with two names, 0 is "AcousticGrandPiano",
/// 114 "Drums" and 128 "Standard": what the instruments of musicians are called.
std::string_view programName(int program);

}  // namespace engine::GeneralMidi
