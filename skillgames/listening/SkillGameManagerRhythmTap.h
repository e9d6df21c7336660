#pragma once

#include "skillgames/listening/SongGame.h"

namespace Kelvaro::SkillGame {

/// A rhythm is shown, and after a countdown the child drums it to the beat. Nothing of that is judged: the
/// one answer is always right.
class SkillGameManagerRhythmTap : public SongGame {
public:
    void setupSkillGame() override;
    void startNewSkillGameRound() override;
    bool checkAnswer(int buttonNr) override { return manager().checkAnswer_Internal(buttonNr); }
    void addScore() override;
    void correctUserButtonAnimation() override {}
    void wrongUserButtonAnimation() override {}
    /// The musician plays it with the child.
    void hitDrum();

    OPERATIONS(hitDrum)

protected:
    engine::SceneObject& instrumentList() const override { return *canvasUI().percussionInstrumentSlider; }

private:
    engine::Routine playAfterCountDown();
    static void OnBeatCount(float beatCount);

    engine::RoutineHandle song_;
};

}  // namespace Kelvaro::SkillGame
