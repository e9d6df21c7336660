/*
 * Searches a bank of clips by name. The whole bank is tried for "redball" before "red ball", so
 * the joined name wins wherever it stands.
 */
#include "wordgames/content/QuizDataSoundsSO.h"

#include "engine/core/Log.h"

namespace Kelvaro {

REGISTER(QuizDataSoundsSO);

std::shared_ptr<engine::AudioClip> QuizDataSoundsSO::findAudioClip(const std::string& name) const {
    std::string runTogether = name;
    std::erase(runTogether, ' ');
    for (const std::string& wanted : {runTogether, name})
        for (const auto& clip : audio)
            if (clip && clip->name() == wanted) return clip;
    engine::logInfo("Did not find audioclip: {0}", name);
    return nullptr;
}

}  // namespace Kelvaro
