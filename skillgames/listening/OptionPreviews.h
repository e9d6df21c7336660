#pragma once

#include <functional>
#include <string_view>

#include "skillgames/answers/MidiPlaylist.h"
#include "skillgames/answers/MusicOptionButton.h"

namespace Kelvaro::SkillGame {

class SkillGameManagerBase;

/// The playlist of a find game: each answer sounds in turn, and is lit meanwhile. Items stand in the order
/// of the answers' numbers.
class OptionPreviews {
public:
    /// How an answer is made to sound.
    struct Transport {
        std::function<void()> play, stop, pause, resume;
    };

    /// On the orchestrator's object, where it is added if it is missing.
    static MidiPlaylist& midiPlaylist();

    static void clear();
    /// The item is over when the button's song player has finished.
    static void add(MusicOptionButton& button, const Transport& transport);

    /// From the first, again and again.
    static void playAll();
    static void playAlone(int nr);
    /// For a press on an answer's play button. Nothing happens while the round takes no answers.
    static void OnClickMusicPlayButton(MusicPlayButton& playButton);
    static void playCorrectAnswer(const SkillGameManagerBase& game, std::string_view logName);
    static void hidePlayingMidi();
    /// Lights the answer that is sounding, and only that.
    static void showCurrentlyPlayingMidi();

    /// Ends the previews and all else that the round waits for, and has the answer judged.
    static bool stopAndJudge(SkillGameManagerBase& game, IOptionButton& answer);
};

}  // namespace Kelvaro::SkillGame
