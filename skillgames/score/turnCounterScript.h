#pragma once

#include <vector>

#include "engine/graphics/Drawable.h"
#include "engine/scene/Component.h"
#include "engine/ui/Box.h"

namespace Kelvaro {

/// A row of markers, one for each try, which turn right or wrong.
class turnCounterScript : public engine::Component {
public:
    /// What the markers are copied from. Its children "right" and "wrong", if it has them, show with the
    /// colour.
    engine::Ref<engine::SceneObject> turnCounterObject;
    engine::Ref<engine::Box> plate;  // lies behind them, as wide as their row; or none
    std::vector<engine::Ref<engine::SceneObject>> turnCounterObjects;
    int turnCounts = 5;
    engine::Color correctColor, incorrectColor;
    int answers = 0, correctAnswers = 0, incorrectAnswers = 0;
    bool countCorrectAnswers = true;
    bool soundOn = true;  // as each marker comes in

    void setupTurnCounter(int newTurnCounts);
    void answerWas(bool correct);

    FIELDS(turnCounterObject, plate, turnCounts, correctColor, incorrectColor, countCorrectAnswers, soundOn)

private:
    void fadeIn(engine::SceneObject& marker, float delay);
};

}  // namespace Kelvaro
