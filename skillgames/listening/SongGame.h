#pragma once

#include <initializer_list>
#include <string>
#include <vector>

#include "skillgames/round/SkillGameManagerBase.h"

namespace Kelvaro::SkillGame {

/// What the games about melodies and rhythms share: their rounds are drawn from the level's pool of songs.
class SongGame : public SkillGameManagerBase {
public:
    void startSkillGame() override { startNewSkillGameRound(); }
    /// The musicians are glad too.
    void addScore() override;

protected:
    using Things = std::initializer_list<SkillGameStage::Thing>;

    /// Seconds from the start of a round until its music.
    static constexpr float leadIn = 2;

    /// Loads the pool, shows those things, and takes the musicians among them.
    void setUpWith(Things shown);
    static void layOutOptions(int cols, int rows);
    /// Three at difficulty 3, else two.
    static int optionCount();

    /// One for each answer that is shown, other than the last round's where the pool allows.
    static Numbers randomOptions();
    /// The same number of songs in a row. After the pool's last song comes its first.
    static Numbers optionsFrom(int first);
    /// Begins a round with them, of which one is right.
    static void offer(const Numbers& options);
    static std::vector<std::string> notationFiles();
    /// Hands out the level's instruments. Answers don't count yet.
    void prepareToListen();
    /// Once its first note is heard.
    engine::Routine enableButtonsWithSong();

    virtual engine::SceneObject& instrumentList() const { return *manager().instrumentSlider(); }
};

}  // namespace Kelvaro::SkillGame
