#pragma once

#include <memory>
#include <string>

#include "engine/audio/AudioClip.h"

namespace Kelvaro {

/// A clip of a folder in "speech/" is named after its words: "Find the flute!" is find-the-flute.ogg. None
/// where nobody has recorded them. `tools/speech.py` names clips by the same rule.
std::shared_ptr<engine::AudioClip> recordingOf(const std::string& folder, const std::string& words);

/// A word's recording. What has none, as what a person typed, the voice reads by itself, once it is to be
/// heard. None where there is nothing to read.
std::shared_ptr<engine::AudioClip> spokenWord(const std::string& word);

}  // namespace Kelvaro
