#include "challenges/recordings/JPlayRecordings.h"

#include "challenges/profiles/JUserManager.h"
#include "engine/files/Files.h"

namespace Kelvaro {

using namespace engine;

REGISTER(JPlayRecordings);
REGISTER(JPlayRecordingsBackendButton);

void JPlayRecordings::loadAndPlayAllRecordsForLevel(int levelNr) {
    get<AudioSource>()->stop();
    levelNr_ = levelNr;
    audioClipToPlayNext = 0;
    finishedPlaying = false;
}

std::optional<std::string> JPlayRecordings::getAudioClipPath(int challengeNr) const {
    const auto folder = JUserManager::Instance ? JUserManager::Instance->folder() : std::nullopt;
    return folder ? std::optional(folder->recording(levelNr_ + 1, challengeNr)) : std::nullopt;
}

bool JPlayRecordings::checkIfAudioClipExists(int challengeNr) const {
    const auto path = getAudioClipPath(challengeNr);
    return path && files().exists(*path);
}

bool JPlayRecordings::audioClipFound() const {
    for (int challengeNr = 1; challengeNr <= slotCount; ++challengeNr)
        if (checkIfAudioClipExists(challengeNr)) return true;
    return false;
}

std::shared_ptr<AudioClip> JPlayRecordings::loadAudioClip(int challengeNr) const {
    const auto path = getAudioClipPath(challengeNr);
    return path ? AudioClip::fromWav(files().read(*path).value_or("")) : nullptr;
}

void JPlayRecordings::playNextAudioClip() {
    for (int skipped = 0; skipped < slotCount; ++skipped) {
        const int slot = (audioClipToPlayNext + skipped) % slotCount;
        if (checkIfAudioClipExists(slot + 1)) return playAudioClip(slot);
    }
    finishedPlaying = true;
}

void JPlayRecordings::playAudioClip(int slot) {
    const auto clip = slot >= 0 && slot < slotCount ? loadAudioClip(slot + 1) : nullptr;
    finishedPlaying = !clip;
    audioClipToPlayNext = std::max(slot + 1, 0);
    if (!clip) return;
    get<AudioSource>()->clip = clip;
    get<AudioSource>()->play();
}

}  // namespace Kelvaro
