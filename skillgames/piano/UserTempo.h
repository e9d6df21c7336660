#pragma once

#include "courses/content/KelvaroLevelSO.h"

namespace Kelvaro::SkillGame {

// As a player's record has them.
enum PlayerDifficulty { easyPlayer, mediumPlayer, advancedPlayer };
enum PlayerInput { screenKeyboard, noteRecognition, usbKeyboard };

/// In beats a minute.
inline int FindTempoFromLevel(const KelvaroLevelSO* level) {
    return level && level->tempo > 0 ? level->tempo : 60;
}

/// A beginner plays more slowly than the level says, an advanced player faster.
inline int FindUserTempoFromLevel(const KelvaroLevelSO* level, int difficulty) {
    const int tempo = FindTempoFromLevel(level);
    if (level && difficulty == easyPlayer)
        return level->tempoMin >= 1 && level->tempoMin < tempo ? level->tempoMin : int(float(tempo) * 0.85f);
    if (level && difficulty == advancedPlayer)
        return level->tempoMax > tempo ? level->tempoMax : int(float(tempo) * 1.15f);
    return tempo;
}

}  // namespace Kelvaro::SkillGame
