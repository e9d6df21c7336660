#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/text/Label.h"
#include "engine/ui/Button.h"

namespace Kelvaro {

/// Plays what the selected profile has told of one level. A recording is read as it is asked for, so none
/// can arrive after another level was chosen.
class JPlayRecordings : public engine::Component {
public:
    static constexpr int slotCount = 10;  // slot n holds challenge n + 1

    bool finishedPlaying = true;
    engine::Ref<engine::Label> asked;  // what the child was told to do
    std::string challengeFolder;       // of the level

    /// Turns to that level, counted from 0. Nothing is played yet.
    void loadAndPlayAllRecordsForLevel(int levelNr);
    bool checkIfAudioClipExists(int challengeNr) const;
    bool audioClipFound() const { return hasRecordings(levelNr_); }
    bool hasRecordings(int levelNr) const;
    /// Goes round those that there are.
    void playNextAudioClip();
    void playAudioClip(int slot);

    FIELDS(asked)
    OPERATIONS(playNextAudioClip, playAudioClip)

private:
    static std::optional<std::string> getAudioClipPath(int levelNr, int challengeNr);
    std::string instructionOf(int challengeNr) const;
    std::shared_ptr<engine::AudioClip> loadAudioClip(int challengeNr) const;

    int levelNr_ = 0;
    int audioClipToPlayNext = 0;
};

/// The button of one recording.
class JPlayRecordingsBackendButton : public engine::Component {
public:
    int recordingNr = 1;  // its challenge
    engine::Ref<JPlayRecordings> jPlayRecordings;

    void updateRecording() {
        get<engine::Button>()->interactable = jPlayRecordings->checkIfAudioClipExists(recordingNr);
    }
    void play() { jPlayRecordings->playAudioClip(recordingNr - 1); }

    FIELDS(recordingNr, jPlayRecordings)
    OPERATIONS(play)
};

}  // namespace Kelvaro
