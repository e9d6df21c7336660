#pragma once

#include "skillgames/listening/SongGame.h"

namespace Kelvaro::SkillGame {

/// A melody is played; the child picks its notes among two or three.
class SkillGameManagerMelody : public SongGame {
public:
    void setupSkillGame() override;
    void fixPlayerOptionButtons() override { wireOptionButtons("OptionButton"); }
    void customize_onClickScript(OnClickScript& onClickScript) override;
    void startNewSkillGameRound() override;
    bool showsNotation() const override { return true; }

protected:
    virtual void chooseRound();

private:
    void showRound();
};

/// The same with a rhythm.
class SkillGameManagerRhythm : public SkillGameManagerMelody {
public:
    void setupSkillGame() override;

protected:
    void chooseRound() override;
    engine::SceneObject& instrumentList() const override { return *canvasUI().percussionInstrumentSlider; }
};

}  // namespace Kelvaro::SkillGame
