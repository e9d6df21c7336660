/*
 * Plays the recordings of one level, from a given slot or going round the slots that have a file.
 * Choosing a level only stops the sound and resets the position; the file is looked up and read at
 * each play. Slots count from 0 and challenges from 1, so slot + 1 is passed on.
 */
#include "challenges/recordings/JPlayRecordings.h"

#include "app/localization/Worded.h"
#include "challenges/profiles/JUserManager.h"
#include "challenges/steps/JChallenge.h"
#include "engine/assets/Assets.h"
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
    if (asked) asked->text = worded("pictures_told", "What the child told after each challenge");
}

std::optional<std::string> JPlayRecordings::getAudioClipPath(int levelNr, int challengeNr) {
    const auto folder = JUserManager::Instance ? JUserManager::Instance->folder() : std::nullopt;
    // Levels count from 0 here but scenes from 1 in the file name: level 2, challenge 5 is "S3
    // C5.wav". Without a profile folder there is no path, which callers treat as no recording.
    return folder ? std::optional(folder->recording(levelNr + 1, challengeNr)) : std::nullopt;
}

bool JPlayRecordings::checkIfAudioClipExists(int challengeNr) const {
    const auto path = getAudioClipPath(levelNr_, challengeNr);
    return path && files().exists(*path);
}

bool JPlayRecordings::hasRecordings(int levelNr) const {
    for (int challengeNr = 1; challengeNr <= slotCount; ++challengeNr)
        if (const auto path = getAudioClipPath(levelNr, challengeNr); path && files().exists(*path))
            return true;
    return false;
}

std::string JPlayRecordings::instructionOf(int challengeNr) const {
    const std::string file = fmt::format("{}/challenge{}.json", challengeFolder, challengeNr);
    return assets().find(file) ? assets().content<JChallengeSO>(file)->instructionText : "";
}

std::shared_ptr<AudioClip> JPlayRecordings::loadAudioClip(int challengeNr) const {
    const auto path = getAudioClipPath(levelNr_, challengeNr);
    return path ? AudioClip::fromWav(files().read(*path).value_or("")) : nullptr;
}

void JPlayRecordings::playNextAudioClip() {
    for (int skipped = 0; skipped < slotCount; ++skipped) {
        // After slot 9 the position is 10, and 10 % 10 starts again at slot 0. All ten slots are
        // tried, so a lone recording is found again.
        const int slot = (audioClipToPlayNext + skipped) % slotCount;
        if (checkIfAudioClipExists(slot + 1)) return playAudioClip(slot);
    }
    finishedPlaying = true;
}

void JPlayRecordings::playAudioClip(int slot) {
    const auto clip = slot >= 0 && slot < slotCount ? loadAudioClip(slot + 1) : nullptr;
    finishedPlaying = !clip;
    // Moves on even if no clip could be loaded, so that the next call doesn't stick at the same
    // slot.
    audioClipToPlayNext = std::max(slot + 1, 0);
    if (!clip) return;
    if (asked) asked->text = instructionOf(slot + 1);
    get<AudioSource>()->clip = clip;
    get<AudioSource>()->play();
}

}  // namespace Kelvaro
