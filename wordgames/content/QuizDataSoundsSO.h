#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/assets/ForgivenContent.h"
#include "engine/audio/AudioClip.h"
#include "engine/core/Describe.h"

namespace Kelvaro {

/// A bank of spoken clips, found by name. Each game has its rule for the names.
class QuizDataSoundsSO : public engine::ForgivenContent {
public:
    std::string fileName;  // what the names of its clips begin with
    std::vector<std::shared_ptr<engine::AudioClip>> audio;

    /// The clip of that name without its blanks, or else with them. None, and a line in the log, where
    /// there is neither.
    std::shared_ptr<engine::AudioClip> findAudioClip(const std::string& name) const;

    FIELDS(fileName, audio)
};

}  // namespace Kelvaro
