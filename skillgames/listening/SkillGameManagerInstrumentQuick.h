#pragma once

#include "skillgames/listening/SkillGameManagerInstrument.h"

namespace Kelvaro::SkillGame {

/// The instrument quiz without curtains: the piece runs on, and only the instrument changes.
class SkillGameManagerInstrumentQuick : public SkillGameManagerInstrument {
public:
    void setupSkillGame() override;
    void startNewSkillGameRound() override;
    void playCorrectAnswer() override;

private:
    engine::Routine startNewInstrumentQuickSkillGameRound();
    void startPiece();
    bool IsFirstRound_Internal() const { return roundNr == 1; }

    int roundNr = 0;  // from 1
};

}  // namespace Kelvaro::SkillGame
