#pragma once

#include <array>
#include <functional>
#include <string>
#include <vector>

#include "instruments/songs/MidiSeqKaraokeScript.h"
#include "skillgames/answers/MusicPlayButton.h"
#include "skillgames/answers/OptionButton.h"

namespace Kelvaro {
class CharacterScript;
}

namespace Kelvaro::SkillGame {

/// An answer that stands for something to hear, and lights up while that sounds. Its first child is the
/// option object, whose children are picture, frame and play button, in that order.
class MusicOptionButton : public OptionButton {
public:
    using MusicPlayButtonDelegate = std::function<void(MusicPlayButton&)>;

    engine::Ref<MusicPlayButton> playButton;
    MusicPlayButtonDelegate myPlayButtonDelegate;
    engine::Ref<engine::Image> buttonImage, backgroundImage, borderImage;
    engine::Ref<MidiSeqKaraokeScript> midiSeqKaraokeScript;  // that plays it
    double maxPlayTime = 10;                                 // seconds, after which the progress is full

    void OnClickMusicPlayButton(MusicPlayButton& pressed);

    engine::SceneObject& GetOptionGO() const override { return *object().children().at(0); }
    void OnDisabled() override {}
    void OnEnabled() override {}
    void OnHighlightOn() override;
    void OnHighlightOff() override;
    void OnAnswerCorrect() override { nod(true); }
    void OnAnswerWrong() override { nod(false); }
    void Reset() override { colorFrame(AnswerColor::neutral); }
    void SetOverrideSprite(Sprite sprite) override;
    Sprite GetOverrideSprite() const override { return GetSprite(); }

    void onCreate() override;

    MORE_FIELDS(OptionButton, maxPlayTime)

protected:
    void colorFrame(engine::Color color);
};

/// An instrument's picture, which may be covered until the round is over. It plays by letting the musicians
/// sound single tracks.
class InstrumentMusicOptionButton : public MusicOptionButton {
public:
    bool usePlayButton = false;
    std::array<int, 8> unmutedCharactersTracks{};  // by musician; -1: none
    Sprite questionOverrideSprite;                 // the cover; or none
    int currentInstrument = 0;                     // in the instrument list
    engine::Ref<engine::Label> instrumentName;

    /// Musicians beyond these get track 0.
    void AllowTracks(const std::vector<int>& tracks);
    void SetupChannels();
    static std::vector<CharacterScript*> CharacterList();
    // For all of those.
    static void Play();
    static void Pause();
    static void Continue();
    static void Stop();

    void cover();
    void uncover();

    void Show() override;
    void Hide() override;
    void Reset() override;
    void OnAnswerCorrect() override;
    void OnAnswerWrong() override;
    void OnCorrect() override;
    void OnWrong() override;

    void onCreate() override;

    MORE_FIELDS(MusicOptionButton, usePlayButton, instrumentName)

private:
    void showParts(bool areShown);
    void reveal(bool isRight);
};

}  // namespace Kelvaro::SkillGame
