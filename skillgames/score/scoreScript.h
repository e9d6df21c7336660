#pragma once

#include <memory>

#include "courses/content/SelectedLevel.h"
#include "engine/graphics/Picture.h"
#include "engine/midi/MidiSong.h"
#include "engine/scene/Component.h"

namespace Kelvaro {

/// The score board of a music game: turns right answers into stars, which stay with the child from the moment
/// they are lit, and shows them off at the end. An animator and an audio source stand beside it.
class scoreScript : public engine::Component {
public:
    using Thing = engine::Ref<engine::SceneObject>;

    int score = 0;
    int tries = 0;
    int starCount = 0;
    int scoreMaxTries = 6;
    int oneStarGoal = 2, twoStarGoal = 4, threeStarGoal = 5;

    Thing star1, star2, star3;
    Thing endGameStar1, endGameStar2, endGameStar3;
    std::shared_ptr<engine::Picture> filledStar;
    Thing turnCounter;
    Thing monsterPlayingInstrument1, monsterPlayingInstrument2, monsterPlayingInstrument3;
    std::shared_ptr<engine::MidiSong> trumpetVictory1, trumpetVictory2, trumpetVictory3;
    Thing kelvaroThemeMusicShort;
    Thing confetti;

    void setupScoreAndTurnCounter(int setScoreTries, int setOneStarGoal, int setTwoStarGoal,
                                  int setThreeStarGoal);
    /// An answer with its try, its marker and, if it was right, its point.
    void answerWas(bool right);
    /// A point alone.
    void addScore();
    /// Those whose goal `score` has reached. Whether there was a new one.
    bool lightStars();
    /// For a game that shows or grants stars in ways of its own. Without one the next level still opens.
    void keepStars(int stars);
    /// The tries are used up, or there is no star left to win.
    bool isGameOver() const { return tries >= scoreMaxTries || starCount >= 3; }

    /// The won stars grow one after another, to a fanfare.
    void endGameStarMovement();
    void startThemeMusicShort();
    /// A flourish of the first two musicians.
    void celebrate1();

    FIELDS(score, scoreMaxTries, oneStarGoal, twoStarGoal, threeStarGoal, star1, star2, star3, endGameStar1,
           endGameStar2, endGameStar3, filledStar, turnCounter, monsterPlayingInstrument1,
           monsterPlayingInstrument2, monsterPlayingInstrument3, trumpetVictory1, trumpetVictory2,
           trumpetVictory3, kelvaroThemeMusicShort, confetti)
    OPERATIONS(addScore, celebrate1)

private:
    void fill(engine::SceneObject& star);
    engine::Routine grow(Thing star, float delay);
    void playFanfare(const std::shared_ptr<engine::MidiSong>& fanfare);

    SelectedLevel::Play play_;
};

}  // namespace Kelvaro
