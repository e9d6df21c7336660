#pragma once

#include "skillgames/answers/MusicOptionButton.h"
#include "skillgames/round/SkillGameManagerBase.h"
#include "skillgames/score/CurtainsScript.h"

namespace Kelvaro::SkillGame {

/// One to three musicians play behind the curtains; the child picks the pictures of their instruments.
class SkillGameManagerInstrument : public SkillGameManagerBase {
public:
    void setupSkillGame() override;
    void fixPlayerOptionButtons() override;
    void customize_onClickScript(OnClickScript& onClickScript) override { onClickScript.lookLikeCard(); }
    void startSkillGame() override;
    void startNewSkillGameRound() override;
    bool checkAnswer(int buttonNr) override { return manager().checkAnswer_Internal(buttonNr); }

protected:
    struct Layout {
        int cols = 2, rows = 1;
        int performers = 1;
    };

    static std::vector<InstrumentMusicOptionButton*> FindAllOptionButtons() {
        return FindOptionButtons<InstrumentMusicOptionButton>();
    }
    static engine::SceneObject& instrumentSlider2() { return *engine::Ref(manager().instrumentSlider()); }
    static CurtainsScript& curtains() { return *canvasUI().curtains->get<CurtainsScript>(); }
    /// The level's, and the player's own on top where that counts.
    static int difficulty();
    static Layout layoutFor(int difficulty);

    void setUpWith(const Layout& layout);
    /// Those who were found play on.
    void muteCharacterChannels();
    /// Nobody has been found yet.
    static void muteAllCharacterChannels() { gameRound().mutedCharactersChannels = {}; }
    /// Hides the answers and mutes every musician.
    void clearRound();
    /// Ends with the round chosen, unless the game has ended.
    engine::Routine waitForCurtainsToCloseThenContinue(float waitOpen, float waitClosing);
    /// The counter is shown where several are to be found, and on levels above that difficulty.
    void chooseRound(int counterAbove);
    /// They don't count yet.
    void showPlayerOptionButtons();
    /// Each musician gets its right instrument, and with that its track.
    void handOutInstruments();
    void hideAllOptionsButtons();
    void showAllPlayerOptionButtons();

private:
    void makeRoomForDrums();
    void UpdateSliderImplementedInstrumentsFromMidi();
    void showCounter(int counterAbove);
    engine::Routine startNewInstrumentSkillGameRound();
};

}  // namespace Kelvaro::SkillGame
