#pragma once

namespace Kelvaro::SharedInterfaces {

/// What the games ask the game manager.
class IGameManagerScript {
public:
    virtual ~IGameManagerScript() = default;

    virtual int GetCurrentDifficulty() = 0;
    virtual int GetPlayerDifficulty() = 0;
    /// Whether the chosen level is of this kind, a number of `LevelTypeEnum`.
    virtual bool IsSelectedSkillGametype(int type) = 0;
};

}  // namespace Kelvaro::SharedInterfaces
