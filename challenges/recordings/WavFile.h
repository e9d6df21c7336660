#pragma once

#include <memory>
#include <string>

#include "engine/audio/AudioClip.h"

namespace Kelvaro {

// Recordings as files: 16 bits a sample after a header of 44 bytes. They are made in memory, so that
// `files()` can write them as safely as all else.

std::string encodeWav(const engine::AudioClip& clip);
/// None for anything else.
std::shared_ptr<engine::AudioClip> decodeWav(const std::string& bytes);

}  // namespace Kelvaro
