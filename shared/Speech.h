#pragma once

#include <memory>
#include <string>

#include "engine/audio/AudioClip.h"

namespace Kelvaro {

/// A clip of a folder in "speech/" is named after its words: "Find the flute!" is find-the-flute.ogg. None
/// where nobody has recorded them. `tools/speech.py` names clips by the same rule.
std::shared_ptr<engine::AudioClip> recordingOf(const std::string& folder, const std::string& words);

/// A word's recording. What has none, as what a person typed, the voice reads by itself.
std::shared_ptr<engine::AudioClip> spokenWord(const std::string& word);

/// The clip, where it says this text. Else, as where a person has changed the text since, the voice reads
/// that by itself.
std::shared_ptr<engine::AudioClip> spokenText(const std::string& text,
                                              const std::shared_ptr<engine::AudioClip>& clip);

/// What is heard in a clip that `tools/speech.py` has made. Its title tells that, after its pace, and with
/// what is only said along in braces: "0.7 {Say it:} owl!".
std::string wordsOf(const engine::AudioClip& clip);

}  // namespace Kelvaro
