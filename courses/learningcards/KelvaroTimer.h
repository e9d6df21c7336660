#pragma once

#include <vector>

#include "engine/graphics/shapes/RoundedBox.h"
#include "engine/scene/Template.h"

namespace Kelvaro {

/// A row of ticks that fill up as the time goes by. Before its first start there is nothing to see.
class KelvaroTimer : public engine::Component {
public:
    std::shared_ptr<engine::Template> tObjectPrefab;  // one tick, a `RoundedBox`
    int tObjectsCount = 10;
    engine::Color objectCountedColor;
    float blinkTimerLength = 0.5f;  // seconds
    engine::Event<> OnTimerFinished;

    void startCountDownTimer(float timerLength);

    void onFrame() override;

    FIELDS(tObjectPrefab, tObjectsCount, objectCountedColor, blinkTimerLength, OnTimerFinished)

private:
    std::vector<engine::Ref<engine::RoundedBox>> tObjects;
    bool timerStarted = false;
    float tTime = 0, tEndTime = 0;
    int countedObjects = 0;
};

}  // namespace Kelvaro
