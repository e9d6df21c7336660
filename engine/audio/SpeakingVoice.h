#pragma once

#include <memory>
#include <string>

#include "engine/audio/AudioClip.h"

namespace engine {

/// An English voice reads what nobody has recorded, as slowly and as loudly as the recordings are. From any
/// thread; a sentence takes it some hundredths of a second.
std::shared_ptr<AudioClip> speak(const std::string& text, const std::string& clipName);

}  // namespace engine
